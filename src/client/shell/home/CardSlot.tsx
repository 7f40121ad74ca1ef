import { type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { watchVisible } from '#/client/kit/index.ts';

export interface SlotProps {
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
export function CardSlot({ cardId, index, isWanted, onEnter, className, children }: CardSlotProps) {
  const ref = useRef<HTMLDivElement>(null);
  const [isUsed, setUsed] = useState(false);
  const [isVisible, setVisible] = useState(false);
  const isShown = isWanted || isUsed || isVisible;

  const handleEntry = useEffectEvent(({ isIntersecting }: IntersectionObserverEntry) => {
    setVisible(isIntersecting);
    if (isIntersecting) onEnter(index);
  });
  useEffect(() => (ref.current ? watchVisible(ref.current, [0], (entry) => handleEntry(entry)) : undefined), []);

  useLayoutEffect(() => {
    const slot = ref.current;
    if (!slot || !isShown) return;
    let height: number | undefined;
    const observer = new ResizeObserver(([entry]) => {
      height = entry?.contentRect.height;
    });
    observer.observe(slot);
    return () => {
      observer.disconnect();
      // Also the size of the card when it returns, until the browser lays it out.
      if (height !== undefined) slot.style.setProperty('--card-height', `${height}px`);
    };
  }, [isShown]);

  // Not on pointer down, which also starts every scroll on a touch screen.
  const markUsed = () => setUsed(true);
  return (
    <div ref={ref} className={className} onPointerUpCapture={markUsed} onClickCapture={markUsed} onKeyDownCapture={markUsed}>
      {/* The placeholder is about to be replaced, so the slot around it must anchor the scroll position. */}
      {isShown ? children : <div id={cardId} data-placeholder className="h-[var(--card-height,784px)] [overflow-anchor:none]" />}
    </div>
  );
}
