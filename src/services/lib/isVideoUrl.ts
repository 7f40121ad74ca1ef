import { VIDEO_NAME } from '#/shared/mediaNames.ts';

/** An ".ogg" can be either. A video player also plays sound. */
const OTHER_VIDEO = /#video|\.ogg(\?|$)|^(blob:|data:(video|application)\/)/i;

/** Guesses from the URL alone. Every `blob:` URL counts as a video, and so does any URL that contains "#video". */
export const isVideoUrl = (url: string | null | undefined): boolean => VIDEO_NAME.test(url ?? '') || OTHER_VIDEO.test(url ?? '');
