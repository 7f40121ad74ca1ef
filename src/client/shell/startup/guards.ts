const EXTENSION_SIGNS = ['MetaMask', 'ethereum', 'chrome-extension://'];

/** Browser extensions run in the page too, and their errors are none of ours. */
export function ignoreExtensionErrors(): void {
  const swallow = (event: Event, text: string) => {
    if (!EXTENSION_SIGNS.some((sign) => text.includes(sign))) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  window.addEventListener('unhandledrejection', (event) => {
    const { reason } = event;
    swallow(event, String(reason?.message || reason || ''));
  });
  window.addEventListener('error', (event) => swallow(event, `${event.message} ${event.filename}`));
}

/** Pictures and clips belong to their creators: no menu to save them, no dragging them out. */
export function protectMedia(): void {
  const refuse = (event: Event) => {
    if (!(event.target instanceof Element) || !event.target.closest('img, video')) return;
    event.preventDefault();
    event.stopPropagation();
  };
  window.addEventListener('contextmenu', refuse, true);
  window.addEventListener('dragstart', refuse, true);
}
