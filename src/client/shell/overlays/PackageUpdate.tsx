import { LazyOverlay } from '#/client/kit/index.ts';
import { newerPackage } from '#/services/device/appVersion.ts';
import { useStore } from '#/services/lib/index.ts';
import { ApkUpdateModal } from '../lazyScreens.ts';

/** Loads the Android update dialog only once a newer package is available. */
export function PackageUpdate() {
  const isFound = useStore(newerPackage, (state) => state.isFound);
  if (!isFound) return null;
  return (
    <LazyOverlay silent onCancel={() => newerPackage.set({ isFound: false })}>
      <ApkUpdateModal />
    </LazyOverlay>
  );
}
