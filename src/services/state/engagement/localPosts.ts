// Reposts and quotes. They are never sent to the server and exist only in this device's Home list.
import { blankCreator } from '../../blankCreator.ts';
import { blankPost, isLocalPost } from '../../blankPost.ts';
import { AUDIO_NAME, isVideoUrl } from '../../lib/index.ts';
import type { CreatorProfile, FeedPost, PostComment, ReelItem } from '../../records.ts';
import { actingCreator } from '../actingCreator.ts';
import { engagement } from '../engagement.ts';
import { putPostFirst } from '../homeFeed.ts';
import type { OpenedPost } from '../overlays.ts';
import { asOriginal, originalId, updatePost } from '../posts.ts';
import { showFeedNotice } from '../publishing.ts';

/** The post's id on the server; for a local post, that of its original. */
const savedId = ({ id, parentPostId }: Pick<FeedPost, 'id' | 'parentPostId'>) => (isLocalPost(id) ? parentPostId : id);

type LocalPostFields = Omit<Parameters<typeof blankPost>[0], 'id' | 'location'> & { location?: string };

/**
 * Builds a post whose id starts with its kind, such as `quote_` followed by the time in
 * milliseconds. `fields` is spread last, so a given location replaces the creator's, even an empty
 * one.
 */
function localPost(kind: string, fields: LocalPostFields): FeedPost {
  const createdAt = Date.now();
  return blankPost({ id: `${kind}_${createdAt}`, createdAt, location: fields.creator.location, ...fields });
}

/** Puts a local post at the top of Home and shows a banner. */
function publish(post: FeedPost, message: string, type: 'repost' | 'quote', originalAvatar: string | undefined): void {
  putPostFirst(post);
  // The acting user's avatar comes first, then the author's; an empty string keeps the place of a
  // missing one.
  showFeedNotice({ message, type, avatars: [actingCreator().avatar || '', originalAvatar || ''], targetPostId: post.id });
}

const countShare = (postId: string): void => updatePost(postId, ({ shares }) => ({ shares: (shares || 0) + 1 }));

/** Posts and reels name some of their fields differently. */
type AnyPost = Partial<FeedPost & Omit<ReelItem, 'creator'>>;

/**
 * Copies a post or reel into a new local post that keeps the original's creator and names the
 * acting user in `repostedBy`.
 */
export function repostPost(post: OpenedPost): void {
  const original: AnyPost = post;
  const { videoUrl, posterUrl, poll, audioTrack, filter, textOverlay, taggedUsers } = original;
  const creator = original.creator ?? actingCreator();
  const repostOf = originalId(post);
  // Raises the count on the listed original; `post` still holds the old number, so the copy adds
  // its own 1 below. With 2 shares, both end at 3.
  countShare(repostOf);
  // `??` keeps a count of 0 and an empty `mediaUrls`; the reel's names are read just when the
  // post's are missing. `repostOf` is left out if the original is itself local, while
  // `parentPostId` goes through `savedId` to reach past a local post.
  const repost = localPost('repost', {
    creator,
    caption: original.caption || '',
    mediaUrls: original.mediaUrls ?? listOf(videoUrl || posterUrl),
    mediaType: videoUrl || original.mediaType === 'video' ? 'video' : 'image',
    isVideo: Boolean(videoUrl || original.isVideo),
    likes: original.likes ?? original.likesCount ?? 0,
    isLikedByMe: original.isLikedByMe ?? engagement.get().likedIds.has(post.id),
    commentsCount: original.commentsCount ?? 0,
    shares: (original.shares ?? original.sharesCount ?? 0) + 1,
    tippedAmount: original.tippedAmount ?? 0,
    location: original.location || creator.location,
    category: original.category || 'Entertainment',
    posterUrl,
    poll,
    audioTrack,
    filter,
    textOverlay,
    taggedUsers,
    isRepost: true,
    repostedBy: actingCreator(),
    repostOf: isLocalPost(repostOf) ? undefined : repostOf,
    parentPostId: savedId(post),
  });
  publish(repost, 'Reposted successfully', 'repost', creator.avatar);
}

