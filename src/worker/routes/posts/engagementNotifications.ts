/*
 * Builds the notification insert that accompanies a like or another action, as a list so that
 * callers can spread "none" into their batch. For a liked post, the author's theme is looked up
 * first, and then `notificationFor` fetches the actor's name and fills in the wording. The insert
 * is only prepared here; it must run right after the statement whose change it reports.
 */
import type { PreparedStatement, Row } from '../../../server/bindings.ts';
import type { KelumiDatabase } from '../../../server/db.ts';
import { type NewNotification, notificationStatement } from '../../../server/notify.ts';
import { bareHandle } from '../../../shared/handle.ts';
import { getCreatorInteractionPhrase } from '../../../shared/interactionCatalog.ts';
import type { WorkerEnv } from '../../env.ts';
import type { MemberAction } from './engagementPost.ts';
import { getPublicDisplayName } from './fields.ts';

/**
 * Someone without a presentable name comes back under a generic one, which would read oddly in a
 * sentence, so it becomes "Someone". The compared text has to match the fallback of
 * `getPublicDisplayName`. Longer names are cut to 80 characters.
 */
function actorName(user: Row | null): string {
  const name = getPublicDisplayName({ username: user?.username, display_name: user?.display_name });
  return name === 'Kelumi Creator' ? 'Someone' : name.slice(0, 80);
}

/** Whether the settings let this creator's test subscriptions count as paid ones. */
function isTestCreator(env: WorkerEnv, userId: string, username: string): boolean {
  const names = (env.PREMIUM_TEST_USERNAME ?? '').toLowerCase().split(',').map(bareHandle).filter(Boolean);
  return (
    env.PREMIUM_TEST_MODE?.trim().toLowerCase() === 'all' ||
    env.PREMIUM_TEST_USER_ID?.trim() === userId ||
    names.includes(bareHandle(username).toLowerCase())
  );
}

interface ThemeSubscription {
  status: string;
  expires_at: number;
  is_test: number;
  theme: string;
  username: string;
}

/** The creator's like theme, or an empty string without an active subscription. */
async function likeTheme(db: KelumiDatabase, env: WorkerEnv, creatorId: string): Promise<string> {
  // A subscription without a settings row still comes back, with an empty theme, because the
  // settings are left-joined.
  const subscription = await db.first<ThemeSubscription>(
    `SELECT s.status, s.expires_at, COALESCE(s.is_test, 0) AS is_test, COALESCE(c.category, '') AS theme, u.username
     FROM creator_interaction_subscriptions s JOIN users u ON u.id = s.user_id
     LEFT JOIN creator_interaction_settings c ON c.user_id = s.user_id WHERE s.user_id = ?`,
    creatorId,
  );
  // Covers a missing row too, whose status is undefined. Expiry is in milliseconds, and a
  // subscription that ends exactly now has already ended.
  if (subscription?.status !== 'active' || subscription.expires_at <= Date.now()) return '';
  const isValid = subscription.is_test !== 1 || env.ENVIRONMENT === 'staging' || isTestCreator(env, creatorId, subscription.username);
  return isValid ? subscription.theme : '';
}

/**
 * The notification insert for an action's batch. It writes only if the previous statement changed a row. Users are not notified of their
 * own actions.
 */
export async function notificationFor(
  { db, userId }: MemberAction,
  notification: Omit<NewNotification, 'actorId' | 'text'>,
  text: (actor: string) => string,
): Promise<PreparedStatement[]> {
  // Checked before the name lookup, so people acting on their own posts cost no query here.
  if (notification.recipientId === userId) return [];
  const user = await db.first('SELECT username, display_name FROM users WHERE id = ?', userId);
  return [notificationStatement(db.db, { ...notification, actorId: userId, text: text(actorName(user)) }, { onlyIfChanged: true })];
}

/** Worded in the like theme of the post's author. */
export async function likeNotification(action: MemberAction): Promise<PreparedStatement[]> {
  const { db, env, post } = action;
  // The kind is read from the id's prefix and not from `post_type`; it sets both the stored target
  // type and the noun in the text.
  const target = post.id.startsWith('reel_') ? 'reel' : 'post';
  const theme = await likeTheme(db, env, post.author_id);
  return notificationFor(action, { recipientId: post.author_id, type: 'like', targetType: target, targetId: post.id }, (actor) =>
    getCreatorInteractionPhrase(theme, actor, target),
  );
}
