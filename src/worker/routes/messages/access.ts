import type { DatabaseBinding } from '../../../server/bindings.ts';
import { notBlockedSql } from '../../../server/data/blocks.ts';
import type { RouteEnv } from '../../env.ts';
import { HttpError } from '../../router.ts';
import { resolveJwtSecret } from '../../session.ts';

const CODES: Record<number, string> = { 401: 'UNAUTHORIZED', 403: 'FORBIDDEN', 404: 'NOT_FOUND' };

/** An error of the messaging routes, whose code is derived from its status. */
export const messagingError = (status: number, message: string): HttpError =>
  new HttpError(status, CODES[status] ?? 'INVALID_REQUEST', message);

const SAFE_ID = /^[A-Za-z0-9_-]{1,128}$/;

export const isSafeId = (value: unknown): value is string => typeof value === 'string' && SAFE_ID.test(value);

export function requireSafeId(value: unknown, message: string): string {
  if (!isSafeId(value)) throw messagingError(400, message);
  return value;
}

export interface OwnConversation {
  id: string;
  partnerId: string;
  /** Whether either participant has blocked the other. */
  isBlocked: boolean;
}

interface AccessOptions {
  /** Whether a block between the participants denies access. Earlier messages can still be edited, deleted and reacted to. */
  blocks: boolean;
  /** The 404 message for a caller who is not a participant. */
  missing?: string;
}

export const unavailable = () => messagingError(403, 'This conversation is unavailable.');

/** Returns the conversation with the caller's partner. Throws 404 unless the caller is a participant. */
export async function ownsConversation(db: DatabaseBinding, id: string, userId: string, options: AccessOptions): Promise<OwnConversation> {
  const found = await db
    .prepare(
      `SELECT partner_id, ${notBlockedSql('?2', 'partner_id')} AS is_open
       FROM (SELECT CASE ?2 WHEN participant_one_id THEN participant_two_id ELSE participant_one_id END AS partner_id
         FROM conversations WHERE id = ?1 AND ?2 IN (participant_one_id, participant_two_id))`,
    )
    .bind(id, userId)
    .first<{ partner_id: string; is_open: number }>();
  if (!found) throw messagingError(404, options.missing ?? 'Conversation not found.');
  const isBlocked = found.is_open === 0;
  if (options.blocks && isBlocked) throw unavailable();
  return { id, partnerId: found.partner_id, isBlocked };
}

export interface OwnMessage {
  id: string;
  conversation_id: string;
  sender_id: string;
  created_at: number;
  deleted_at: number | null;
}

/** Finds a message in the given conversation, or else in any of the user's conversations. Throws 404 if there is none. */
export async function findMessage(db: DatabaseBinding, id: string, userId: string, conversationId?: string): Promise<OwnMessage> {
  const message = await db
    .prepare(
      `SELECT m.id, m.conversation_id, m.sender_id, m.created_at, m.deleted_at FROM direct_messages m
       JOIN conversations c ON c.id = m.conversation_id WHERE m.id = ?1 AND ?2 IN (c.participant_one_id, c.participant_two_id)`,
    )
    .bind(id, userId)
    .first<OwnMessage>();
  if (!message || (conversationId && message.conversation_id !== conversationId)) throw messagingError(404, 'Message not found.');
  return message;
}

/** The secret that signs tickets. Throws `notConfigured` if the deployment has none. */
export function ticketSecret(env: Pick<RouteEnv, 'JWT_SECRET' | 'ENVIRONMENT'>, notConfigured: HttpError): string {
  try {
    return resolveJwtSecret(env);
  } catch {
    throw notConfigured;
  }
}
