import type { DatabaseBinding } from '../../../server/bindings.ts';
import type { RouteEnv } from '../../env.ts';
import { HttpError } from '../../router.ts';
import { resolveJwtSecret } from '../../session.ts';

const CODES: Record<number, string> = { 401: 'UNAUTHORIZED', 403: 'FORBIDDEN', 404: 'NOT_FOUND' };

/** A refusal of the messaging routes: its code follows from its status. */
export const refusal = (status: number, message: string): HttpError => new HttpError(status, CODES[status] ?? 'INVALID_REQUEST', message);

const SAFE_ID = /^[A-Za-z0-9_-]{1,128}$/;

export const isSafeId = (value: unknown): value is string => typeof value === 'string' && SAFE_ID.test(value);

export function requireSafeId(value: unknown, message: string): string {
  if (!isSafeId(value)) throw refusal(400, message);
  return value;
}

export interface OwnConversation {
  id: string;
  partnerId: string;
}

interface Terms {
  /** Whether a block between the two closes it. What people wrote before a block stays theirs to change. */
  blocks: boolean;
  /** Said to those who have no part in it. */
  missing?: string;
}

export const unavailable = () => refusal(403, 'This conversation is unavailable.');

/** The conversation and who else is in it, for one of its two people. */
export async function openConversation(db: DatabaseBinding, id: string, userId: string, terms: Terms): Promise<OwnConversation> {
  const found = await db
    .prepare(
      `SELECT partner_id, EXISTS (SELECT 1 FROM user_blocks
         WHERE (blocker_id = ?2 AND blocked_id = partner_id) OR (blocker_id = partner_id AND blocked_id = ?2)) AS blocked
       FROM (SELECT CASE ?2 WHEN participant_one_id THEN participant_two_id ELSE participant_one_id END AS partner_id
         FROM conversations WHERE id = ?1 AND ?2 IN (participant_one_id, participant_two_id))`,
    )
    .bind(id, userId)
    .first<{ partner_id: string; blocked: number }>();
  if (!found) throw refusal(404, terms.missing ?? 'Conversation not found.');
  if (terms.blocks && found.blocked === 1) throw unavailable();
  return { id, partnerId: found.partner_id };
}

export interface OwnMessage {
  id: string;
  conversation_id: string;
  sender_id: string;
  created_at: number;
  deleted_at: number | null;
}

/** A message of a conversation in which the person takes part: of the given one, or of any. */
export async function findMessage(db: DatabaseBinding, id: string, userId: string, conversationId?: string): Promise<OwnMessage> {
  const message = await db
    .prepare(
      `SELECT m.id, m.conversation_id, m.sender_id, m.created_at, m.deleted_at FROM direct_messages m
       JOIN conversations c ON c.id = m.conversation_id WHERE m.id = ?1 AND ?2 IN (c.participant_one_id, c.participant_two_id)`,
    )
    .bind(id, userId)
    .first<OwnMessage>();
  if (!message || (conversationId && message.conversation_id !== conversationId)) throw refusal(404, 'Message not found.');
  return message;
}

/** The secret of tickets, or the given refusal on a server that may not sign. */
export function ticketSecret(env: Pick<RouteEnv, 'JWT_SECRET' | 'ENVIRONMENT'>, refused: HttpError): string {
  try {
    return resolveJwtSecret(env);
  } catch {
    throw refused;
  }
}
