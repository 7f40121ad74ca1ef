import type { ReactNode } from 'react';
import { createPortal } from 'react-dom';
import { createStore, useStore } from '#/services/lib/store.ts';

/** Above and below the column, in pixels. */
const GAP = 12;

let container: HTMLElement | undefined;

function getContainer(): HTMLElement {
  if (!container?.isConnected) {
    container = document.body.appendChild(document.createElement('div'));
    container.className =
      'pointer-events-none fixed inset-x-0 bottom-[calc(env(safe-area-inset-bottom)+4.375rem)] z-40 mx-auto flex max-w-column flex-col-reverse gap-2 px-4 *:pointer-events-auto';
    new ResizeObserver(([entry]) => {
      const height = entry?.contentRect.height;
      document.documentElement.style.setProperty('--bottom-stack', height ? `${height + 2 * GAP}px` : '0px');
    }).observe(container);
  }
  return container;
}

/** One at the bottom of each open full-screen overlay, the topmost last. */
const docks = createStore<{ elements: (HTMLElement | null)[] }>({ elements: [] });

function addDock(element: HTMLElement | null): () => void {
  docks.set(({ elements }) => ({ elements: [...elements, element] }));
  return () => docks.set(({ elements }) => ({ elements: elements.filter((other) => other !== element) }));
}

/** Holds what `BottomStack` keeps visible in a full-screen overlay, which shrinks to make room for it. */
export const BottomDock = () => (
  <div
    ref={addDock}
    className="mx-auto w-full max-w-column shrink-0 px-4 pt-2 pb-[calc(env(safe-area-inset-bottom)+0.75rem)] empty:hidden"
  />
);

interface BottomStackProps {
  /** While a full-screen overlay is open, the children move into it. By default it covers them. */
  alwaysVisible?: boolean;
  children: ReactNode;
}

/**
 * Floats its children above the bottom bar. They share one column with those of every other instance, newest on top.
 * Pages leave room for the column: the CSS variable `--bottom-stack` is the height that it covers.
 */
export function BottomStack({ alwaysVisible = false, children }: BottomStackProps) {
  const dock = useStore(docks, ({ elements }) => elements).at(-1);
  return createPortal(children, (alwaysVisible && dock) || getContainer());
}
