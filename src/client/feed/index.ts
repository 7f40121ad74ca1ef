/** Cards, comments and sharing of posts. Screens are loaded lazily from their own files; other areas take the rest from here. */
export { expandedLightVideo, pauseOtherFeedMedia } from './card/handoff.ts';
export { formatEngagement } from './card/labels.ts';
export { MEDIA_FILTERS, showsVideo } from './card/mediaRules.ts';
export { burstLike, startNotificationFly } from './creatorLike/animateLike.ts';
export { LikeSign } from './creatorLike/LikeSign.tsx';
export { type CreatorIdentity, useCreatorLike } from './creatorLike/useCreatorLike.ts';
export { useLikeSwitch } from './creatorLike/useLikeSwitch.ts';
export { engage } from './engage.ts';
export { MetallicNairaCoin } from './MetallicNairaCoin.tsx';
export { ReportSheet } from './ReportSheet.tsx';
export { useTipGuide } from './tipGuideStore.ts';
export type { AddToast, FeedCardProps, Handedness } from './types.ts';
