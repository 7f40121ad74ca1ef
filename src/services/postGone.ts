import { isNoEndpoint, isNotFound } from './api/lookUp.ts';
import { ApiFailure, readData } from './api/readData.ts';
import { createEmitter, notify } from './lib/index.ts';

const POST_GONE = 'This post is no longer available.';

/** Emits the id of a post that its author has deleted, once the user tries to do something with it. */
export const postGone = createEmitter<[postId: string]>('[KELUMI] Could not remove a deleted post.');

export function reportGone(postId: string): void {
  notify(POST_GONE, 'error');
  postGone.emit(postId);
}

/** `readData` for something that the user does with a post. */
export function readAction<Data>(postId: string, response: Parameters<typeof readData<Data>>[0], fallback: string): Data {
  try {
    return readData(response, fallback);
  } catch (error) {
    if (!isNotFound(error) || isNoEndpoint(error)) throw error;
    reportGone(postId);
    throw new ApiFailure(POST_GONE, 'NOT_FOUND');
  }
}
