import { type RefObject, useLayoutEffect, useState } from 'react';

const EVENT = 'contentvisibilityautostatechange';

/**
 * Whether the browser renders the contents of a `content-visibility: auto` element, which starts shortly before it is on
 * screen. Always true in browsers without the event.
 */
export function useIsRendered(card: RefObject<Element | null>): boolean {
  const [isRendered, setIsRendered] = useState(!('ContentVisibilityAutoStateChangeEvent' in globalThis));
  // A layout effect, because the first event fires with the first paint.
  useLayoutEffect(() => {
    const element = card.current;
    const listener = (event: Event) => {
      if (event.target === element) setIsRendered(!(event as ContentVisibilityAutoStateChangeEvent).skipped);
    };
    element?.addEventListener(EVENT, listener);
    return () => element?.removeEventListener(EVENT, listener);
  }, [card]);
  return isRendered;
}
