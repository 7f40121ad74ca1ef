// Reposts and quotes: they live in this device's Home list only.

import { blankPost } from '../../blankPost.ts';
import { isVideoUrl } from '../../lib/index.ts';
import type { CreatorProfile, FeedPost, PostComment, ReelItem } from '../../records.ts';
import { actingCreator } from '../actingCreator.ts';
import { patchPost, putPostFirst } from '../homeFeed.ts';
import type { OpenedPost } from '../overlays.ts';
import { showFeedNotice } from '../publishing.ts';

const HOME_TOWN = 'Lagos, NIGERIA';

/** The server knows nothing of these. */
export const isLocalPost = (postId: string): boolean => /^(repost|quote)_/.test(postId);

/** The post of the server that this one is, or is about. */
const savedId = ({ id, parentPostId }: Pick<FeedPost, 'id' | 'parentPostId'>) => (isLocalPost(id) ? parentPostId : id);

type Given = Omit<Parameters<typeof blankPost>[0], 'id' | 'location'> & { location?: string };

function localPost(kind: string, given: Given): FeedPost {
  const createdAt = Date.now();
  return blankPost({ id: `${kind}_${createdAt}`, createdAt, location: HOME_TOWN, ...given });
}

/** Shows a new local post on top, and says so. */
function publish(post: FeedPost, message: string, type: 'repost' | 'quote', originalAvatar: string | undefined): void {
  putPostFirst(post);
  showFeedNotice({ message, type, avatars: [actingCreator().avatar || '', originalAvatar || ''], targetPostId: post.id });
}

const countShare = (postId: string): void => patchPost(postId, ({ shares }) => ({ shares: (shares || 0) + 1 }));

/** Posts and reels name some of their fields differently. */
type AnyPost = Partial<FeedPost & Omit<ReelItem, 'creator'>>;

export function repostPost(post: OpenedPost): void {
  const original: AnyPost = post;
  const { videoUrl, posterUrl, poll, audioTrack, filter, textOverlay, taggedUsers } = original;
  const creator = original.creator ?? actingCreator();
  countShare(post.id);
  const repost = localPost('repost', {
    creator,
    caption: original.caption || '',
    mediaUrls: original.mediaUrls ?? listOf(videoUrl || posterUrl),
    mediaType: videoUrl || original.mediaType === 'video' ? 'video' : 'image',
    isVideo: Boolean(videoUrl || original.isVideo),
    likes: original.likes ?? original.likesCount ?? 0,
    commentsCount: original.commentsCount ?? 0,
    shares: (original.shares ?? original.sharesCount ?? 0) + 1,
    tippedAmount: original.tippedAmount ?? 0,
    location: original.location || creator.location || HOME_TOWN,
    category: original.category || 'Entertainment',
    ...{ poll, audioTrack, filter, textOverlay, taggedUsers },
    isRepost: true,
    repostedBy: actingCreator(),
    parentPostId: savedId(post),
  });
  publish(repost, 'Reposted successfully', 'repost', creator.avatar);
}

type LocalMedia = 'video' | 'audio' | 'image';

/** What the person attached says best what it is: the address of a local file tells nothing. */
function mediaTypeOf(url: string | null | undefined, named: string | undefined): LocalMedia {
  if (named) return named === 'video' || named === 'audio' ? named : 'image';
  if (isVideoUrl(url)) return 'video';
  return /\.(mp3|wav)$/i.test(url || '') ? 'audio' : 'image';
}

const listOf = (url: string | null | undefined): string[] => (url ? [url] : []);

export function quotePost(post: FeedPost, text: string, mediaUrl?: string | null, mediaType?: string): void {
  countShare(post.id);
  const quote = localPost('quote', {
    creator: actingCreator(),
    caption: text,
    mediaUrls: listOf(mediaUrl),
    mediaType: mediaTypeOf(mediaUrl, mediaType),
    category: 'Perspective',
    isQuote: true,
    quotedBy: actingCreator(),
    parentPostId: savedId(post),
    originalPost: { ...post, shares: (post.shares || 0) + 1 },
  });
  publish(quote, 'Quoted successfully', 'quote', post.creator?.avatar);
}

/** The writer of a comment as a card shows its author. */
function commentAuthor(comment: PostComment, location: string): CreatorProfile {
  const handle = comment.creatorName.toLowerCase().replace(/[^a-z0-9]/g, '_');
  return {
    id: comment.authorId || `user_${handle}`,
    name: comment.creatorName,
    username: `@${handle}`,
    avatar: comment.creatorAvatar,
    isVerified: comment.isVerified,
    location,
    bio: 'Kelumi community creator',
    followers: '1.2K',
    totalTipped: 0,
  };
}

/** The thread that a reposted or quoted comment belongs to. */
const threadOf = (comment: PostComment, post: FeedPost) => ({ quotedComment: comment, parentPost: post, parentPostId: post.id });

export function repostComment(comment: PostComment, post: FeedPost): void {
  const location = post.location || HOME_TOWN;
  const repost = localPost('repost_comment', {
    creator: commentAuthor(comment, location),
    caption: comment.commentText,
    mediaUrls: listOf(comment.mediaUrl),
    mediaType: mediaTypeOf(comment.mediaUrl, comment.mediaType),
    likes: comment.likesCount || 0,
    commentsCount: comment.replies?.length ?? 0,
    shares: 1,
    location,
    category: post.category || 'Commentary',
    isRepost: true,
    isCommentRepost: true,
    repostedBy: actingCreator(),
    ...threadOf(comment, post),
  });
  publish(repost, 'Comment reposted to feed', 'repost', comment.creatorAvatar);
}

export function quoteComment(comment: PostComment, post: FeedPost, text: string, mediaUrl?: string | null, mediaType?: string): void {
  const quote = localPost('quote_comment', {
    creator: actingCreator(),
    caption: text,
    mediaUrls: listOf(mediaUrl),
    mediaType: mediaTypeOf(mediaUrl, mediaType),
    category: 'Perspective',
    isQuote: true,
    isCommentQuote: true,
    quotedBy: actingCreator(),
    ...threadOf(comment, post),
  });
  publish(quote, 'Quoted comment published to feed', 'quote', comment.creatorAvatar);
}
