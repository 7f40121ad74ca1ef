/*
 * Lets the user look for a newer build and act on what was found. A check stores an
 * `UpdateOutcome`, which drives both the message and the main button: the same button checks,
 * reloads into a waiting worker or downloads an APK. The outcome lives in this component's state,
 * so it lasts as long as the modal stays mounted.
 */
import { CircleAlert, CircleCheck, Download, RefreshCw } from 'lucide-react';
import { useState } from 'react';
import { Button, cx, Dialog, Figure, Figures, IconDisc } from '#/client/kit/index.ts';
import { KELUMI_BUILD_DATE, KELUMI_VERSION, KELUMI_VERSION_CODE } from '#/services/device/appVersion.ts';
import { pwaUpdateService } from '#/services/device/pwaUpdateService.ts';
import { platformName, updateService } from '#/services/device/updateService.ts';
import { checkForUpdates, type UpdateOutcome } from './checkForUpdates.ts';

/**
 * Shows the result's message, in amber with an alert icon if there is something to install and in
 * a neutral style otherwise.
 */
function Outcome({ message, isWorkerReady, apkUrl }: UpdateOutcome) {
  // Either kind of update counts. An empty `apkUrl` is falsy and counts as none.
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

  // The old outcome is cleared before the request starts. Otherwise the main button would go on
  // offering the earlier update, and the earlier message would stay beside the spinning icon.
  async function check(): Promise<void> {
    setChecking(true);
    setOutcome(undefined);
    setOutcome(await checkForUpdates());
    setChecking(false);
  }

  // Picks the main button's props from the last outcome. A ready worker wins over an APK: with
  // both present the button reads "Reload to Update". With no outcome, or one that offers neither,
  // it falls back to checking, so a check can be repeated.
  function primaryAction() {
    const { isWorkerReady, apkUrl } = outcome ?? {};
    if (isWorkerReady) return { children: 'Reload to Update', onClick: pwaUpdateService.applyUpdate };
    if (apkUrl) return { children: 'Download & Install APK', icon: Download, onClick: () => updateService.downloadAndInstallApk(apkUrl) };
    return { children: isChecking ? 'Checking for updates...' : 'Check for updates', onClick: check };
  }

  // The `status` element stays in place even without an outcome, so screen readers can announce
  // the message when it appears in it. In the main button the spread comes last, which lets the
  // APK action replace the refresh icon with the download icon.
  return (
    <Dialog
      open={isOpen}
      onClose={onClose}
      dismissible="back"
      id="check-updates-modal"
      title="Software Updates"
      closeLabel="Close"
      eyebrow={<IconDisc icon={RefreshCw} className={cx('mb-4', isChecking && '*:animate-spin')} />}
    >
      <p className="-mt-1.5 text-sm text-muted">KELUMI Lifecycle Manager</p>
      <Figures className="mt-4">
        <Figure label="Platform">{platformName() === 'web' ? 'PWA / Web' : 'Android APK'}</Figure>
        <Figure label="Current Version">v{KELUMI_VERSION}</Figure>
        <Figure label="Version Code">{KELUMI_VERSION_CODE}</Figure>
        <Figure label="Build Date">{KELUMI_BUILD_DATE}</Figure>
      </Figures>
      <div role="status">{outcome && <Outcome {...outcome} />}</div>
      <div className="mt-5 grid gap-2">
        <Button variant="accent" icon={RefreshCw} loading={isChecking} {...primaryAction()} />
        <Button onClick={onClose}>Close</Button>
      </div>
    </Dialog>
  );
}
