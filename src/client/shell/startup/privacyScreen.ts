/** Hides the app's content in the phone's app switcher. Does nothing in a browser. */
export async function enablePrivacyScreen(): Promise<void> {
  // The phone app injects its bridge before any script runs.
  if (!('Capacitor' in window)) return;
  try {
    const { Capacitor, registerPlugin } = await import('@capacitor/core');
    if (Capacitor.isNativePlatform()) await registerPlugin<{ enable(): Promise<void> }>('PrivacyScreen').enable();
  } catch (error) {
    console.warn('[KELUMI] The privacy screen could not be enabled.', error);
  }
}
