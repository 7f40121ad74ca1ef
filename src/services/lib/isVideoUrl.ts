const VIDEO_EXTENSION = /\.(mp4|webm|ogg|mov|m4v|3gp|mkv)(\?|$)/i;
const LOCAL_VIDEO = /^(blob:|data:video\/|data:application\/)/;

/** Guesses from the URL alone. Every `blob:` URL counts as a video, and so does any URL that contains "#video". */
export function isVideoUrl(url: string | null | undefined): boolean {
  return Boolean(url) && (url?.includes('#video') || VIDEO_EXTENSION.test(url ?? '') || LOCAL_VIDEO.test(url ?? ''));
}
