import type { ReactNode } from 'react';
import { createPortal } from 'react-dom';

let container: HTMLElement | undefined;

function getContainer(): HTMLElement {
  if (!container?.isConnected) {
    container = document.body.appendChild(document.createElement('div'));
    container.className =
      'pointer-events-none fixed inset-x-0 bottom-[calc(env(safe-area-inset-bottom)+70px)] z-40 mx-auto flex max-w-column flex-col-reverse gap-2 px-4 *:pointer-events-auto';
    new ResizeObserver(([entry]) => {
      document.documentElement.style.setProperty('--bottom-stack', `${entry?.contentRect.height ?? 0}px`);
    }).observe(container);
  }
  return container;
}

/**
 * Floats its children above the bottom bar. They share one column with those of every other instance, newest on top.
 * A screen can leave room for the column: its height is the CSS variable `--bottom-stack`.
 */
export function BottomStack({ children }: { children: ReactNode }) {
  return createPortal(children, getContainer());
}
