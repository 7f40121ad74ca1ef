const VIDEO_EXTENSION =
  /\.(?:mp4|m4v|mov|webm|mkv|avi|3gp|3g2|ogv|ts|mts|m2ts|wmv|flv|f4v|mpg|mpeg|vob|asf|divx|rm|rmvb|hevc|h265|h264|mxf)$/i;

export const isVideoName = (name: string): boolean => VIDEO_EXTENSION.test(name);

/** The key under which clients upload a video's 480p rendition. Null for images and for any other quality. */
export function getVideoRenditionKey(key: string, quality: string | null): string | null {
  return quality === '480' && isVideoName(key) ? key.replace(VIDEO_EXTENSION, '-480.mp4') : null;
}
