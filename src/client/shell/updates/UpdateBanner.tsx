import { RefreshCw, X } from 'lucide-react';
import { useEffect, useState } from 'react';
import { Banner, Button, IconButton } from '#/client/kit/index.ts';
import { pwaUpdateService } from '#/services/device/pwaUpdateService.ts';

/** Long enough for the user to see the button's loading state. */
const APPLY_DELAY_MS = 300;

/** Offers to apply a new version that the service worker has downloaded. */
export function UpdateBanner() {
  const [isShown, setShown] = useState(false);
  const [isApplying, setApplying] = useState(false);
  useEffect(() => pwaUpdateService.subscribe(setShown), []);
  if (!isShown) return null;

  const later = () => setShown(false);
  const apply = () => {
    setApplying(true);
    setTimeout(pwaUpdateService.applyUpdate, APPLY_DELAY_MS);
  };
  return (
    <div
      id="kelumi-pwa-update-banner"
      className="fixed inset-x-4 bottom-[calc(env(safe-area-inset-bottom)+76px)] z-40 mx-auto max-w-112 transition duration-300 ease-spring starting:translate-y-6 starting:opacity-0 xl:right-5 xl:bottom-5 xl:mr-0 xl:max-w-90"
    >
      <Banner
        icon={RefreshCw}
        className="items-start shadow-[0_12px_40px_rgb(0_0_0/0.5)]"
        title={
          <span className="flex items-center gap-2">
            New Version Available
            <span className="rounded-full bg-amber/15 px-2 py-0.5 text-2xs text-amber">Update</span>
          </span>
        }
        action={<IconButton label="Dismiss" icon={X} iconSize={18} variant="faint" onClick={later} />}
      >
        <p>A new version of Kelumi is available.</p>
        <div className="mt-3 mb-1 flex gap-2">
          <Button id="pwa-update-now-btn" variant="accent" size="small" loading={isApplying} onClick={apply}>
            {isApplying ? 'Applying...' : 'Update now'}
          </Button>
          <Button id="pwa-update-later-btn" variant="quiet" size="small" onClick={later}>
            Later
          </Button>
        </div>
      </Banner>
    </div>
  );
}
