import { Download, ShieldCheck } from 'lucide-react';
import { useEffect, useState } from 'react';
import { Button, Dialog, ProgressBar, Tag } from '#/client/kit/index.ts';
import { type UpdateCheckResult, updateService } from '#/services/device/updateService.ts';
import { notify } from '#/services/lib/index.ts';

const STEP_MS = 250;
const STEP_PERCENT = 15;
const DOWNLOAD_AFTER_MS = 1800;
const READY_MS = 2000;

const isOffer = ({ hasUpdate, apkUrl, platform, isConfigured }: UpdateCheckResult): boolean =>
  hasUpdate && apkUrl !== '' && (platform === 'android' || isConfigured);

function releaseNoteLines(notes: string): string[] {
  return (notes || 'Performance improvements and bug fixes.')
    .split('\n')
    .map((line) => line.trim().replace(/^[•*-]\s*/, ''))
    .filter(Boolean);
}

/** Shows simulated progress, then hands the download to the browser. */
function usePackageDownload(url: string) {
  const [percent, setPercent] = useState(0);
  const isRunning = percent > 0;
  useEffect(() => {
    if (!isRunning) return;
    let resetTimer: ReturnType<typeof setTimeout>;
    const steps = setInterval(() => setPercent((now) => (now >= 90 ? 95 : now + STEP_PERCENT)), STEP_MS);
    const start = setTimeout(async () => {
      clearInterval(steps);
      const isStarted = await updateService.downloadAndInstallApk(url);
      setPercent(isStarted ? 100 : 0);
      if (isStarted) resetTimer = setTimeout(() => setPercent(0), READY_MS);
      else notify('The download could not be started.', 'error');
    }, DOWNLOAD_AFTER_MS);
    return () => {
      clearInterval(steps);
      clearTimeout(start);
      clearTimeout(resetTimer);
    };
  }, [isRunning, url]);
  return { percent, isRunning, start: () => setPercent(STEP_PERCENT) };
}

/** Offers a newer package of the Android app. */
export function ApkUpdateModal() {
  const [offer, setOffer] = useState<UpdateCheckResult | null>(null);
  useEffect(() => updateService.subscribe((result) => setOffer(result && isOffer(result) ? result : null)), []);
  const { percent, isRunning, start } = usePackageDownload(offer?.apkUrl ?? '');
  if (!offer) return null;

  const canDismiss = !offer.isMandatory && !isRunning;
  const later = () => {
    if (canDismiss) updateService.dismissUpdate();
  };
  return (
    <Dialog
      open
      id="kelumi-android-update-modal"
      onClose={later}
      closeLabel={canDismiss ? 'Close' : undefined}
      eyebrow={<p className="mb-1 text-xs font-bold text-amber">Official Update Available</p>}
      title={`KELUMI ${offer.latestVersion}`}
      actions={
        <div className="grid gap-2">
          <Button id="android-update-kelumi-btn" variant="accent" size="large" icon={Download} loading={isRunning} onClick={start}>
            {isRunning ? 'Preparing APK...' : 'Update KELUMI'}
          </Button>
          {canDismiss && (
            <Button id="android-update-later-btn" variant="quiet" onClick={later}>
              Later
            </Button>
          )}
        </div>
      }
    >
      <div className="flex items-center justify-between gap-3 text-sm text-muted">
        Current version: v{offer.currentVersion}
        <Tag variant="success" icon={ShieldCheck}>
          Verified APK
        </Tag>
      </div>
      <h3 className="mt-5 text-sm font-bold text-white">What's New:</h3>
      <ul className="mt-2 grid max-h-40 gap-1.5 overflow-y-auto text-sm">
        {releaseNoteLines(offer.releaseNotes).map((line) => (
          <li key={line} className="flex gap-2">
            <span aria-hidden className="text-amber">
              •
            </span>
            {line}
          </li>
        ))}
      </ul>
      {isRunning && (
        <div className="mt-5 text-sm">
          <p className="mb-2 flex justify-between font-bold text-white tabular-nums">
            <span>{percent === 100 ? 'Ready to Install' : 'Downloading Update...'}</span>
            {percent}%
          </p>
          <ProgressBar percent={percent} label="Update" />
        </div>
      )}
    </Dialog>
  );
}
