/** Cards, comments and sharing of posts. Screens are loaded lazily from their own files; other areas take the rest from here. */
export { expandedLightVideo, pauseOtherFeedMedia } from './card/handoff.ts';
export { formatEngagement } from './card/labels.ts';
export { MEDIA_FILTERS, showsVideo } from './card/mediaRules.ts';
export type { AddToast, FeedCardProps, Handedness } from './types.ts';
