import { useEffect, useState } from 'react';
import { isDevelopmentHost, latestOnly } from '#/services/lib/index.ts';

/** Browsers report a lost network too often: the server itself has the last word. */
async function isServerThere(): Promise<boolean> {
  if (navigator.onLine) return true;
  try {
    return (await fetch('/api/health', { method: 'HEAD', cache: 'no-store' })).ok;
  } catch {
    return false;
  }
}

/** Whether to say that the network is gone, and how to stop saying it. */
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
      const isThere = await isServerThere();
      if (isLatest()) setOffline(!isThere);
    };
    window.addEventListener('online', onOnline);
    window.addEventListener('offline', onOffline);
    return () => {
      reports.start();
      window.removeEventListener('online', onOnline);
      window.removeEventListener('offline', onOffline);
    };
  }, []);
  return { isOffline, dismiss: () => setOffline(false) };
}
