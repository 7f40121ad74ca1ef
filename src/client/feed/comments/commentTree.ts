// The comments of a post as a tree: pure rules, without requests and drawings.
import type { CreatorProfile, PostComment } from '#/services/records.ts';
import type { CommentRecord } from '#/shared/wire/comments.ts';

export function toPostComment(record: Partial<CommentRecord>, postId: string): PostComment {
  const { id, parentId, username, creatorName, timestamp, createdAt, likesCount, audioUrl, audioDuration, mediaUrl, mediaType } = record;
  return {
    id: String(id),
    postId: record.postId || postId,
    parentId: parentId || undefined,
    authorId: record.authorId || '',
    username: username || undefined,
    creatorName: creatorName || username || 'Kelumi Creator',
    creatorAvatar: record.creatorAvatar || '',
    videoAvatarUrl: record.videoAvatarUrl || undefined,
    commentText: record.commentText || '',
    timestamp: timestamp || 'just now',
    createdAt: Number(createdAt) || Date.now(),
    isVerified: Boolean(record.isVerified),
    likesCount: Number(likesCount) || 0,
    isLikedByMe: Boolean(record.isLikedByMe),
    isVoiceReply: Boolean(record.isVoiceReply || audioUrl),
    audioUrl: audioUrl || undefined,
    audioDuration: audioDuration || undefined,
    mediaUrl: mediaUrl || undefined,
    mediaType: mediaType || undefined,
    repostsCount: 0,
    isRepostedByMe: false,
    replies: [],
  };
}

/** The comment once the reader likes it, or no longer. */
export const withLike = (comment: PostComment, liked: boolean): PostComment => ({
  ...comment,
  isLikedByMe: liked,
  likesCount: Math.max(0, comment.likesCount + Number(liked) - Number(comment.isLikedByMe)),
});

/** Takes newer records in among those that are there, the oldest first. */
export function mergeComments(known: PostComment[], newer: PostComment[]): PostComment[] {
  const byId = new Map([...known, ...newer].map((comment) => [comment.id, comment]));
  return [...byId.values()].sort((one, other) => one.createdAt - other.createdAt || (one.id < other.id ? -1 : 1));
}

/** Hangs every reply under its comment. One whose comment is not there stands by itself. */
export function threadComments(list: PostComment[]): PostComment[] {
  const byId = new Map(list.map((comment) => [comment.id, { ...comment, replies: [...(comment.replies ?? [])] }]));
  const top: PostComment[] = [];
  for (const comment of byId.values()) {
    const parent = comment.parentId ? byId.get(comment.parentId) : undefined;
    if (!parent) top.push(comment);
    else if (parent.replies.every(({ id }) => id !== comment.id)) parent.replies.push(comment);
  }
  return top.length > 0 ? top : list;
}

const UNKNOWN_AGE = 999_999;
const MINUTES = { m: 1, h: 60, d: 1440, w: 10_080, mo: 43_200, y: 525_600 };

/** Reads "45m ago" and its like. Calendar dates are older than everything else. */
export function commentAgeMinutes(text: string | undefined): number {
  const age = (text ?? '').toLowerCase().trim();
  if (/now|sec/.test(age)) return 0;
  const [, count, unit] = /^(\d+)\s*(mo|[mhdwy])/.exec(age) ?? [];
  return unit ? Number(count) * MINUTES[unit as keyof typeof MINUTES] : UNKNOWN_AGE;
}

export type SortMode = 'most_recent' | 'most_liked' | 'oldest';

type Order = (one: PostComment, other: PostComment) => number;

const younger: Order = (one, other) => commentAgeMinutes(one.timestamp) - commentAgeMinutes(other.timestamp);
const liked: Order = (one, other) => (other.likesCount || 0) - (one.likesCount || 0);
const later: Order = (one, other) => other.createdAt - one.createdAt;
const pinned: Order = (one, other) => Number(Boolean(other.isPinned)) - Number(Boolean(one.isPinned));
const reversed =
  (order: Order): Order =>
  (one, other) =>
    order(other, one);

const ORDERS: Record<SortMode, Order[]> = {
  most_recent: [pinned, younger, liked, later],
  most_liked: [pinned, liked, younger, later],
  oldest: [pinned, reversed(younger), liked, reversed(later)],
};

/** Only the comments themselves: replies stay in the order in which they were written. */
export const sortComments = (list: PostComment[], mode: SortMode): PostComment[] =>
  list.toSorted((one, other) => ORDERS[mode].reduce((found, order) => found || order(one, other), 0));

/** Changes one comment at any depth. Everything beside its branch stays the same object. */
export function editComment(list: PostComment[], id: string, change: (comment: PostComment) => PostComment): PostComment[] {
  let isFound = false;
  const next = list.map((comment) => {
    if (isFound) return comment;
    if (comment.id === id) {
      isFound = true;
      return change(comment);
    }
    const replies = editComment(comment.replies, id, change);
    isFound = replies !== comment.replies;
    return isFound ? { ...comment, replies } : comment;
  });
  return isFound ? next : list;
}

/** Takes a comment out together with its replies. */
export const removeComment = (list: PostComment[], id: string): PostComment[] =>
  list.filter((comment) => comment.id !== id).map((comment) => ({ ...comment, replies: removeComment(comment.replies, id) }));

/** The comment with this id and those above it, the outermost first; empty when it is not there. */
export function pathToComment(list: PostComment[], id: string): PostComment[] {
  for (const comment of list) {
    if (comment.id === id) return [comment];
    const below = pathToComment(comment.replies, id);
    if (below.length > 0) return [comment, ...below];
  }
  return [];
}

const allAuthors = (list: PostComment[]): string[] => list.flatMap(({ authorId, replies }) => [authorId.trim(), ...allAuthors(replies)]);

/** Who wrote here, each once, in the order of the list. */
export const authorsOf = (list: PostComment[], most: number): string[] =>
  [...new Set(allAuthors(list))].filter((author) => author !== '').slice(0, most);

const plain = (name: string | undefined): string => (name ?? '').trim().toLowerCase();

/** Whether the post's creator wrote this. Anybody may carry their name, so it counts only where no account is known. */
export function isByPostCreator(comment: PostComment, creator: Pick<CreatorProfile, 'id' | 'name'> | undefined): boolean {
  if (!creator) return false;
  if (comment.authorId) return comment.authorId === creator.id;
  return plain(creator.name) !== '' && plain(comment.creatorName) === plain(creator.name);
}
