import { Capacitor } from '@capacitor/core';
import type { LocalMedia } from '#/services/device/localMedia.ts';
import type { VideoTarget } from '#/services/device/mediaPreparation.ts';
import { isAndroidApp, KelumiVideoOptimizer } from '#/services/device/nativePlugins.ts';
import { transcodeVideoInBrowser } from '../video/transcode.ts';
import { withoutExtension } from './uploadFile.ts';

interface ShrinkOptions {
  signal: AbortSignal;
  onProgress?(percent: number): void;
}

export async function readBytes(url: string | undefined): Promise<Blob | null> {
  const response = url ? await fetch(url).catch(() => null) : null;
  return response?.ok ? response.blob() : null;
}

async function shrinkNatively(filePath: string, targetHeight: VideoTarget): Promise<Blob | null> {
  const result = await KelumiVideoOptimizer.optimizeVideo({ filePath, targetHeight });
  if (!result.optimized || !result.filePath) return null;
  try {
    return await readBytes(Capacitor.convertFileSrc(result.filePath));
  } finally {
    KelumiVideoOptimizer.cleanupOptimizedVideo({ filePath: result.filePath }).catch(() => {});
  }
}

/** A smaller copy of a picked video, or null if there is none. */
export async function shrinkVideo(
  { file, filePath, fileName = '' }: LocalMedia,
  targetHeight: VideoTarget,
  { signal, onProgress }: ShrinkOptions,
): Promise<File | null> {
  if (isAndroidApp()) {
    const bytes = filePath ? await shrinkNatively(filePath, targetHeight) : null;
    return bytes && new File([bytes], `${withoutExtension(fileName)}.mp4`, { type: 'video/mp4' });
  }
  if (!file) return null;
  const result = await transcodeVideoInBrowser(file, onProgress, { targetHeight, requireMp4: targetHeight === 480, signal });
  if (!result) return null;
  const { file: smaller, ...figures } = result;
  console.info('[KELUMI] PWA video optimized', figures);
  return smaller;
}
