import type { EngagementRequest, EngagementSummary } from '#/shared/wire/comments.ts';
import { apiClient } from './api/apiClient.ts';
import { postPath } from './api/postPath.ts';
import { readData } from './api/readData.ts';

type Action = EngagementRequest['action'];
type Fields<Name extends Action> = Omit<Extract<EngagementRequest, { action: Name }>, 'action'>;

const FAILURES: Partial<Record<Action, string>> = {
  like: 'Could not save your like.',
  comment: 'Could not post your comment.',
  comment_like: 'Could not save your comment Like.',
  share: 'Could not record share.',
  bookmark: 'Could not update this bookmark.',
};

/** Does something with a post or reel. Gives what the post has come to, or throws an error with the text to show. */
export async function engage<Name extends Action>(
  postId: string,
  action: Name,
  fields: Fields<Name>,
  failure = FAILURES[action] ?? 'That did not work. Please try again.',
): Promise<EngagementSummary> {
  return readData(await apiClient.post<EngagementSummary>(`${postPath(postId)}/engagement`, { action, ...fields }), failure);
}
