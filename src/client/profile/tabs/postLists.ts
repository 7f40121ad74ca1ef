// What the tabs derive from a profile's posts.
import { isCurrentUserCreator } from '#/client/common/creatorMatch.ts';
import { formatHandle, isVideoUrl } from '#/services/lib/index.ts';
import type { FeedPost } from '#/services/records.ts';
import type { SavedSound } from '#/services/state/savedSoundsStore.ts';
import type { Profile } from '../profile.ts';

export const isRequote = (post: FeedPost): boolean => Boolean(post.isQuote || post.isRepost || post.isCommentQuote || post.isCommentRepost);

const isVideoPost = ({ mediaType, isVideo }: FeedPost): boolean => mediaType === 'video' || isVideo;

/** Empty unless the post is a video. A `blob:` URL says nothing about its type, so a declared image stays one. */
export function videoOf(post: FeedPost): string {
  const [first = ''] = post.mediaUrls;
  return post.videoUrl || (isVideoPost(post) || (post.mediaType !== 'image' && isVideoUrl(first)) ? first : '');
}

/** A still picture of the post's own media. Empty for text, and for a video without a poster. */
export function thumbnailOf(post: FeedPost): string {
  const [first = ''] = post.mediaUrls;
  if (!videoOf(post)) return first || post.posterUrl || '';
  return post.posterUrl === first ? '' : (post.posterUrl ?? '');
}

/** Like `thumbnailOf`, but a requote without media of its own shows what it quotes. */
export function pictureOf(post: FeedPost): string {
  const { originalPost, quotedComment, parentPost } = post;
  if (post.mediaUrls.length > 0) return thumbnailOf(post);
  const commentPicture = quotedComment?.mediaType !== 'video' && quotedComment?.mediaType !== 'audio' && quotedComment?.mediaUrl;
  return (
    thumbnailOf(post) || (originalPost && thumbnailOf(originalPost)) || commentPicture || (parentPost && thumbnailOf(parentPost)) || ''
  );
}

/** Adds the Home feed's copies, which include posts that the server does not list yet. Those come first. */
export function withOwnFeedPosts(published: FeedPost[], feedPosts: FeedPost[]): FeedPost[] {
  const byId = new Map(published.map((post) => [post.id, post]));
  for (const post of feedPosts) {
    const known = byId.get(post.id);
    // Home's records have no view count until the card has been seen.
    byId.set(post.id, { ...known, ...post, viewsCount: Math.max(post.viewsCount, known?.viewsCount ?? 0) });
  }
  return [...byId.values()].sort((a, b) => (b.createdAt ?? 0) - (a.createdAt ?? 0));
}

/** The quotes and reposts that the profile's account made. */
export function requotesOf(profile: Profile, posts: FeedPost[]): FeedPost[] {
  // The `creator` of a local repost is the original's author.
  const requotes = posts.filter(
    (post) => isRequote(post) && isCurrentUserCreator(post.quotedBy ?? post.repostedBy ?? post.creator, profile),
  );
  return [...new Map(requotes.map((post) => [post.id, post])).values()];
}

/** One sound for each of a creator's reels. */
export function originalSounds({ id, name, username, avatar }: Profile, posts: FeedPost[]): SavedSound[] {
  return posts.flatMap((post): SavedSound[] => {
    const [url] = post.mediaUrls;
    if (post.mediaType !== 'video' || !(post.isReel || post.id.startsWith('reel_')) || !url) return [];
    const title = post.audioTrack?.title || post.musicTitle || '';
    return [
      {
        id: `sound_${post.id}`,
        reelId: post.id,
        title: /^(|original sound)$/i.test(title.trim()) ? `Original Sound - ${formatHandle(username)}` : title,
        artist: name || 'Kelumi Creator',
        duration: '—',
        coverUrl: post.posterUrl || avatar,
        audioUrl: url,
        videoUrl: url,
        allowSoundReuse: post.allowSoundReuse,
        creatorId: id,
        creatorUsername: username,
      },
    ];
  });
}
