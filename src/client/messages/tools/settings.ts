import { DEMO_ACCOUNT } from '#/services/demo/account.ts';
import { formatHandle } from '#/services/lib/index.ts';

export const VIDEO_NOTE_SECONDS = 10;

/** What the camera captures in a local chat on a device that has no camera. */
export const DEMO_MEDIA = {
  photos: ['/demo/lagoon.jpg', '/demo/market.jpg', '/demo/hills.jpg'],
  video: '/demo/parade.mp4',
  video_note: '/demo/dancer.mp4',
};

export const OFFER_PREVIEWS = { audio: '/demo/kora.jpg', video: '/demo/radio.mp4', image: '/demo/indigo.jpg' };

/** Shown in the view-once watermark, and for a partner who has no handle. */
export const FALLBACK_HANDLE = formatHandle(DEMO_ACCOUNT.username);
