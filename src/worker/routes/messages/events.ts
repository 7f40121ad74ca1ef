import type { RoomEvent } from '../../../shared/wire/messages.ts';
import type { RouteEnv } from '../../env.ts';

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

export const broadcastInboxEvent = (env: Rooms, userId: string, event: RoomEvent): Promise<void> =>
  publishEvent(env, inboxRoom(userId), event, 'Messaging inbox realtime broadcast failed:');
