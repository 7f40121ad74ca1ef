import { storedText } from '#/client/kit/state.ts';

/** Set while the page has just reloaded itself, so that it does not do so for ever. */
export const wasReloaded = storedText('kelumi_chunk_reloaded', 'session');

const RELOAD_PAUSE_MS = 5000;

export async function deleteCaches(): Promise<void> {
  if (!('caches' in window)) return;
  await Promise.allSettled((await caches.keys()).map((name) => caches.delete(name)));
}

/** After a new release the old page asks for modules that are gone: it starts anew, once. */
export function recoverFromFailedLoads(reload = () => window.location.reload()): void {
  window.addEventListener('vite:preloadError', (event) => {
    console.warn('[KELUMI] A part of the app could not be loaded.', event);
    if (wasReloaded.read()) return;
    // Without a note of it the next page would do the same again.
    if (!wasReloaded.write('true')) return;
    deleteCaches().catch(() => undefined);
    reload();
  });
  setTimeout(wasReloaded.remove, RELOAD_PAUSE_MS);
}

const EXTENSION_SIGNS = ['MetaMask', 'ethereum', 'Failed to connect to MetaMask', 'chrome-extension://'];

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
