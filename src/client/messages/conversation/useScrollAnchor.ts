import { type RefObject, useEffect } from 'react';

/**
 * Keeps the message that is being read in place while others arrive below it. Safari lacks the scroll anchoring with which other
 * browsers do that. `scroller` is a reversed column with a single child.
 */
export function useScrollAnchor(scroller: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    const view = scroller.current;
    const content = view?.firstElementChild;
    if (!view || !content || CSS.supports('overflow-anchor', 'auto')) return;
    let anchor: Element | undefined;
    let below = 0;
    const heightBelow = (element: Element) => content.getBoundingClientRect().bottom - element.getBoundingClientRect().bottom;
    const update = () => {
      const growth = anchor?.isConnected ? heightBelow(anchor) - below : 0;
      // Setting the position, even to the same value, would stop a scroll that is still rolling.
      if (growth && view.scrollTop < 0) view.scrollTop -= growth;
      const { left, top, width, height } = view.getBoundingClientRect();
      const visible = document.elementsFromPoint(left + width / 2, top + height / 2).find((element) => element.matches('article'));
      anchor = visible ?? anchor;
      if (anchor) below = heightBelow(anchor);
    };
    const sizes = new ResizeObserver(update);
    sizes.observe(content);
    // Messages may have arrived since the last frame, so a scroll corrects the position as well.
    view.addEventListener('scroll', update, { passive: true });
    return () => {
      sizes.disconnect();
      view.removeEventListener('scroll', update);
    };
  }, [scroller]);
}
