import type { EngagementRequest, EngagementSummary } from '#/shared/wire/comments.ts';
import { apiClient } from './api/apiClient.ts';
import { postPath } from './api/postPath.ts';
import { readData } from './api/readData.ts';
import { isLocalPost } from './blankPost.ts';
import { readAction } from './postGone.ts';

type Action = EngagementRequest['action'];
type Fields<Name extends Action> = Omit<Extract<EngagementRequest, { action: Name }>, 'action'>;

const FAILURES: Partial<Record<Action, string>> = {
  like: 'Could not save your like.',
  comment: 'Could not post your comment.',
  comment_like: 'Could not save your comment Like.',
  share: 'Could not record share.',
  bookmark: 'Could not update this bookmark.',
};

/** Sends an engagement action for a post or reel and returns its new counts. An error response throws with a message fit to show. */
export async function engage<Name extends Action>(
  postId: string,
  action: Name,
  fields: Fields<Name>,
  failure = FAILURES[action] ?? 'That did not work. Please try again.',
): Promise<EngagementSummary> {
  if (isLocalPost(postId)) throw new Error('Only you see this post, so that does not work here. Try it on the original.');
  const response = await apiClient.post<EngagementSummary>(`${postPath(postId)}/engagement`, { action, ...fields });
  // Views are counted without the user's doing.
  return action === 'view' ? readData(response, failure) : readAction(postId, response, failure);
}

/** Reads a post's counts and the user's like and bookmark state, with the page of comments after the cursor `afterComment`. */
export async function getEngagement(postId: string, afterComment = ''): Promise<EngagementSummary> {
  const query = afterComment && `?after=${encodeURIComponent(afterComment)}`;
  return readData(await apiClient.get<EngagementSummary>(`${postPath(postId)}/engagement${query}`), 'Could not load comments.');
}
