import type { ReactNode } from 'react';
import { createPortal } from 'react-dom';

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

/**
 * Floats its children above the bottom bar. They share one column with those of every other instance, newest on top.
 * Pages leave room for the column: the CSS variable `--bottom-stack` is the height that it covers.
 */
export function BottomStack({ children }: { children: ReactNode }) {
  return createPortal(children, getContainer());
}
