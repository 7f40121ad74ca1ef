import { prepareInline, releaseSource } from '../lib/playback.ts';

export class UnplayableVideo extends Error {
  constructor(fileName = 'This video') {
    super(`${fileName} cannot be played here, nor by many other people. Please save it as an H.264 MP4, or choose another video.`);
    this.name = 'UnplayableVideo';
  }
}

const TIMEOUT_MS = 6000;

/**
 * False if this browser cannot show the video. Without a decoder for the picture it reports no error, plays the sound alone and gives
 * the picture no width. A video that only loads slowly passes.
 */
export async function canOpenVideo(file: Blob): Promise<boolean> {
  const video = document.createElement('video');
  const url = URL.createObjectURL(file);
  let timer: ReturnType<typeof setTimeout> | undefined;
  const hasPicture = await new Promise<boolean>((resolve) => {
    timer = setTimeout(resolve, TIMEOUT_MS, true);
    video.onloadedmetadata = () => resolve(video.videoWidth > 0);
    video.onerror = () => resolve(false);
    prepareInline(video, true);
    video.preload = 'metadata';
    video.src = url;
  });
  clearTimeout(timer);
  releaseSource(video);
  URL.revokeObjectURL(url);
  return hasPicture;
}
