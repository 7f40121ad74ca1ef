import { voiceExtension } from '#/shared/postUploads.ts';
import {
  COMMENTS_PER_PAGE,
  type CommentMediaType,
  type CreatorCommentEntry,
  type CreatorCommentList,
  commentCursor,
  type EngagementRequest,
  type EngagementSummary,
} from '#/shared/wire/comments.ts';
import type { UploadedCommentMedia } from '#/shared/wire/publishing.ts';
import { currentUserId } from './accountScope.ts';
import { apiClient } from './api/apiClient.ts';
import { readData } from './api/readData.ts';
import { upload as uploadFile } from './api/uploads.ts';
import { withDuration } from './device/mediaDuration.ts';
import { optimizePhotoForUpload } from './device/photoOptimizer.ts';
import { engage, getEngagement } from './engage.ts';

/** One page of a post's comments, oldest first. Pass the returned `cursor` as `after` to get the next page. */
export async function getCommentsPage(postId: string, after = '') {
  const comments = (await getEngagement(postId, after)).comments ?? [];
  const last = comments.at(-1);
  return { comments, cursor: last ? commentCursor(last) : after, hasMore: comments.length === COMMENTS_PER_PAGE };
}

/** The keys of comments that may have been saved although no response said so, by their contents. */
const unconfirmedKeys = new Map<string, string>();

type NewComment = Omit<Extract<EngagementRequest, { action: 'comment' }>, 'action' | 'key'>;

/** Posts a comment. Trying again after a failure does not post it twice. */
export async function postComment(postId: string, comment: NewComment, failure?: string): Promise<EngagementSummary> {
  const contents = JSON.stringify([currentUserId(), postId, comment]);
  const key = unconfirmedKeys.get(contents) ?? `${Date.now()}_${Math.random().toString(36).slice(2)}`;
  unconfirmedKeys.set(contents, key);
  const summary = await engage(postId, 'comment', { ...comment, key }, failure);
  unconfirmedKeys.delete(contents);
  return summary;
}

/** The comments that a user wrote, newest first. */
export async function getCreatorComments(creatorId: string): Promise<CreatorCommentEntry[]> {
  const response = await apiClient.get<CreatorCommentList>(`/api/posts/creator/${encodeURIComponent(creatorId)}/comments?limit=200`);
  const entries = readData(response, 'Could not load creator comments.')?.comments ?? [];
  return entries.filter(({ comment, parentPost }) => comment?.id && parentPost?.id);
}

/** Lets the user retry a rejected comment without uploading its file again. */
const uploaded = new WeakMap<Blob, UploadedCommentMedia>();

interface Upload {
  kind: 'media' | 'audio';
  postId: string;
  file: Blob;
  name: string;
  failure: string;
}

async function upload(original: Blob, { kind, postId, file, name, failure }: Upload): Promise<UploadedCommentMedia> {
  const response = await uploadFile<UploadedCommentMedia>(`/api/posts/comment-${kind}/upload`, file, name, { postId });
  const media = readData(response, failure);
  if (!media?.mediaUrl) throw new Error(failure);
  uploaded.set(original, media);
  return media;
}

/** A file can be deleted after it was picked, and cloud galleries evict their local copies. */
const isReadable = (file: File): Promise<boolean> =>
  file
    .slice(0, 1)
    .arrayBuffer()
    .then(
      (start) => start.byteLength > 0,
      () => false,
    );

export async function uploadAttachment(postId: string, file: File, type: CommentMediaType): Promise<UploadedCommentMedia> {
  const previous = uploaded.get(file);
  if (previous) return previous;
  if (!(await isReadable(file))) throw new Error('The selected attachment is no longer available. Please choose it again.');
  const optimized = type === 'image' ? await optimizePhotoForUpload(file) : await withDuration(file);
  const name = file.name || 'comment-media';
  return upload(file, { kind: 'media', postId, file: optimized ?? file, name, failure: 'Could not upload your comment attachment.' });
}

/** Uploads a frame of an attached video. The comment is posted even if this fails. */
export async function uploadPoster(postId: string, poster: Blob): Promise<string | undefined> {
  const request = { kind: 'media', postId, file: poster, name: 'poster.jpg', failure: 'Could not upload the poster.' } as const;
  const media = uploaded.get(poster) ?? (await upload(poster, request).catch(() => undefined));
  return media?.mediaUrl;
}

export async function uploadVoiceNote(postId: string, file: Blob): Promise<UploadedCommentMedia> {
  // A recording that is stopped immediately is empty.
  if (file.size === 0) throw new Error('Your recording is no longer available. Please record it again.');
  const previous = uploaded.get(file);
  if (previous) return previous;
  const name = `voice-note.${voiceExtension(file.type)}`;
  return upload(file, { kind: 'audio', postId, file: await withDuration(file), name, failure: 'Could not upload your voice note.' });
}
