import { type RefObject, useLayoutEffect, useState } from 'react';

const EVENT = 'contentvisibilityautostatechange';

/**
 * Whether the browser draws a card's contents. It begins shortly before they come on screen, and until then nothing in
 * them has to be watched or played. Browsers that do not tell draw everything.
 */
export function useIsDrawn(card: RefObject<Element | null>): boolean {
  const [isDrawn, setIsDrawn] = useState(!('ContentVisibilityAutoStateChangeEvent' in globalThis));
  // The first news comes with the first painting.
  useLayoutEffect(() => {
    const element = card.current;
    const hear = (event: Event) => {
      if (event.target === element) setIsDrawn(!(event as ContentVisibilityAutoStateChangeEvent).skipped);
    };
    element?.addEventListener(EVENT, hear);
    return () => element?.removeEventListener(EVENT, hear);
  }, [card]);
  return isDrawn;
}
