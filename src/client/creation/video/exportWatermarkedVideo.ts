import { downloadWithExportName, saveWithExportName } from '#/services/exportDownloads.ts';
import { formatHandle, releaseSource } from '#/services/lib/index.ts';
import { evenSide, loadVideo, recordVideo, supportedFormat } from './recordVideo.ts';
import { badgesAt, drawAttribution, drawEndCard } from './watermark.ts';

const LOAD_TIMEOUT_MS = 12_000;
const END_CARD_FRAMES = 45;
const ADDING_ATTRIBUTION = 'Adding creator attribution...';

interface ExportProgress {
  /** 0 to 100. */
  progress: number;
  stage: string;
}

interface ExportRequest {
  videoUrl: string;
  creatorHandle: string;
  isMonetized?: boolean;
  signal: AbortSignal;
  onProgress(progress: ExportProgress): void;
}

async function recordWithWatermark({ videoUrl, creatorHandle, isMonetized = true, signal, onProgress }: ExportRequest): Promise<Blob> {
  const mimeType = supportedFormat();
  const video = await loadVideo(videoUrl, LOAD_TIMEOUT_MS, signal);
  try {
    // The browser plays only the sound of a codec that it lacks, so the recording would be black.
    if (!video.videoWidth) throw new Error('The video has no picture in this browser.');
    const handle = formatHandle(creatorHandle);
    const [width, height] = [evenSide(video.videoWidth), evenSide(video.videoHeight)];
    let [shownProgress, endCardFrames] = [20, 0];
    onProgress({ progress: shownProgress, stage: ADDING_ATTRIBUTION });
    const draw = (context: CanvasRenderingContext2D) => {
      if (video.ended) {
        endCardFrames += 1;
        drawEndCard(context, handle, endCardFrames / END_CARD_FRAMES);
        return endCardFrames < END_CARD_FRAMES;
      }
      const duration = Number.isFinite(video.duration) ? video.duration : 10;
      context.drawImage(video, 0, 0, width, height);
      drawAttribution(context, handle, badgesAt(video.currentTime, duration, isMonetized));
      const progress = Math.min(90, Math.floor((80 * video.currentTime) / duration) + 15);
      if (progress > shownProgress) {
        shownProgress = progress;
        onProgress({ progress, stage: progress < 50 ? ADDING_ATTRIBUTION : 'Preparing Kelumi end card...' });
      }
      return true;
    };
    return await recordVideo(video, { width, height, mimeType, framesPerSecond: 30, timeSliceMs: 100, signal, draw });
  } finally {
    releaseSource(video);
  }
}

/**
 * Saves a copy of a video with the creator's attribution and an end card, recorded in real time. Where the browser cannot
 * record it, saves the source instead.
 */
export async function exportWatermarkedVideo(request: ExportRequest): Promise<void> {
  const { videoUrl, creatorHandle, signal, onProgress } = request;
  onProgress({ progress: 5, stage: 'Preparing your Kelumi video...' });
  try {
    saveWithExportName(await recordWithWatermark(request), creatorHandle);
  } catch (error) {
    if (signal.aborted) throw new Error('Export cancelled by user');
    console.warn('Canvas export fallback, downloading source file with watermark filename', error);
    onProgress({ progress: 80, stage: ADDING_ATTRIBUTION });
    await downloadWithExportName(videoUrl, creatorHandle, signal);
  }
  onProgress({ progress: 100, stage: 'Your video is ready' });
}
