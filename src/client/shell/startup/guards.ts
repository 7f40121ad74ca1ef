const EXTENSION_MARKERS = ['MetaMask', 'ethereum', 'chrome-extension://'];

/** Swallows errors that browser extensions throw in the page. */
export function ignoreExtensionErrors(): void {
  const swallow = (event: Event, text: string) => {
    if (!EXTENSION_MARKERS.some((marker) => text.includes(marker))) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  window.addEventListener('unhandledrejection', (event) => {
    const { reason } = event;
    swallow(event, String(reason?.message || reason || ''));
  });
  window.addEventListener('error', (event) => swallow(event, `${event.message} ${event.filename}`));
}

/** Disables the context menu and dragging on images and videos, to discourage saving creators' media. */
export function protectMedia(): void {
  const block = (event: Event) => {
    if (!(event.target instanceof Element) || !event.target.closest('img, video')) return;
    event.preventDefault();
    event.stopPropagation();
  };
  window.addEventListener('contextmenu', block, true);
  window.addEventListener('dragstart', block, true);
}

/** Marks images that failed to load, so that the theme can hide the browser's broken-image icon. */
export function markBrokenImages(): void {
  const mark = ({ type, target }: Event) => target instanceof HTMLImageElement && target.toggleAttribute('data-broken', type === 'error');
  window.addEventListener('error', mark, true);
  window.addEventListener('load', mark, true);
}
