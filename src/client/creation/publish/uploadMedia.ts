// Shrinks and uploads the media of a post and its poster.
import { type LocalMedia, readLocalMedia } from '#/services/device/localMedia.ts';
import { withDuration } from '#/services/device/mediaDuration.ts';
import { optimizePhotoForUpload } from '#/services/device/photoOptimizer.ts';
import type { PublishRequests } from '#/services/publishService.ts';
import { POSTER_INDEX } from '#/shared/postUploads.ts';
import { checkPlayable } from '../video/convertVideo.ts';
import { extractVideoPoster, type VideoPoster } from '../video/poster.ts';
import type { PublishPayload } from './payload.ts';
import { readBytes, shrinkVideo } from './shrinkVideo.ts';
import { toUploadFile } from './uploadFile.ts';

/** The share of the progress bar that the items take. */
const ITEMS_PERCENT = 90;

export interface PublishRun {
  postId: string;
  /** The stored items' URLs. A retry continues after them. */
  uploaded: string[];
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

async function shrinkItem(media: LocalMedia, { signal, raiseProgress }: PublishRun): Promise<File | null> {
  const { type, file } = media;
  if (type === 'video') {
    const onProgress = (percent: number) => raiseProgress(2 + Math.floor(percent / 20));
    return shrinkVideo(media, 720, { signal, onProgress }).catch((error) => {
      console.warn('[KELUMI] On-device video optimization unavailable; uploading original.', error);
      return null;
    });
  }
  const photo = file ? await optimizePhotoForUpload(file) : null;
  if (photo) console.info('[KELUMI] Photo optimized', { originalBytes: file?.size, optimizedBytes: photo.size });
  return photo;
}

async function prepareItem(url: string, index: number, run: PublishRun): Promise<File> {
  const media = readLocalMedia(url);
  const { fileName = '', mimeType } = media;
  const file = (await shrinkItem(media, run)) ?? media.file;
  const body = file ?? (await readBytes(url));
  if (!body) throw new Error(`Could not read media item ${index + 1} from the device.`);
  if (body.size === 0) throw new Error(`Media item ${index + 1} is empty.`);
  if (media.type === 'video') await checkPlayable(body);
  return toUploadFile(await withDuration(body), {
    name: file?.name ?? fileName,
    mimeType,
    url,
    fallbackName: `kelumi-${run.postId}-${index}`,
  });
}

async function preparePoster({ mediaType, mediaUrls: [cover = ''], posterUrl }: PublishPayload): Promise<VideoPoster> {
  if (mediaType !== 'video') return { poster: null };
  const extracted = await extractVideoPoster(readLocalMedia(cover).file ?? cover);
  const poster = extracted.poster ?? (await readBytes(posterUrl));
  if (!poster) throw new Error("Kelumi could not prepare this video's preview. Please try selecting the video again before publishing.");
  return { ...extracted, poster };
}

export async function uploadMedia(payload: PublishPayload, run: PublishRun): Promise<UploadedPostMedia> {
  const { postId, uploaded, requests, signal, raiseProgress } = run;
  // First, so that a video without a poster fails before any data is spent on it.
  const { poster, ...measured } = await preparePoster(payload);

  const count = payload.mediaUrls.length;
  const showSent = (items: number) => raiseProgress(Math.max(1, Math.round((ITEMS_PERCENT * items) / count)));
  for (const [index, url] of payload.mediaUrls.entries()) {
    signal.throwIfAborted();
    if (!uploaded[index]) {
      const body = await prepareItem(url, index, run);
      showSent(index);
      const onProgress = (sent: number, total: number) => total > 0 && showSent(index + sent / total);
      uploaded[index] = await requests.upload({ body, name: body.name, index, onProgress });
    }
    showSent(index + 1);
  }

  const failure = "Kelumi could not save this video's preview. Please try publishing again.";
  const posterUrl = poster
    ? await requests.upload({ body: poster, name: `kelumi-${postId}-poster.jpg`, index: POSTER_INDEX, failure })
    : undefined;
  raiseProgress(95);
  const { videoWidth, videoHeight } = measured;
  return { ...measured, mediaUrls: uploaded, posterUrl, aspectRatio: videoWidth && videoHeight ? videoWidth / videoHeight : undefined };
}
