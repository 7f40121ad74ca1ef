import { isOverlayOpen } from '#/client/kit/index.ts';
import { onAccountChange } from '#/services/accountScope.ts';
import { focusText } from '#/services/lib/index.ts';

/**
 * A ref for the element that holds the screens. Treats a new `h1` as a page load: it gives the page its title and takes the focus, which
 * was lost with the previous screen. A field, and whatever the new screen has focused itself, keep theirs.
 */
export function followHeadings(screens: HTMLElement): () => void {
  let heading = screens.querySelector('h1');
  let isDue = false;
  const update = () => {
    const latest = screens.querySelector('h1') ?? heading;
    if (latest && latest !== heading) {
      heading = latest;
      isDue = true;
      document.title = `${latest.ariaLabel || latest.textContent} | Kelumi`;
    }
    if (!isDue || !heading || isOverlayOpen()) return;
    const focused = document.activeElement;
    // The fields of a sheet that is closing lose the focus anyway.
    const isKept = screens.contains(focused) || focused?.matches('input:not([role=dialog] *)');
    if (!isKept) focusText(heading);
    // A heading that is still hidden gets it after a later change.
    isDue = !isKept && document.activeElement !== heading;
  };
  const observer = new MutationObserver(update);
  observer.observe(screens, { childList: true, subtree: true });
  // Overlays are children of the body.
  observer.observe(document.body, { childList: true });
  // After signing in, the sheet closes on a screen with the same heading.
  const unsubscribe = onAccountChange(() => {
    isDue ||= isOverlayOpen();
  });
  return () => {
    observer.disconnect();
    unsubscribe();
  };
}
