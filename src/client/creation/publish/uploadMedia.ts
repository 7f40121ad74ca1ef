// Shrinks and uploads the media of a post: each item, its 480p rendition, and the poster.
import { Capacitor } from '@capacitor/core';
import { readLocalMedia } from '#/services/device/localMedia.ts';
import type { VideoTarget } from '#/services/device/mediaPreparation.ts';
import { isAndroidApp, KelumiVideoOptimizer } from '#/services/device/nativePlugins.ts';
import { optimizePhotoForUpload } from '#/services/device/photoOptimizer.ts';
import type { PublishRequests } from '#/services/publishService.ts';
import { extractVideoPoster, type VideoPoster } from '../video/poster.ts';
import { transcodeVideoInBrowser } from '../video/transcode.ts';
import type { PublishPayload } from './payload.ts';
import { renditionName, toUploadFile, withoutExtension } from './uploadFile.ts';

const POSTER_INDEX = 10;
/** The share of the progress bar that the items take. */
const ITEMS_PERCENT = 90;

export interface PublishRun {
  postId: string;
  requests: PublishRequests;
  /** Aborts when the account changes or the run ends. */
  signal: AbortSignal;
  /** Ignores a value below the one shown. */
  raiseProgress(percent: number): void;
}

export interface UploadedPostMedia extends Omit<VideoPoster, 'poster'> {
  mediaUrls: string[];
  posterUrl?: string;
  aspectRatio?: number;
}

/** Kept for a retry, which then neither transcodes again nor sends other bytes into a half-finished multipart upload. */
const transcoded = { 720: new WeakMap<File, File>(), 480: new WeakMap<File, File>() };

async function readBytes(url: string | undefined): Promise<Blob | null> {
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
async function shrinkVideo(url: string, targetHeight: VideoTarget, { signal, raiseProgress }: PublishRun): Promise<File | null> {
  const { file, filePath, fileName = '' } = readLocalMedia(url);
  if (isAndroidApp()) {
    const bytes = filePath ? await shrinkNatively(filePath, targetHeight) : null;
    return bytes && new File([bytes], `${withoutExtension(fileName)}.mp4`, { type: 'video/mp4' });
  }
  if (!file) return null;
  const earlier = transcoded[targetHeight].get(file);
  if (earlier) return earlier;
  const onProgress = (percent: number) => raiseProgress(2 + Math.floor(percent / 20));
  const result = await transcodeVideoInBrowser(file, onProgress, { targetHeight, requireMp4: targetHeight === 480, signal });
  if (!result) return null;
  const { file: smaller, ...figures } = result;
  console.info('[KELUMI] PWA video optimized', figures);
  transcoded[targetHeight].set(file, smaller);
  return smaller;
}

async function shrinkItem(url: string, run: PublishRun): Promise<File | null> {
  const { type, file } = readLocalMedia(url);
  if (type === 'video') {
    return shrinkVideo(url, 720, run).catch((error) => {
      console.warn('[KELUMI] On-device video optimization unavailable; uploading original.', error);
      return null;
    });
  }
  const photo = file ? await optimizePhotoForUpload(file) : null;
  if (photo) console.info('[KELUMI] Photo optimized', { originalBytes: file?.size, optimizedBytes: photo.size });
  return photo;
}

async function prepareItem(url: string, index: number, run: PublishRun): Promise<File> {
  const { file: picked, fileName = '', mimeType } = readLocalMedia(url);
  const file = (await shrinkItem(url, run)) ?? picked;
  const body = file ?? (await readBytes(url));
  if (!body) throw new Error(`Could not read media item ${index + 1} from the device.`);
  if (body.size === 0) throw new Error(`Media item ${index + 1} is empty.`);
  return toUploadFile(body, { name: file?.name ?? fileName, mimeType, url, fallbackName: `kelumi-${run.postId}-${index}` });
}

/** Never rejects: without a rendition, data saver plays the full video. */
async function uploadRendition(url: string, index: number, uploadName: string, run: PublishRun): Promise<void> {
  try {
    const body = await shrinkVideo(url, 480, run);
    if (body) await run.requests.upload({ body, name: renditionName(uploadName), index });
  } catch (error) {
    console.warn('[KELUMI] Optional 480p rendition unavailable; primary video remains available.', error);
  }
}

async function preparePoster({ mediaType, mediaUrls: [cover = ''], posterUrl }: PublishPayload): Promise<VideoPoster> {
  if (mediaType !== 'video') return { poster: null };
  const extracted = await extractVideoPoster(readLocalMedia(cover).file ?? cover);
  const poster = extracted.poster ?? (await readBytes(posterUrl));
  if (!poster) throw new Error("Kelumi could not prepare this video's preview. Please try selecting the video again before publishing.");
  return { ...extracted, poster };
}

export async function uploadMedia(payload: PublishPayload, run: PublishRun): Promise<UploadedPostMedia> {
  const { postId, requests, signal, raiseProgress } = run;
  // First, so that a video which this browser cannot decode fails before any data is spent on it.
  const { poster, ...measured } = await preparePoster(payload);

  const count = payload.mediaUrls.length;
  const showSent = (items: number) => raiseProgress(Math.max(1, Math.round((ITEMS_PERCENT * items) / count)));
  const mediaUrls: string[] = [];
  for (const [index, url] of payload.mediaUrls.entries()) {
    signal.throwIfAborted();
    const body = await prepareItem(url, index, run);
    showSent(index);
    const onProgress = (sent: number, total: number) => total > 0 && showSent(index + sent / total);
    mediaUrls.push(await requests.upload({ body, name: body.name, index, onProgress }));
    if (readLocalMedia(url).type === 'video') await uploadRendition(url, index, body.name, run);
    showSent(index + 1);
  }

  const failure = "Kelumi could not save this video's preview. Please try publishing again.";
  const posterUrl = poster
    ? await requests.upload({ body: poster, name: `kelumi-${postId}-poster.jpg`, index: POSTER_INDEX, failure })
    : undefined;
  raiseProgress(95);
  const { videoWidth, videoHeight } = measured;
  return { ...measured, mediaUrls, posterUrl, aspectRatio: videoWidth && videoHeight ? videoWidth / videoHeight : undefined };
}
