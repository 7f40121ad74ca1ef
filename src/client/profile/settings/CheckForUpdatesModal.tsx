import { CircleAlert, CircleCheck, Download, Globe, RefreshCw, Smartphone } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { Button, cx, Dialog } from '#/client/kit/index.ts';
import { KELUMI_BUILD_DATE, KELUMI_VERSION, KELUMI_VERSION_CODE } from '#/services/device/appVersion.ts';
import { pwaUpdateService } from '#/services/device/pwaUpdateService.ts';
import { platformName, updateService } from '#/services/device/updateService.ts';
import { checkForUpdates, type UpdateOutcome } from './checkForUpdates.ts';

const Fact = ({ name, children }: { name: string; children: ReactNode }) => (
  <div className="flex h-11 items-center justify-between gap-3 text-sm">
    <dt className="text-muted">{name}</dt>
    <dd className="flex items-center gap-1.5 font-bold text-white tabular-nums">{children}</dd>
  </div>
);

function Outcome({ message, isWorkerReady, apkUrl }: UpdateOutcome) {
  const hasUpdate = Boolean(isWorkerReady || apkUrl);
  const OutcomeIcon = hasUpdate ? CircleAlert : CircleCheck;
  return (
    <p
      className={cx('mt-3 flex gap-2.5 rounded-card px-4 py-3 text-sm font-semibold', hasUpdate ? 'bg-amber/14 text-amber' : 'bg-white/5')}
    >
      <OutcomeIcon aria-hidden size={18} className="shrink-0" />
      {message}
    </p>
  );
}

/** Shows the running build and checks for a newer one on request. Keeps the last result while closed. */
export default function CheckForUpdatesModal({ isOpen, onClose }: { isOpen: boolean; onClose(): void }) {
  const [isChecking, setChecking] = useState(false);
  const [outcome, setOutcome] = useState<UpdateOutcome>();
  const platform = platformName();
  const PlatformIcon = platform === 'android' ? Smartphone : Globe;

  async function check(): Promise<void> {
    setChecking(true);
    setOutcome(undefined);
    setOutcome(await checkForUpdates());
    setChecking(false);
  }

  function primaryAction() {
    const { isWorkerReady, apkUrl } = outcome ?? {};
    if (isWorkerReady) return { children: 'Reload to Update', onClick: pwaUpdateService.applyUpdate };
    if (apkUrl) return { children: 'Download & Install APK', icon: Download, onClick: () => updateService.downloadAndInstallApk(apkUrl) };
    return { children: isChecking ? 'Checking for updates...' : 'Check for updates', onClick: check };
  }

  return (
    <Dialog
      open={isOpen}
      onClose={onClose}
      dismissible={false}
      id="check-updates-modal"
      title="Software Updates"
      closeLabel="Close"
      eyebrow={
        <span className="mb-4 grid size-12 place-items-center rounded-full bg-amber/14 text-amber">
          <RefreshCw aria-hidden size={22} className={cx(isChecking && 'animate-spin')} />
        </span>
      }
    >
      <p className="-mt-1.5 text-sm text-muted">KELUMI Lifecycle Manager</p>
      <dl className="mt-4 divide-y divide-hairline rounded-card bg-white/5 px-4">
        <Fact name="Platform">
          <PlatformIcon aria-hidden size={15} />
          {platform === 'web' ? 'PWA / Web' : 'Android APK'}
        </Fact>
        <Fact name="Current Version">v{KELUMI_VERSION}</Fact>
        <Fact name="Version Code">{KELUMI_VERSION_CODE}</Fact>
        <Fact name="Build Date">{KELUMI_BUILD_DATE}</Fact>
      </dl>
      <div role="status">{outcome && <Outcome {...outcome} />}</div>
      <div className="mt-5 grid gap-2">
        <Button variant="accent" icon={RefreshCw} loading={isChecking} {...primaryAction()} />
        <Button onClick={onClose}>Close</Button>
      </div>
    </Dialog>
  );
}
