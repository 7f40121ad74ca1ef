/** Keeps the phone's list of open apps from showing what is on screen. A browser has no such list. */
export async function enablePrivacyScreen(): Promise<void> {
  // The phone app puts its bridge into the page before any script runs.
  if (!('Capacitor' in window)) return;
  try {
    const { Capacitor, registerPlugin } = await import('@capacitor/core');
    if (Capacitor.isNativePlatform()) await registerPlugin<{ enable(): Promise<void> }>('PrivacyScreen').enable();
  } catch (error) {
    console.warn('[KELUMI] The privacy screen could not be enabled.', error);
  }
}
