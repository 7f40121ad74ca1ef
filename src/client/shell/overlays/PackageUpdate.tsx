import { useEffect, useState } from 'react';
import { LazyOverlay } from '#/client/kit/index.ts';
import { updateService } from '#/services/device/updateService.ts';
import { ApkUpdateModal } from '../lazyScreens.ts';

/** Loads the Android update dialog only once a newer package is available. */
export function PackageUpdate() {
  const [isOffered, setOffered] = useState(false);
  useEffect(() => updateService.subscribe((result) => setOffered((was) => was || Boolean(result?.hasUpdate))), []);
  if (!isOffered) return null;
  return (
    <LazyOverlay silent onCancel={() => setOffered(false)}>
      <ApkUpdateModal />
    </LazyOverlay>
  );
}
