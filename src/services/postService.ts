// Requests about a single post or reel. Likes, comments, shares and views go through `engage`.
import type { PollResult } from '#/shared/wire/comments.ts';
import type { PostRecord, PostSummary, SavedSound } from '#/shared/wire/posts.ts';
import { apiClient } from './api/apiClient.ts';
import { postPath } from './api/postPath.ts';
import { ApiFailure, readData } from './api/readData.ts';
import { readAction } from './postGone.ts';

/** Resolves to undefined if the post exists but this user may not see it. */
export async function getPost(postId: string): Promise<PostRecord | undefined> {
  return readData(await apiClient.get<PostSummary>(postPath(postId)), 'This post could not be opened.').post;
}

/** The user's saved sounds, newest first. */
export async function getSavedSounds(): Promise<SavedSound[]> {
  const { sounds } = readData(await apiClient.get<{ sounds: SavedSound[] }>('/api/posts/saved-sounds'), 'Could not load saved sounds.');
  return Array.isArray(sounds) ? sounds : [];
}

export async function editCaption(postId: string, caption: string, failure = 'Could not update this post.'): Promise<void> {
  readAction(postId, await apiClient.patch(postPath(postId), { caption }), failure);
}

export async function deletePost(postId: string, failure = 'Could not delete this post.'): Promise<void> {
  readAction(postId, await apiClient.delete(postPath(postId)), failure);
}

export async function restorePost(postId: string): Promise<void> {
  readData(await apiClient.patch(postPath(postId), { restore: true }), 'Could not undo deletion.');
}

/** Resolves to undefined on an error response, such as for a repost's local id. Only a network failure rejects. */
export async function getPollResult(postId: string): Promise<PollResult | undefined> {
  const { success, data } = await apiClient.get<PollResult>(`${postPath(postId)}/poll`);
  return success ? data : undefined;
}

export async function votePoll(postId: string, optionIndex: number): Promise<PollResult> {
  const failure = 'Could not submit your vote.';
  const response = await apiClient.post<PollResult>(`${postPath(postId)}/poll`, { optionIndex });
  readAction(postId, response, failure);
  if (!response.data) throw new ApiFailure(failure);
  return response.data;
}
