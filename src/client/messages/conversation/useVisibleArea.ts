import { type RefObject, useEffect } from 'react';

/**
 * Keeps a fixed element within the part of the page that the keyboard leaves visible. Without it, an iPhone pushes the top of the
 * element off the screen; other browsers resize the page.
 */
export function useVisibleArea(ref: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    const area = window.visualViewport;
    if (!area) return;
    const fit = () => {
      // A zoomed page has a small visible area too.
      const isZoomed = area.scale > 1.01;
      if (ref.current)
        Object.assign(ref.current.style, isZoomed ? { top: '', height: '' } : { top: `${area.offsetTop}px`, height: `${area.height}px` });
    };
    area.addEventListener('resize', fit);
    area.addEventListener('scroll', fit);
    return () => {
      area.removeEventListener('resize', fit);
      area.removeEventListener('scroll', fit);
    };
  }, [ref]);
}
