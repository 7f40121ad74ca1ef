import { LazyOverlay } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import type { OpenedPost } from '#/services/state/overlays.ts';
import { NO_EXPORT, publishing } from '#/services/state/publishing.ts';
import { ExportProgressBar } from '../lazyScreens.ts';

/** Saves a post's media to the device. The progress bar imports the runner, so one download fetches both. */
export const exportPost = (post: OpenedPost): Promise<void> =>
  ExportProgressBar.whenLoaded(async () => (await import('../export/exportRunner.ts')).startWatermarkedExport(post));

export function ExportProgress() {
  const isActive = useStore(publishing, (state) => state.export.isExporting || state.export.isError);
  if (!isActive) return null;
  return (
    <LazyOverlay silent onCancel={() => publishing.set({ export: NO_EXPORT })}>
      <ExportProgressBar />
    </LazyOverlay>
  );
}
