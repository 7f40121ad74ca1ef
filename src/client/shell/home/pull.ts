// The arithmetic of pull-to-refresh. Distances are in pixels.

const DEAD_ZONE = 25;
const MAX_HEIGHT = 75;
const REFRESH_THRESHOLD = 50;
const SCROLL_IDLE_MS = 350;

/** The indicator's height for a given finger travel. */
export const pullHeight = (travel: number): number => (travel <= DEAD_ZONE ? 0 : Math.min((travel - DEAD_ZONE) ** 0.82 * 1.4, MAX_HEIGHT));

export const isPulledFarEnough = (height: number): boolean => height > REFRESH_THRESHOLD;

/** Requires a pause after scrolling, so that flinging to the top does not trigger a refresh. */
export const mayPull = (scrollY: number, lastScrollAt: number, now: number): boolean => scrollY <= 0 && now - lastScrollAt > SCROLL_IDLE_MS;
