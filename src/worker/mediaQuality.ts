export const VIDEO_SOURCE_EXTENSIONS = [
  ...['mp4', 'm4v', 'mov', 'webm', 'mkv', 'avi', '3gp', '3g2', 'ogv', 'ts', 'mts', 'm2ts', 'wmv'],
  ...['flv', 'f4v', 'mpg', 'mpeg', 'vob', 'asf', 'divx', 'rm', 'rmvb', 'hevc', 'h265', 'h264', 'mxf'],
];

const VIDEO_ENDING = new RegExp(`\\.(?:${VIDEO_SOURCE_EXTENSIONS.join('|')})$`, 'i');

export const isVideoName = (name: string): boolean => VIDEO_ENDING.test(name);

/** The key under which clients store the smaller copy of a video; null for pictures and for qualities that nobody makes. */
export function getVideoRenditionKey(key: string, quality: string | null): string | null {
  return quality === '480' && isVideoName(key) ? key.replace(VIDEO_ENDING, '-480.mp4') : null;
}
