// Adds 480p copies, which the data saver plays, to videos that are already published. Until then it plays the full video.
import { readLocalMedia, releaseLocalMedia, rememberLocalMedia } from '#/services/device/localMedia.ts';
import { type PublishRequests, publishRequests } from '#/services/publishService.ts';
import { publishing } from '#/services/state/publishing.ts';
import { renditionName } from '#/shared/postUploads.ts';
import { shrinkVideo } from './shrinkVideo.ts';

interface Rendition {
  /** Where the picked video is remembered after the wizard has released it. */
  key: string;
  index: number;
  name: string;
  requests: PublishRequests;
}

const waiting: Rendition[] = [];
let transcoding: AbortController | undefined;

const warn = (error: unknown) => console.warn('[KELUMI] Optional 480p rendition unavailable; primary video remains available.', error);

/** A hidden page draws no frames, and two recordings at a time would both drop some. An interrupted one starts over. */
function isFree(): boolean {
  const { upload, export: saving } = publishing.get();
  return !document.hidden && !upload && !saving.isExporting;
}

async function makeNext(): Promise<void> {
  if (!isFree()) return transcoding?.abort();
  const [next] = waiting;
  if (!next || transcoding) return;
  transcoding = new AbortController();
  const { signal } = transcoding;
  const body = await shrinkVideo(readLocalMedia(next.key), 480, { signal }).catch(warn);
  if (body || !signal.aborted) {
    waiting.shift();
    if (body) await next.requests.upload({ body, name: next.name, index: next.index }).catch(warn);
    releaseLocalMedia([next.key]);
  }
  transcoding = undefined;
  makeNext();
}
publishing.subscribe(makeNext);
document.addEventListener('visibilitychange', makeNext);

/** Call it before the picked media are released. `mediaUrls` are the uploaded ones, in the same order. */
export function addRenditions(postId: string, pickedUrls: string[], mediaUrls: string[]): void {
  const requests = publishRequests(postId);
  for (const [index, url] of pickedUrls.entries()) {
    const [media, mediaUrl] = [readLocalMedia(url), mediaUrls[index]];
    if (media.type !== 'video' || !mediaUrl) continue;
    const key = `${postId}/${index}`;
    rememberLocalMedia(key, media);
    waiting.push({ key, index, name: renditionName(mediaUrl.replace(/.*\/\d+-/, '')), requests });
  }
  makeNext();
}
