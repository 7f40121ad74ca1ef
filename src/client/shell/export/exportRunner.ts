import { loadVideoExport } from '#/client/creation/index.ts';
import { downloadWithExportName } from '#/services/exportDownloads.ts';
import { isVideoUrl } from '#/services/lib/index.ts';
import type { OpenedPost } from '#/services/state/overlays.ts';
import { type ExportState, NO_EXPORT, publishing } from '#/services/state/publishing.ts';

const HIDE_DELAY_MS = 1500;

/** Aborts the export that the progress bar is showing. */
let running: AbortController | null = null;

function updateExport(change: Partial<ExportState>): void {
  publishing.set((state) => ({ export: { ...state.export, ...change } }));
}

/** Saves a post's first item to the device: a video with the creator's attribution, a picture as it is. */
export async function startWatermarkedExport(post: OpenedPost | null | undefined): Promise<void> {
  if (!post) return;
  const controller = new AbortController();
  running = controller;
  const isShown = () => running === controller;
  const url = post.videoUrl || post.mediaUrls?.[0];
  const media = !url || post.mediaType === 'video' || isVideoUrl(url) ? 'video' : 'picture';
  updateExport({ isExporting: true, progress: 5, stageMessage: `Preparing your Kelumi ${media}...`, isError: false, media });
  try {
    if (!url) throw new Error('The post has no media.');
    const creatorHandle = post.creator?.username || post.creator?.id || 'kelumi_creator';
    const { signal } = controller;
    if (media === 'picture') await downloadWithExportName(url, creatorHandle, signal);
    else {
      const { exportWatermarkedVideo } = await loadVideoExport();
      await exportWatermarkedVideo({
        videoUrl: url,
        creatorHandle,
        signal,
        onProgress: ({ progress, stage }) => isShown() && updateExport({ progress, stageMessage: stage }),
      });
    }
    if (!isShown()) return;
    updateExport({ progress: 100, stageMessage: `Your ${media} is ready!` });
    setTimeout(() => isShown() && updateExport({ isExporting: false }), HIDE_DELAY_MS);
  } catch (error) {
    if (!isShown()) return;
    console.error('Export error:', error);
    updateExport({ isError: true });
  }
}

/** Aborts the current export, if any, and hides the progress bar. */
export function cancelWatermarkedExport(): void {
  running?.abort();
  running = null;
  publishing.set({ export: NO_EXPORT });
}
