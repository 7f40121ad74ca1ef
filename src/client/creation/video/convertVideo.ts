import { UnplayableVideo } from '#/services/device/canOpenVideo.ts';
import { transcodeVideoInBrowser } from './transcode.ts';

/** Kept for a retry. */
const copies = new WeakMap<File, File>();

/** A copy that every browser can play, of a video for which `hasCommonCodec` is false. Rejects if this browser cannot make one. */
export async function convertVideo(video: File): Promise<File> {
  const copy = copies.get(video) ?? (await transcodeVideoInBrowser(video))?.file;
  if (!copy) throw new UnplayableVideo();
  copies.set(video, copy);
  return copy;
}
