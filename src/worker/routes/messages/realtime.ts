/*
 * Issues short-lived tickets for a conversation or for the user's own inbox, and exchanges them
 * for a WebSocket connection to the matching room. A ticket names the user, the session and the
 * room, so `connect` can check all three again without a session header. Typing signals arrive
 * over plain HTTP and are broadcast to the conversation's room.
 */
import { signJwt, verifyJwt } from '../../../server/crypto.ts';
import { asText } from '../../../server/values.ts';
import type { RealtimeTicket } from '../../../shared/wire/messages.ts';
import type { MemberCall } from '../../memberRoutes.ts';
import { type Call, HttpError, readObject } from '../../router.ts';
import { resolveJwtSecret } from '../../session.ts';
import { successResponse } from '../../utils.ts';
import { isSafeId, messagingError, ownsConversation, requireSafeId, ticketSecret } from './access.ts';
import { broadcastConversationEvent, inboxRoom, ROOM_ORIGIN } from './events.ts';

const TICKET_SECONDS = 60;
const CONVERSATION_TICKET = 'kelumi_message_realtime';
const INBOX_TICKET = 'kelumi_message_inbox_realtime';

async function issueTicket({ env, userId, sessionId }: MemberCall, typ: string, room: string): Promise<Response> {
  const iat = Math.floor(Date.now() / 1000);
  // `conversationId` holds the room's name for both kinds of ticket, and `typ` tells them apart.
  // Times are in seconds: a ticket issued at 1,000 expires at 1,060.
  const claims = { typ, sub: userId, sid: sessionId, conversationId: room, iat, exp: iat + TICKET_SECONDS };
  const ticket = await signJwt(claims, resolveJwtSecret(env));
  return successResponse({ ticket, expiresIn: TICKET_SECONDS } satisfies RealtimeTicket);
}

const readConversationId = (body: Record<string, unknown> | null) => requireSafeId(body?.conversationId, 'Choose a valid conversation.');

/** Blocks are not checked here, but when the socket connects. */
export async function issueConversationTicket(call: MemberCall): Promise<Response> {
  const id = readConversationId(await readObject(call.request));
  await ownsConversation(call.db.db, id, call.userId, { blocks: false });
  return issueTicket(call, CONVERSATION_TICKET, id);
}

/**
 * The room is derived from the caller's own id, so there is no input to validate and no ownership
 * to check.
 */
export const issueInboxTicket = (call: MemberCall): Promise<Response> => issueTicket(call, INBOX_TICKET, inboxRoom(call.userId));

export async function signalTyping({ request, env, db, userId }: MemberCall): Promise<Response> {
  const body = await readObject(request);
  const { id } = await ownsConversation(db.db, readConversationId(body), userId, { blocks: true });
  // Anything but the boolean `true` counts as a stop, including a missing value.
  await broadcastConversationEvent(env, id, { type: body?.typing === true ? 'typing:start' : 'typing:stop', senderId: userId });
  return successResponse({ delivered: true });
}

/** Forwards a WebSocket upgrade to its room. Browsers cannot set headers on it, so a ticket in the URL replaces the session. */
export async function connect({ request, url, env, db }: Call): Promise<Response> {
  if (request.method !== 'GET' || request.headers.get('Upgrade')?.toLowerCase() !== 'websocket')
    throw messagingError(426, 'WebSocket upgrade required.');
  const notConfigured = new HttpError(503, 'REALTIME_UNAVAILABLE', 'Real-time messaging is not configured.');
  const rooms = env.MESSAGING_ROOM;
  if (!rooms) throw notConfigured;

  const claims = await verifyJwt(url.searchParams.get('ticket') ?? '', ticketSecret(env, notConfigured));
  const { typ, sub } = claims ?? {};
  const room = asText(claims?.conversationId);
  const invalid = messagingError(401, 'Invalid or expired real-time ticket.');
  const sessionId = asText(claims?.sid);
  // The signature alone is not enough: the session must still be live, so signing out ends a
  // ticket before its minute is over.
  if (!isSafeId(sub) || (await db.listLiveSessionIds([sessionId])).length === 0) throw invalid;
  if (typ === INBOX_TICKET) {
    if (room !== inboxRoom(sub)) throw messagingError(401, 'Invalid inbox real-time ticket.');
  } else {
    if (typ !== CONVERSATION_TICKET || !isSafeId(room)) throw invalid;
    // Ownership is checked again because a block may have been set since the ticket was issued.
    await ownsConversation(db.db, room, sub, { blocks: true });
  }
  // The room gets a new request with the checked ids, so the ticket itself is not passed on.
  const roomUrl = `${ROOM_ORIGIN}/connect?${new URLSearchParams({ conversationId: room, userId: sub, sessionId })}`;
  return rooms.get(rooms.idFromName(room)).fetch(new Request(roomUrl, { headers: { Upgrade: 'websocket' } }));
}
