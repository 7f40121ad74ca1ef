const PRINT_SCREEN_COVER_MS = 1200;
const SHORTCUT_COVER_MS = 1500;

const isPrintScreen = ({ key, code, keyCode }: KeyboardEvent) => key === 'PrintScreen' || code === 'PrintScreen' || keyCode === 44;

/** For a guarded shortcut, how long to cover the media (0: only swallow it). Undefined for any other key. */
function coverTimeFor(keys: KeyboardEvent): number | undefined {
  // With Shift or Alt held, `key` is a symbol on many layouts.
  const names = [keys.key.toUpperCase(), keys.code.replace(/^(Key|Digit)/, '')];
  const isOneOf = (...wanted: string[]) => wanted.some((name) => names.includes(name));
  const command = keys.ctrlKey || keys.metaKey;

  if (isPrintScreen(keys)) return PRINT_SCREEN_COVER_MS;
  if (keys.shiftKey && ((keys.metaKey && isOneOf('3', '4', '5', '6')) || (command && isOneOf('S')))) return SHORTCUT_COVER_MS;
  const opensDeveloperTools = isOneOf('F12') || (command && (keys.shiftKey || keys.altKey) && isOneOf('I', 'J', 'C'));
  if (opensDeveloperTools || (command && isOneOf('P', 'S', 'U'))) return 0;
}

/** Deters screenshots and printing; a web page cannot prevent them. Returns the cleanup. */
export function startCaptureGuards(setCovered: (isCovered: boolean) => void): () => void {
  const controller = new AbortController();
  const options = { signal: controller.signal };

  const onKey = (event: KeyboardEvent) => {
    const coverMs = event.type === 'keydown' || isPrintScreen(event) ? coverTimeFor(event) : undefined;
    if (coverMs === undefined) return;
    event.preventDefault();
    event.stopPropagation();
    if (isPrintScreen(event)) navigator.clipboard?.writeText('').catch(() => undefined);
    if (coverMs === 0) return;
    setCovered(true);
    // A snipping tool that has taken the focus meanwhile must not see the media.
    setTimeout(() => setCovered(!document.hasFocus()), coverMs);
  };
  window.addEventListener('keydown', onKey, { ...options, capture: true });
  window.addEventListener('keyup', onKey, { ...options, capture: true });
  window.addEventListener('blur', () => setCovered(true), options);
  window.addEventListener('focus', () => setCovered(false), options);
  document.addEventListener('visibilitychange', () => setCovered(document.hidden), options);

  const printGuard = document.createElement('style');
  printGuard.id = 'anti-capture-print-guard';
  printGuard.textContent =
    '@media print { body * { display: none !important } html, body { background: #000 !important; print-color-adjust: exact } }';
  document.head.append(printGuard);

  return () => {
    controller.abort();
    printGuard.remove();
  };
}
