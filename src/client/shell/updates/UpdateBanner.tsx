import { RefreshCw, X } from 'lucide-react';
import { useEffect, useState } from 'react';
import { Banner, Button, IconButton } from '#/client/kit/index.ts';
import { pwaUpdateService } from '#/services/device/pwaUpdateService.ts';
import { notify, useStore } from '#/services/lib/index.ts';
import { publishing } from '#/services/state/publishing.ts';

pwaUpdateService.init();

/** Long enough for the user to see the button's loading state. */
const APPLY_DELAY_MS = 300;

/** Offers to apply a new version that the service worker has downloaded. */
export default function UpdateBanner() {
  const [isShown, setShown] = useState(false);
  const [isApplying, setApplying] = useState(false);
  // Reloading would end the upload.
  const isUploading = useStore(publishing, ({ upload }) => upload !== null);
  useEffect(() => pwaUpdateService.subscribe(setShown), []);
  if (!isShown || isUploading) return null;

  const later = () => setShown(false);
  const apply = () => {
    // Reloading would bring back the old version, without the feed.
    if (!navigator.onLine) return notify('You are offline. Connect to the internet to update.', 'error');
    setApplying(true);
    setTimeout(pwaUpdateService.applyUpdate, APPLY_DELAY_MS);
  };
  return (
    <Banner
      id="kelumi-pwa-update-banner"
      position="bottom"
      icon={RefreshCw}
      className="items-start"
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
  );
}
