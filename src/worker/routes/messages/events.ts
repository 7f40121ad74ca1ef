import type { RoomEvent } from '../../../shared/wire/messages.ts';
import type { RouteEnv } from '../../env.ts';

/** Rooms are reached through their binding: this host stands for none on the network. */
export const ROOM_ORIGIN = 'https://messaging-room';

export const inboxRoom = (userId: string): string => `inbox_${userId}`;

type Rooms = Pick<RouteEnv, 'MESSAGING_ROOM'>;

/** Tells everybody in the room. What was stored stands whether or not somebody hears of it. */
async function publishEvent({ MESSAGING_ROOM: rooms }: Rooms, room: string, event: RoomEvent, failure: string): Promise<void> {
  try {
    await rooms?.get(rooms.idFromName(room)).fetch(
      new Request(`${ROOM_ORIGIN}/publish`, {
        method: 'POST',
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify({ ...event, conversationId: room, emittedAt: Date.now() }),
      }),
    );
  } catch (error) {
    console.warn(failure, error);
  }
}

export const broadcastConversationEvent = (env: Rooms, conversationId: string, event: RoomEvent): Promise<void> =>
  publishEvent(env, conversationId, event, 'Messaging realtime broadcast failed:');

export const broadcastInboxEvent = (env: Rooms, userId: string, event: RoomEvent): Promise<void> =>
  publishEvent(env, inboxRoom(userId), event, 'Messaging inbox realtime broadcast failed:');
