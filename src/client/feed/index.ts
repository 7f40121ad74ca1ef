// Cards, comments and sharing of posts.
import { onDemand } from '#/client/kit/index.ts';

export { expandedLightVideo, pauseOtherFeedMedia } from './card/handoff.ts';
export { formatEngagement } from './card/labels.ts';
export { MEDIA_FILTERS, showsVideo } from './card/mediaRules.ts';
export type { FeedCardProps } from './types.ts';

export const CommentsDrawer = onDemand(() => import('./comments/CommentsDrawer.tsx'));
export const FeedCard = onDemand(() => import('./FeedCard.tsx'));
export const HomeReelCard = onDemand(() => import('./HomeReelCard.tsx'));
export const LikeMascotBanner = onDemand(() => import('./LikeMascotBanner.tsx'));
export const PostShareModal = onDemand(() => import('./share/PostShareModal.tsx'));
export const ShareModal = onDemand(() => import('./share/ShareModal.tsx'));
