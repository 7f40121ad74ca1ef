import { canOpenVideo, UnplayableVideo } from '#/services/device/canOpenVideo.ts';
import { hasCommonCodec } from '#/services/device/videoCodec.ts';
import { notify } from '#/services/lib/index.ts';
import { transcodeVideoInBrowser } from './transcode.ts';

/** Call it before an upload. Warns about a video that other browsers may lack the codec for, and rejects if this one lacks it too. */
export async function checkPlayable(video: Blob): Promise<void> {
  if (await hasCommonCodec(video)) return;
  if (!(await canOpenVideo(video))) throw new UnplayableVideo();
  notify('Some people may not be able to play this video.', 'info');
}

/** What to upload of a video for which `hasCommonCodec` is false: a copy that every browser can play, or else the video itself. */
export async function convertVideo(video: File): Promise<File> {
  const upload = (await transcodeVideoInBrowser(video))?.file ?? video;
  await checkPlayable(upload);
  return upload;
}
