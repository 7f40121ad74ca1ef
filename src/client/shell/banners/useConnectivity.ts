/*
 * Decides whether the offline banner shows. The browser's `offline` event only starts a check of
 * the server, while `online` hides the banner at once. Both go through `latestOnly`, so a slow
 * check cannot overwrite a newer report.
 */
import { useEffect, useState } from 'react';
import { isDevelopmentHost, latestOnly } from '#/services/lib/index.ts';

/** Browsers often report being offline when they are not, so this asks the server. */
async function isServerReachable(): Promise<boolean> {
  if (navigator.onLine) return true;
  try {
    // `no-store` keeps a cached answer from passing for a live server. An error status counts as
    // unreachable too.
    return (await fetch('/api/health', { method: 'HEAD', cache: 'no-store' })).ok;
  } catch {
    return false;
  }
}

/** The state of the offline banner. */
export function useConnectivity(): { isOffline: boolean; dismiss(): void } {
  const [isOffline, setOffline] = useState(false);
  useEffect(() => {
    if (isDevelopmentHost()) return;
    const reports = latestOnly();
    const onOnline = () => {
      reports.start();
      setOffline(false);
    };
    const onOffline = async () => {
      const isLatest = reports.start();
      const isReachable = await isServerReachable();
      if (isLatest()) setOffline(!isReachable);
    };
    window.addEventListener('online', onOnline);
    window.addEventListener('offline', onOffline);
    return () => {
      // Outdates a check still under way, so that it sets no state after unmounting.
      reports.start();
      window.removeEventListener('online', onOnline);
      window.removeEventListener('offline', onOffline);
    };
  }, []);
  return { isOffline, dismiss: () => setOffline(false) };
}
