// Cards, comments and sharing of posts.
import { onDemand } from '#/client/kit/index.ts';

export { FailedMedia } from './card/FailedMedia.tsx';
export { expandedLightVideo } from './card/handoff.ts';
export { isReelClip, showsVideo } from './card/mediaRules.ts';
export { VideoFailure } from './video/VideoFailure.tsx';

/**
 * Each import() sits inside a function, so importing this module does not by itself fetch these
 * components. The plain exports above are loaded together with it, which suits small helpers that
 * callers need at once.
 */
export const CommentsDrawer = onDemand(() => import('./comments/CommentsDrawer.tsx'));
export const FeedCard = onDemand(() => import('./FeedCard.tsx'));
export const HomeReelCard = onDemand(() => import('./HomeReelCard.tsx'));
export const LikeMascotBanner = onDemand(() => import('./LikeMascotBanner.tsx'));
export const PostShareModal = onDemand(() => import('./share/PostShareModal.tsx'));
export const ShareModal = onDemand(() => import('./share/ShareModal.tsx'));
