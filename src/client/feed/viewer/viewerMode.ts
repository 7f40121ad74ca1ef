/*
 * Chooses the viewer's layout for one item of a post. Anything that isn't a video ends as 'image';
 * a video is judged by the best ratio available, from the item's own data down to the one stored
 * on this device, and last by the box it is shown in.
 */
import type { FeedPost } from '#/services/records.ts';
import { isPortraitRatio, showsVideo, storedMediaRatio, UNKNOWN_RATIO } from '../card/mediaRules.ts';

export type ViewerMode = 'light' | 'portrait' | 'image';

type ViewedPost = Pick<
  FeedPost,
  'mediaUrls' | 'mediaType' | 'isVideo' | 'videoWidth' | 'videoHeight' | 'aspectRatio' | 'isReel' | 'category'
> & { mediaDimensions?: { width?: number; height?: number; aspectRatio?: number }[] };

/**
 * Missing, negative and non-numeric values all become 0, which lets the `||` chains below pass on
 * to the next source.
 */
const positive = (value: unknown): number => Math.max(0, Number(value) || 0);

/** 'portrait' is a full-screen video, 'light' a page with a landscape video and comments, 'image' everything else. */
export function viewerMode(post: ViewedPost, index: number, mediaBoxRatio: number): ViewerMode {
  const url = post.mediaUrls[index] ?? '';
  if (!showsVideo(post, url)) return 'image';

  const item = post.mediaDimensions?.[index];
  // The post's own size and ratio describe its first item only.
  const first = index === 0 ? post : undefined;
  const width = positive(item?.width) || positive(first?.videoWidth);
  const height = positive(item?.height) || positive(first?.videoHeight);
  const measured = width > 0 && height > 0 ? width / height : 0;
  const declared = first?.aspectRatio === UNKNOWN_RATIO ? 0 : positive(first?.aspectRatio);

  const known = positive(item?.aspectRatio) || measured || declared || storedMediaRatio(url);
  const isReel = post.isReel || post.category === 'reels';
  // An unknown reel is 'portrait' even in a box of ratio 1, but a known 1280 × 720 makes it 1.78
  // and so 'light'.
  return isPortraitRatio(known || mediaBoxRatio) || (!known && isReel) ? 'portrait' : 'light';
}
