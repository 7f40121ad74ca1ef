import { navigation } from './navigation.ts';

/** Enough for a list on a slow network. The user can stop it earlier. */
const GIVE_UP_MS = 30_000;

let stop = () => {};
// The user may scroll before the list has loaded.
for (const type of ['pointerdown', 'wheel', 'keydown']) window.addEventListener(type, () => stop(), { passive: true });

/** Scrolls a screen that has just opened to where Back finds it, or else to the top. A list that still loads may be too short at first. */
export function startScroll(top = navigation.get().scrollTop): void {
  stop();
  const scroll = () => {
    window.scrollTo({ top, behavior: 'instant' });
    if (window.scrollY >= top - 1) stop();
  };
  const observer = new ResizeObserver(scroll);
  observer.observe(document.body);
  stop = () => observer.disconnect();
  setTimeout(stop, GIVE_UP_MS);
  scroll();
}
