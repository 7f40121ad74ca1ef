import { afterCommit } from '../../../server/afterCommit.ts';
import type { KelumiDatabase } from '../../../server/db.ts';
import type { RoomEvent } from '../../../shared/wire/messages.ts';
import type { RouteEnv } from '../../env.ts';
import type { MemberCall } from '../../memberRoutes.ts';
import type { OwnConversation } from './access.ts';

/** A placeholder, because a Request needs an absolute URL. Rooms are reached through their binding, not the network. */
export const ROOM_ORIGIN = 'https://messaging-room';

export const inboxRoom = (userId: string): string => `inbox_${userId}`;

type Rooms = Pick<RouteEnv, 'MESSAGING_ROOM'>;

/** Only logs a failure, because the change that the event announces is already committed. */
async function publishEvent({ MESSAGING_ROOM: rooms }: Rooms, room: string, event: RoomEvent, warning: string): Promise<void> {
  try {
    await rooms?.get(rooms.idFromName(room)).fetch(
      new Request(`${ROOM_ORIGIN}/publish`, {
        method: 'POST',
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify({ ...event, conversationId: room, emittedAt: Date.now() }),
      }),
    );
  } catch (error) {
    console.warn(warning, error);
  }
}

export const broadcastConversationEvent = (env: Rooms, conversationId: string, event: RoomEvent): Promise<void> =>
  publishEvent(env, conversationId, event, 'Messaging realtime broadcast failed:');

/** Announces a change to an earlier message, unless one participant has blocked the other: their sockets may date from before that. */
export async function broadcastMessageChange(
  { env, userId }: MemberCall,
  { id, isBlocked }: OwnConversation,
  type: 'message:edited' | 'message:deleted' | 'message:reaction',
  messageId: string,
): Promise<void> {
  if (!isBlocked) await broadcastConversationEvent(env, id, { type, messageId, senderId: userId });
}

export const broadcastInboxEvent = (env: Rooms, userId: string, event: RoomEvent): Promise<void> =>
  publishEvent(env, inboxRoom(userId), event, 'Messaging inbox realtime broadcast failed:');

/** Rooms beyond the latest close their sockets with the next event. */
const ROOMS_TO_CHECK = 20;

/** Closes the realtime sockets of a user's sessions that have just ended. */
export async function closeEndedSockets({ env, db }: { env: Rooms; db: KelumiDatabase }, userId: string): Promise<void> {
  const { MESSAGING_ROOM: rooms } = env;
  if (!rooms) return;
  await afterCommit('Closing the sockets of ended sessions', async () => {
    const conversations = await db.list<{ id: string }>(
      'SELECT id FROM conversations WHERE participant_one_id = ?1 OR participant_two_id = ?1 ORDER BY last_message_at DESC LIMIT ?2',
      userId,
      ROOMS_TO_CHECK,
    );
    const names = [inboxRoom(userId), ...conversations.map(({ id }) => id)];
    const check = (name: string) => rooms.get(rooms.idFromName(name)).fetch(new Request(`${ROOM_ORIGIN}/check`, { method: 'POST' }));
    await Promise.all(names.map(check));
  });
}
