/*
 * Serves the results of a post's poll and records votes on it. Both handlers first load and check
 * the poll through `findPoll`, then share `pollResponse`, which puts an optional insert and the
 * two result queries into one batch. Totals are counted from the vote rows on each request, so
 * there is no counter to keep in step.
 */
import type { PreparedStatement } from '../../../server/bindings.ts';
import { asText, parseJson } from '../../../server/values.ts';
import type { PollResult } from '../../../shared/wire/comments.ts';
import type { PostPoll } from '../../../shared/wire/posts.ts';
import { type Call, HttpError, readObject } from '../../router.ts';
import { authenticateRequest, requireUser } from '../../session.ts';
import { successResponse } from '../../utils.ts';
import { findPost } from './engagementPost.ts';

async function findPoll(call: Call, viewerId: string): Promise<PostPoll> {
  const { poll_json } = await findPost(call, viewerId);
  const { question, options } = parseJson<Partial<PostPoll>>(poll_json, {});
  if (typeof question !== 'string' || !Array.isArray(options) || options.length < 2 || options.length > 6)
    throw new HttpError(404, 'POLL_NOT_FOUND', 'This post does not contain a valid poll.');
  // Options are shortened but never removed, because stored votes refer to them by position.
  return { question: question.slice(0, 300), options: options.map((option) => asText(option).slice(0, 120)) };
}

/** Responds with the poll's results, read after `vote` in the same transaction. */
async function pollResponse({ db, params }: Call, poll: PostPoll, viewerId: string, vote: PreparedStatement[] = []): Promise<Response> {
  const postId = params.id ?? '';
  // Dropping the insert's result leaves the counts first and the viewer's own vote second, with or
  // without a vote.
  const [counts, own] = (
    await db.db.batch<{ option_index: number; votes: number }>([
      ...vote,
      db.db.prepare('SELECT option_index, COUNT(*) AS votes FROM post_poll_votes WHERE post_id = ? GROUP BY option_index').bind(postId),
      db.db.prepare('SELECT option_index FROM post_poll_votes WHERE post_id = ? AND user_id = ?').bind(postId, viewerId),
    ])
  ).slice(vote.length);
  // Options without votes have no row in the grouped result. Rows for 0 (4 votes) and 2 (1 vote)
  // in a poll of three give `[4, 0, 1]`.
  const votes = poll.options.map((_, index) => counts?.results.find((row) => row.option_index === index)?.votes ?? 0);
  // `selectedOption` uses `??` because 0 is a real choice.
  const result: PollResult = {
    ...poll,
    votes,
    selectedOption: own?.results[0]?.option_index ?? null,
    totalVotes: votes.reduce((sum, count) => sum + count, 0),
  };
  return successResponse(result);
}

export async function readPoll(call: Call): Promise<Response> {
  const viewerId = (await authenticateRequest(call.request, call.env, call.db))?.userId ?? '';
  return pollResponse(call, await findPoll(call, viewerId), viewerId);
}

/** Only a user's first vote counts; later ones are ignored. */
export async function votePoll(call: Call): Promise<Response> {
  const { userId } = await requireUser(call, 'Authentication required.');
  const poll = await findPoll(call, userId);
  const choice = asText((await readObject(call.request))?.optionIndex).trim();
  // `Number('')` is 0, which would count a missing choice as a vote for the first option. The text
  // `'0'` is truthy and stays valid.
  const index = Number(choice || Number.NaN);
  if (!Number.isInteger(index) || index < 0 || index >= poll.options.length)
    throw new HttpError(400, 'INVALID_POLL_OPTION', 'Choose a valid poll option.');
  // On a conflict the insert changes nothing, so the response reports the earlier choice and not
  // the one just sent.
  const vote = call.db.db
    .prepare('INSERT INTO post_poll_votes (post_id, user_id, option_index, created_at) VALUES (?, ?, ?, ?) ON CONFLICT DO NOTHING')
    .bind(call.params.id ?? '', userId, index, Date.now());
  return pollResponse(call, poll, userId, [vote]);
}
