import { type RefObject, useEffect } from 'react';

/** In pixels. Smaller differences are the browser's own bars. */
const MIN_KEYBOARD_HEIGHT = 150;

/**
 * Keeps a fixed element within the part of the page that the keyboard leaves visible. Without it, an iPhone pushes the top of the
 * element off the screen; other browsers resize the page.
 */
export function useVisibleArea(ref: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    const area = window.visualViewport;
    if (!area) return;
    const fit = () => {
      const style = ref.current?.style;
      if (!style) return;
      // A zoomed page has a small visible area too.
      const isZoomed = area.scale > 1.01;
      Object.assign(style, isZoomed ? { top: '', height: '' } : { top: `${area.offsetTop}px`, height: `${area.height}px` });
      // What floats above the bottom bar is then behind the keyboard and needs no room.
      const hiddenHeight = document.documentElement.clientHeight - area.offsetTop - area.height;
      style.setProperty('--bottom-stack', !isZoomed && hiddenHeight > MIN_KEYBOARD_HEIGHT ? '0px' : '');
    };
    area.addEventListener('resize', fit);
    area.addEventListener('scroll', fit);
    return () => {
      area.removeEventListener('resize', fit);
      area.removeEventListener('scroll', fit);
    };
  }, [ref]);
}
