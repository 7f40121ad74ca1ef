/*
 * Routes the requests about a single post and answers the engagement ones. `handleEngagement`
 * finds the reader and the post, lets a POST's action prepare its writes, and passes these to
 * `engage`, which returns the fresh state. A GET takes the same path with no statements, so both
 * methods answer in the same shape.
 */
import { ensureEngagementSchema } from '../../../server/legacySchema.ts';
import { asText } from '../../../server/values.ts';
import { type Call, HttpError, type Route, readObject } from '../../router.ts';
import { authenticateRequest } from '../../session.ts';
import { successResponse } from '../../utils.ts';
import { addComment } from './commentAction.ts';
import { deletePost, editPost } from './edit.ts';
import { bookmarkPost, likeComment, likePost, saveSound, sharePost, viewPost } from './engagementActions.ts';
import { findPost, type MemberAction } from './engagementPost.ts';
import { type ActionWrites, engage } from './engagementSummary.ts';
import { readPoll, votePoll } from './poll.ts';

/** The actions that require a session. */
const MEMBER_ACTIONS = new Map<string, (action: MemberAction) => ActionWrites | Promise<ActionWrites>>([
  ['like', likePost],
  ['comment_like', likeComment],
  ['bookmark', bookmarkPost],
  ['save_sound', saveSound],
  ['comment', addComment],
  ['share', sharePost],
]);

/** Returns the post's counters and comments. A POST applies its action first. */
async function handleEngagement(call: Call): Promise<Response> {
  const { request, url, env, db, origin } = call;
  const userId = (await authenticateRequest(request, env, db))?.userId ?? null;
  // Runs before the action is read, so an unknown or hidden post gives 404 even to a guest who
  // would otherwise get 401.
  const post = await findPost(call, userId ?? '');
  // Awaited before any action prepares its statements, so that these meet upgraded tables.
  await ensureEngagementSchema(db.db);

  let writes: ActionWrites = { statements: [] };
  if (request.method === 'POST') {
    const body = (await readObject(request)) ?? {};
    const name = asText(body.action);
    // One clock reading for the whole action, so the rows and `updated_at` values it writes agree.
    const action = { db, env, origin, post, body, now: Date.now() };
    // Kept out of the map because guests may view, and `viewPost` accepts a null user id.
    if (name === 'view') writes = viewPost({ ...action, userId });
    else {
      if (!userId) throw new HttpError(401, 'UNAUTHORIZED', 'Authentication required.');
      // A Map finds only the names put into it, whereas a plain object would also answer to
      // inherited ones such as `constructor`.
      const run = MEMBER_ACTIONS.get(name);
      if (!run) throw new HttpError(400, 'INVALID_ACTION', 'Unsupported engagement action.');
      writes = await run({ ...action, userId });
    }
  }
  const after = url.searchParams.get('after');
  return successResponse(await engage(db.db, writes, { postId: post.id, viewerId: userId ?? '', origin, after }));
}

/**
 * The patterns are anchored and an id cannot contain a slash, so a path ending in `/poll` does not
 * reach the edit or delete handler. The group name `id` is the key that handlers read from
 * `call.params`.
 */
export const engagementRoutes: Route[] = [
  ['GET', /^\/(?<id>[\w-]+)\/poll$/, readPoll],
  ['POST', /^\/(?<id>[\w-]+)\/poll$/, votePoll],
  ['GET|POST', /^\/(?<id>[\w-]+)\/engagement$/, handleEngagement],
  ['PATCH', /^\/(?<id>[\w-]+)$/, editPost],
  ['DELETE', /^\/(?<id>[\w-]+)$/, deletePost],
];