type LocalMedia = 'video' | 'audio' | 'image';

/** The declared type takes precedence, because a blob URL does not reveal the type. */
function mediaTypeOf(url: string | null | undefined, declared: string | undefined): LocalMedia {
  // Any other declared text, such as `gif`, counts as an image. An empty string counts as
  // undeclared, so the URL decides.
  if (declared) return declared === 'video' || declared === 'audio' ? declared : 'image';
  if (isVideoUrl(url)) return 'video';
  // `test` would turn null into the text `null`, so an empty string stands in.
  return AUDIO_NAME.test(url ?? '') ? 'audio' : 'image';
}

/**
 * An empty or missing URL gives an empty list, not a list with an empty entry.
 */
const listOf = (url: string | null | undefined): string[] => (url ? [url] : []);

export function quotePost(post: FeedPost, text: string, mediaUrl?: string | null, mediaType?: string): void {
  // The share goes to the original. The embedded snapshot below adds 1 to its own copy, because
  // `post` was read before this update.
  countShare(originalId(post));
  const quote = localPost('quote', {
    creator: actingCreator(),
    caption: text,
    mediaUrls: listOf(mediaUrl),
    mediaType: mediaTypeOf(mediaUrl, mediaType),
    category: 'Perspective',
    isQuote: true,
    quotedBy: actingCreator(),
    parentPostId: savedId(post),
    originalPost: { ...asOriginal(post), shares: (post.shares || 0) + 1 },
  });
  publish(quote, 'Quoted successfully', 'quote', post.creator?.avatar);
}

/** Builds a card's author from a comment. */
function commentAuthor(comment: PostComment): CreatorProfile {
  // `A. Bee` becomes `a__bee`: each character outside a-z and 0-9 turns into an underscore,
  // accented letters included.
  const slug = comment.creatorName.toLowerCase().replace(/[^a-z0-9]/g, '_');
  // An empty `authorId` falls back to the slug as well, whereas an empty `username` is kept.
  return blankCreator({
    id: comment.authorId || `user_${slug}`,
    name: comment.creatorName,
    // Only demo comments come without a handle.
    username: comment.username ?? slug,
    avatar: comment.creatorAvatar,
    isVerified: comment.isVerified,
  });
}

/** The fields that link a reposted or quoted comment to its thread. */
const threadOf = (comment: PostComment, post: OpenedPost) => ({
  quotedComment: comment,
  parentPost: post as FeedPost,
  parentPostId: post.id,
});

/**
 * Unlike `repostPost`, this adds no share to the thread's post; the new card starts with 1 of its
 * own. The commenter is the creator, and the number of direct replies becomes the comment count.
 */
export function repostComment(comment: PostComment, post: OpenedPost): void {
  const repost = localPost('repost_comment', {
    creator: commentAuthor(comment),
    caption: comment.commentText,
    mediaUrls: listOf(comment.mediaUrl),
    mediaType: mediaTypeOf(comment.mediaUrl, comment.mediaType),
    likes: comment.likesCount || 0,
    commentsCount: comment.replies?.length ?? 0,
    isLikedByMe: comment.isLikedByMe,
    shares: 1,
    location: ('location' in post && post.location) || '',
    category: post.category || 'Commentary',
    isRepost: true,
    isCommentRepost: true,
    repostedBy: actingCreator(),
    ...threadOf(comment, post),
  });
  publish(repost, 'Comment reposted to feed', 'repost', comment.creatorAvatar);
}

export function quoteComment(comment: PostComment, post: OpenedPost, text: string, mediaUrl?: string | null, mediaType?: string): void {
  // No location is passed, so `localPost` fills in the acting user's.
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
