import { type CSSProperties, type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { watchVisible } from '#/client/kit/index.ts';

/** The last height of each card in pixels, so that the list keeps its length when Home is shown again. */
const heights = new Map<string, number>();

export interface SlotProps {
  id: string;
  index: number;
  isWanted: boolean;
  /** Called when the slot scrolls into view. */
  onEnter(index: number): void;
}

interface CardSlotProps extends SlotProps {
  /** The card's element id, which its placeholder takes over. */
  cardId?: string;
  className?: string;
  children: ReactNode;
}

/**
 * Renders a card, or an empty box of the card's last height. A card that the user has pressed or typed in stays mounted,
 * because it may hold state: a carousel's position, an open sheet, an Undo.
 */
export function CardSlot({ id, cardId, index, isWanted, onEnter, className, children }: CardSlotProps) {
  const ref = useRef<HTMLDivElement>(null);
  const [isUsed, setUsed] = useState(false);
  const [isVisible, setVisible] = useState(false);
  const isShown = isWanted || isUsed || isVisible;
  const [lastHeight] = useState(() => heights.get(id));

  const handleEntry = useEffectEvent(({ isIntersecting }: IntersectionObserverEntry) => {
    setVisible(isIntersecting);
    if (isIntersecting) onEnter(index);
  });
  useEffect(() => (ref.current ? watchVisible(ref.current, [0], (entry) => handleEntry(entry)) : undefined), []);

  useLayoutEffect(() => {
    const slot = ref.current;
    if (!slot || !isShown) return;
    const observer = new ResizeObserver(([entry]) => {
      if (entry) heights.set(id, entry.contentRect.height);
    });
    observer.observe(slot);
    return () => {
      observer.disconnect();
      // Also the size of the card when it returns, until the browser lays it out.
      if (heights.has(id)) slot.style.setProperty('--card-height', `${heights.get(id)}px`);
    };
  }, [id, isShown]);

  // Not on pointer down, which also starts every scroll on a touch screen.
  const markUsed = () => setUsed(true);
  return (
    <div
      ref={ref}
      className={className}
      style={lastHeight === undefined ? undefined : ({ '--card-height': `${lastHeight}px` } as CSSProperties)}
      onPointerUpCapture={markUsed}
      onClickCapture={markUsed}
      onKeyDownCapture={markUsed}
    >
      {/* The placeholder is about to be replaced, so the slot around it must anchor the scroll position. */}
      {isShown ? children : <div id={cardId} data-placeholder className="h-[var(--card-height,49rem)] [overflow-anchor:none]" />}
    </div>
  );
}
