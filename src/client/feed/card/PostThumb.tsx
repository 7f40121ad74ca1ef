import { MediaThumb } from '#/client/kit/index.ts';
import type { FeedPost } from '#/services/records.ts';
import { resolveMediaUrl } from '#/services/videoSource.ts';
import { showsVideo } from './mediaRules.ts';

/** Thumbnail of a quoted post's first media item. A video does not play. */
export function PostThumb({ post, alt, className }: { post: FeedPost; alt: string; className?: string }) {
  const [url] = post.mediaUrls;
  if (!url) return null;
  const isClip = showsVideo(post, url);
  const poster = isClip ? resolveMediaUrl(post.posterUrl) : '';
  return <MediaThumb src={resolveMediaUrl(url)} poster={poster} kind={isClip ? 'video' : 'image'} alt={alt} className={className} />;
}
