import { showsVideo } from '#/client/feed/index.ts';
import type { FeedPage } from '#/services/feedService.ts';
import { resolveMediaUrl } from '#/services/videoSource.ts';

/** Downloads the top card's picture or poster while the card itself is still being loaded and rendered. */
export function preloadFirstPicture({ posts: [post] }: FeedPage): void {
  if (!post || post.mediaType === 'audio') return;
  const [url] = post.mediaUrls;
  const src = resolveMediaUrl(showsVideo(post, url) ? post.posterUrl : url);
  if (src) Object.assign(new Image(), { referrerPolicy: 'no-referrer', fetchPriority: 'high', src });
}
