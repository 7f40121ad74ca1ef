// The requests of one publish: its uploads, the create request and the read-back after a failure.
import type { PostSummary } from '#/shared/wire/posts.ts';
import type { AlreadyPublished, PublishedPost } from '#/shared/wire/publishing.ts';
import { apiClient } from './api/apiClient.ts';
import { tokenOwner } from './api/apiRequest.ts';
import { postPath } from './api/postPath.ts';
import { readData, responseErrorText } from './api/readData.ts';
import { NOT_SAVED } from './api/uploads/sendForm.ts';
import { type UploadProgress, uploadSmart } from './api/uploads.ts';
import { UploadCancelled } from './api/withRetries.ts';

export { CONNECTION_LOST } from './api/uploads/sendForm.ts';

export interface MediaUpload {
  body: Blob;
  name: string;
  index: number;
  /** The error message if the server rejects the upload without one. */
  failure?: string;
  onProgress?: UploadProgress;
}

/** An earlier request stored the post, and its author has deleted it since. Its id cannot be used again. */
export class DeletedSince extends Error {}

export type PublishRequests = ReturnType<typeof publishRequests>;

/**
 * Binds the requests to the current user: each request reads the token again, and could otherwise act as another user.
 * `signal` stops them for good, even if the user switches back to the same account.
 */
export function publishRequests(postId: string, signal?: AbortSignal) {
  const owner = tokenOwner();
  let wasCreateSent = false;
  function checkSession(): void {
    if (!owner || signal?.aborted || tokenOwner() !== owner) throw new UploadCancelled('Your sign-in changed, so the upload was stopped.');
  }

  return {
    /** From then on the post may exist, whatever happens to the response. */
    wasCreateSent: () => wasCreateSent,

    /** Resolves to the stored file's URL. */
    async upload({ body, name, index, failure = 'Media upload failed.', onProgress }: MediaUpload): Promise<string> {
      const response = await uploadSmart('/api/posts/upload', body, name, { postId, index }, onProgress, checkSession);
      if (!response.success || !response.data?.mediaUrl) throw new Error(responseErrorText(response, failure));
      return response.data.mediaUrl;
    },

    /** Safe to repeat. Returns nothing if an earlier request has stored the post, perhaps with other fields. */
    async create(fields: object): Promise<PublishedPost | undefined> {
      checkSession();
      wasCreateSent = true;
      const response = await apiClient.postWithTimeout<PublishedPost | AlreadyPublished>('/api/posts', { id: postId, ...fields });
      if ((response.status ?? 0) >= 500) throw new Error(NOT_SAVED);
      const created = readData(response, 'Kelumi could not publish the post.');
      if (!('alreadyPublished' in created)) return created;
      if (created.status === 'deleted') throw new DeletedSince('You had deleted this post. Tap again to publish it as a new one.');
    },

    /** The post, if the server has it. Never rejects. */
    async findCommitted(): Promise<PostSummary | undefined> {
      try {
        const { success, data } = await apiClient.getWithTimeout<PostSummary>(postPath(postId));
        return success && data?.id === postId ? data : undefined;
      } catch (error) {
        console.warn('[KELUMI] Could not reconcile post status after publish error', error);
      }
    },
  };
}
