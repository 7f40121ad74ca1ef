const VIDEO_ENDING = /\.(mp4|webm|ogg|mov|m4v|3gp|mkv)(\?|$)/i;
const LOCAL_CLIP = /^(blob:|data:video\/|data:application\/)/;

/** Whether an address leads to a clip. Addresses of local files count as clips, and "#video" says so outright. */
export function isVideoUrl(url: string | null | undefined): boolean {
  return Boolean(url) && (url?.includes('#video') || VIDEO_ENDING.test(url ?? '') || LOCAL_CLIP.test(url ?? ''));
}
