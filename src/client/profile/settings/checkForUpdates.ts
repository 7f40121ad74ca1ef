import { pwaUpdateService } from '#/services/device/pwaUpdateService.ts';
import { updateService } from '#/services/device/updateService.ts';

export interface UpdateOutcome {
  message: string;
  /** A new service worker is waiting to take over. */
  isWorkerReady?: boolean;
  /** Where to download a newer Android package. */
  apkUrl?: string;
}

const AVAILABLE = 'A new version of Kelumi is available.';
const UNAVAILABLE = 'Update checking is not currently available.';

/** Looks for a waiting service worker, then for a newer Android package. Never rejects. */
export async function checkForUpdates(): Promise<UpdateOutcome> {
  try {
    if (await pwaUpdateService.checkForUpdates()) return { message: AVAILABLE, isWorkerReady: true };
    const { hasUpdate, apkUrl, isConfigured, platform, statusMessage } = await updateService.checkForUpdates(true);
    if (hasUpdate && apkUrl) return { message: AVAILABLE, apkUrl };
    if (!isConfigured && platform === 'android') return { message: statusMessage || UNAVAILABLE };
    return { message: 'Kelumi is up to date.' };
  } catch {
    return { message: UNAVAILABLE };
  }
}
