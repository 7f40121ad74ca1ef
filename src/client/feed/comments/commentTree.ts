// Pure functions over a post's comment tree.
import type { CreatorProfile, PostComment } from '#/services/records.ts';
import type { CommentRecord } from '#/shared/wire/comments.ts';

export function toPostComment(record: Partial<CommentRecord>, postId: string): PostComment {
  const { id, parentId, username, creatorName, timestamp, createdAt, likesCount, audioUrl, audioDuration, mediaUrl, mediaType, posterUrl } =
    record;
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
    posterUrl: posterUrl || undefined,
    repostsCount: 0,
    isRepostedByMe: false,
    replies: [],
  };
}

/** Returns the comment with the like set or cleared and its count adjusted. */
export const withLike = (comment: PostComment, liked: boolean): PostComment => ({
  ...comment,
  isLikedByMe: liked,
  likesCount: Math.max(0, comment.likesCount + Number(liked) - Number(comment.isLikedByMe)),
});

/** Merges by id, preferring the records in `newer`, and sorts oldest first. */
export function mergeComments(known: PostComment[], newer: PostComment[]): PostComment[] {
  const byId = new Map([...known, ...newer].map((comment) => [comment.id, comment]));
  return [...byId.values()].sort((one, other) => one.createdAt - other.createdAt || (one.id < other.id ? -1 : 1));
}

/** Nests replies under their parents. A reply whose parent is missing becomes a top-level comment. */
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

/** Parses relative times such as "45m ago". Calendar dates count as older than all of them. */
export function commentAgeMinutes(text: string | undefined): number {
  const age = (text ?? '').toLowerCase().trim();
  if (/now|sec/.test(age)) return 0;
  const [, count, unit] = /^(\d+)\s*(mo|[mhdwy])[a-z]*(?: ago)?$/.exec(age) ?? [];
  return unit ? Number(count) * MINUTES[unit as keyof typeof MINUTES] : UNKNOWN_AGE;
}

export type SortMode = 'most_recent' | 'most_liked' | 'oldest';

type Comparator = (one: PostComment, other: PostComment) => number;

const byAge: Comparator = (one, other) => commentAgeMinutes(one.timestamp) - commentAgeMinutes(other.timestamp);
const byLikes: Comparator = (one, other) => (other.likesCount || 0) - (one.likesCount || 0);
const byNewest: Comparator = (one, other) => other.createdAt - one.createdAt;
const pinnedFirst: Comparator = (one, other) => Number(Boolean(other.isPinned)) - Number(Boolean(one.isPinned));
const reversed =
  (compare: Comparator): Comparator =>
  (one, other) =>
    compare(other, one);

const COMPARATORS: Record<SortMode, Comparator[]> = {
  most_recent: [pinnedFirst, byAge, byLikes, byNewest],
  most_liked: [pinnedFirst, byLikes, byAge, byNewest],
  oldest: [pinnedFirst, reversed(byAge), byLikes, reversed(byNewest)],
};

/** Sorts top-level comments only: replies stay in chronological order. */
export const sortComments = (list: PostComment[], mode: SortMode): PostComment[] =>
  [...list].sort((one, other) => COMPARATORS[mode].reduce((result, compare) => result || compare(one, other), 0));

/** Changes one comment at any depth. Comments outside its branch keep their identity. */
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

/** Removes a comment together with its replies. */
export const removeComment = (list: PostComment[], id: string): PostComment[] =>
  list.filter((comment) => comment.id !== id).map((comment) => ({ ...comment, replies: removeComment(comment.replies, id) }));

/** The comment with this id preceded by its ancestors, outermost first. Empty if it is not found. */
export function pathToComment(list: PostComment[], id: string): PostComment[] {
  for (const comment of list) {
    if (comment.id === id) return [comment];
    const below = pathToComment(comment.replies, id);
    if (below.length > 0) return [comment, ...below];
  }
  return [];
}

const allAuthors = (list: PostComment[]): string[] => list.flatMap(({ authorId, replies }) => [authorId.trim(), ...allAuthors(replies)]);

/** The distinct author ids, depth first. */
export const authorsOf = (list: PostComment[], limit: number): string[] =>
  [...new Set(allAuthors(list))].filter((author) => author !== '').slice(0, limit);

const normalizeName = (name: string | undefined): string => (name ?? '').trim().toLowerCase();

/** Display names are not unique, so they are compared only if the comment has no author id. */
export function isByPostCreator(comment: PostComment, creator: Pick<CreatorProfile, 'id' | 'name'> | undefined): boolean {
  if (!creator) return false;
  if (comment.authorId) return comment.authorId === creator.id;
  return normalizeName(creator.name) !== '' && normalizeName(comment.creatorName) === normalizeName(creator.name);
}
