import type { PreparedStatement, Row } from '../../../server/bindings.ts';
import type { KelumiDatabase } from '../../../server/db.ts';
import { type NewNotification, notificationStatement } from '../../../server/notify.ts';
import { getCreatorInteractionPhrase } from '../../../shared/interactionCatalog.ts';
import type { WorkerEnv } from '../../env.ts';
import type { MemberAction } from './engagementActions.ts';
import { getPublicDisplayName } from './fields.ts';

/** The acting person as notifications name them. */
export function actorName(user: Row | null): string {
  const name = getPublicDisplayName({ username: user?.username, display_name: user?.display_name });
  return name === 'Kelumi Creator' ? 'Someone' : name.slice(0, 80);
}

const cleanHandle = (handle: string) => handle.trim().replace(/^@/, '').toLowerCase();

/** Whether the deployment lets this creator use test subscriptions as if they were bought. */
function isTestCreator(env: WorkerEnv, userId: string, username: string): boolean {
  const names = (env.PREMIUM_TEST_USERNAME ?? '').split(',').map(cleanHandle).filter(Boolean);
  return (
    env.PREMIUM_TEST_MODE?.trim().toLowerCase() === 'all' ||
    env.PREMIUM_TEST_USER_ID?.trim() === userId ||
    names.includes(cleanHandle(username))
  );
}

interface Identity {
  status: string;
  expires_at: number;
  is_test: number;
  theme: string;
  username: string;
}

/** The theme that the creator gave the likes of their posts, or the empty text while none is paid for. */
async function likeTheme(db: KelumiDatabase, env: WorkerEnv, creatorId: string): Promise<string> {
  const identity = await db.first<Identity>(
    `SELECT s.status, s.expires_at, COALESCE(s.is_test, 0) AS is_test, COALESCE(c.category, '') AS theme, u.username
     FROM creator_interaction_subscriptions s JOIN users u ON u.id = s.user_id
     LEFT JOIN creator_interaction_settings c ON c.user_id = s.user_id WHERE s.user_id = ?`,
    creatorId,
  );
  if (identity?.status !== 'active' || identity.expires_at <= Date.now()) return '';
  const counts = identity.is_test !== 1 || env.ENVIRONMENT === 'staging' || isTestCreator(env, creatorId, identity.username);
  return counts ? identity.theme : '';
}

/**
 * The notification about what the member did, for the batch in which it happens: written only if the statement before it
 * changed a row. Nobody is told of their own deeds, nor of those of people with whom there is a block.
 */
export async function noticeOf(
  { db, userId }: MemberAction,
  notice: Omit<NewNotification, 'actorId' | 'text'>,
  text: (actor: string) => string,
): Promise<PreparedStatement[]> {
  if (notice.recipientId === userId) return [];
  const [user, blocked] = await Promise.all([
    db.first('SELECT username, display_name FROM users WHERE id = ?', userId),
    db.isBlockedEitherDirection(userId, notice.recipientId),
  ]);
  return blocked
    ? []
    : [notificationStatement(db.db, { ...notice, actorId: userId, text: text(actorName(user)) }, { onlyIfChanged: true })];
}

/** The notification of a liked post, in the words of its author's theme. */
export async function likeNotice(action: MemberAction): Promise<PreparedStatement[]> {
  const { db, env, post } = action;
  const target = post.id.startsWith('reel_') ? 'reel' : 'post';
  const theme = await likeTheme(db, env, post.author_id);
  return noticeOf(action, { recipientId: post.author_id, type: 'like', targetType: target, targetId: post.id }, (actor) =>
    getCreatorInteractionPhrase(theme, actor, target),
  );
}
