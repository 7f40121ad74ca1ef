export const VIDEO_NOTE_SECONDS = 10;

/** What the camera captures in a local chat on a device that has no camera. */
export const DEMO_MEDIA = {
  photos: ['/demo/lagoon.jpg', '/demo/market.jpg', '/demo/hills.jpg'],
  video: '/demo/parade.mp4',
  video_note: '/demo/dancer.mp4',
};

export const OFFER_PREVIEWS = { audio: '/demo/kora.jpg', video: '/demo/radio.mp4', image: '/demo/indigo.jpg' };
