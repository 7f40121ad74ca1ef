// The pull that refreshes Home, apart from the page: positions are vertical pixels.

const DEAD_ZONE = 25;
const LONGEST = 75;
const RELEASE_AT = 50;
const QUIET_MS = 350;

/** How far the strip above the feed has been pulled open. */
export const pullHeight = (travel: number): number => (travel <= DEAD_ZONE ? 0 : Math.min((travel - DEAD_ZONE) ** 0.82 * 1.4, LONGEST));

export const isPulledFarEnough = (height: number): boolean => height > RELEASE_AT;

/** Not at the end of a fling, which would refresh whenever somebody only wanted to go up. */
export const mayPull = (scrollY: number, lastScrollAt: number, now: number): boolean => scrollY <= 0 && now - lastScrollAt > QUIET_MS;
