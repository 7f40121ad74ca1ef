import { useEffect, useState } from 'react';
import { Opening } from '#/client/kit/index.ts';
import { updateService } from '#/services/device/updateService.ts';
import { ApkUpdateModal } from '../lazyScreens.ts';

/** Waits for a newer package of the phone app, which most people never see. */
export function PackageUpdate() {
  const [isOffered, setOffered] = useState(false);
  useEffect(() => updateService.subscribe((result) => setOffered((was) => was || Boolean(result?.hasUpdate))), []);
  if (!isOffered) return null;
  return (
    <Opening quiet onGiveUp={() => setOffered(false)}>
      {() => <ApkUpdateModal />}
    </Opening>
  );
}
