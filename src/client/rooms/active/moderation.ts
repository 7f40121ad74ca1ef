/*
 * Passes a moderator's action on a participant to the rooms store and then shows a notice with
 * that person's name; the participant's entry supplies both ids, so no room record is needed.
 */
import { notify } from '#/services/lib/index.ts';
import { liveRoomsStore } from '../liveRoomsStore.ts';
import type { RoomParticipant } from '../records.ts';

export function approveInRoom({ roomId, userId, name }: RoomParticipant): void {
  liveRoomsStore.approveSpeaker(roomId, userId);
  notify(`Invited ${name} to speak`);
}

export function muteInRoom({ roomId, userId, name }: RoomParticipant): void {
  liveRoomsStore.muteSpeaker(roomId, userId);
  notify(`Muted ${name}`);
}

/**
 * The store takes the person out of the speakers, listeners and requests together.
 */
export function removeFromRoom({ roomId, userId, name }: RoomParticipant): void {
  liveRoomsStore.removeParticipant(roomId, userId);
  notify(`Removed ${name} from the space`);
}
