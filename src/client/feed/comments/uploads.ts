import { apiClient } from '#/services/api/apiClient.ts';
import { readData } from '#/services/api/readData.ts';
import { optimizePhotoForUpload } from '#/services/device/photoOptimizer.ts';
import type { CommentMediaType } from '#/shared/wire/comments.ts';
import type { UploadedCommentMedia } from '#/shared/wire/publishing.ts';

/** A comment that is refused after its upload can be sent again without another one. */
const arrived = new WeakMap<Blob, UploadedCommentMedia>();

interface Sent {
  kind: 'media' | 'audio';
  postId: string;
  file: Blob;
  name: string;
  failure: string;
}

async function upload(original: Blob, { kind, postId, file, name, failure }: Sent): Promise<UploadedCommentMedia> {
  const answer = await apiClient.upload<UploadedCommentMedia>(`/api/posts/comment-${kind}/upload`, file, name, { postId });
  const media = readData(answer, failure);
  if (!media?.mediaUrl) throw new Error(failure);
  arrived.set(original, media);
  return media;
}

/** Files can be deleted after they were chosen, and photos of a cloud gallery go by themselves. */
const isThere = (file: File): Promise<boolean> =>
  file
    .slice(0, 1)
    .arrayBuffer()
    .then(
      (start) => start.byteLength > 0,
      () => false,
    );

export async function uploadAttachment(postId: string, file: File, type: CommentMediaType): Promise<UploadedCommentMedia> {
  const known = arrived.get(file);
  if (known) return known;
  if (!(await isThere(file))) throw new Error('The selected attachment is no longer available. Please choose it again.');
  const smaller = type === 'image' ? await optimizePhotoForUpload(file) : null;
  const name = file.name || 'comment-media';
  return upload(file, { kind: 'media', postId, file: smaller ?? file, name, failure: 'Could not upload your comment attachment.' });
}

const VOICE_ENDINGS = { ogg: 'ogg', mp4: 'm4a', mpeg: 'mp3', wav: 'wav' };

/** The ending of a recording's file by its type. */
export const voiceEnding = (type: string): string => Object.entries(VOICE_ENDINGS).find(([format]) => type.includes(format))?.[1] ?? 'webm';

export async function uploadVoiceNote(postId: string, file: Blob): Promise<UploadedCommentMedia> {
  // A recording that was stopped at once holds nothing.
  if (file.size === 0) throw new Error('Your recording is no longer available. Please record it again.');
  const name = `voice-note.${voiceEnding(file.type)}`;
  return arrived.get(file) ?? upload(file, { kind: 'audio', postId, file, name, failure: 'Could not upload your voice note.' });
}
