import { DEMO_ACCOUNT } from '#/services/demo/account.ts';
import type { CreatorProfile } from '#/services/records.ts';
import type { LiveRoom, RoomParticipant, RoomReplay } from './records.ts';

export const ROLE_LABELS = { host: 'Host', cohost: 'Co-host', speaker: 'Speaker', listener: 'Listener' };

/** What the user is and may do in a room. Users are recognised by id or handle. */
export function getStanding({ hostId, host, speakers, listeners, speakerRequests }: LiveRoom, user: CreatorProfile) {
  const isUser = (entry: RoomParticipant) => entry.userId === user.id || (!entry.isAnonymous && entry.username === user.username);
  const speaker = speakers.find(isUser);
  const listener = listeners.find(isUser);
  const isHost = hostId === user.id || host.username === user.username;
  return {
    isHost,
    canModerate: isHost || speaker?.role === 'cohost',
    isSpeaker: speaker !== undefined,
    isMuted: speaker?.muted ?? true,
    isAnonymous: Boolean((speaker ?? listener)?.isAnonymous),
    isHandRaised: speakerRequests.some(isUser) || Boolean(listener?.raisedHand),
    /** Only one person at a time shows as speaking: the user, or else the first whose microphone is on. */
    speakingId: (speaker?.muted === false ? speaker : speakers.find(({ muted }) => !muted))?.userId,
  };
}

/** Whether the user may start or delete a scheduled room, or delete a replay. A guest's belongs to everyone on this device. */
export const canManage = ({ host }: LiveRoom | RoomReplay, user: CreatorProfile): boolean => [user.id, DEMO_ACCOUNT.id].includes(host.id);

/** The figure before " listening", which counts the host. Unlike `listenerCount`, it falls when someone is removed. */
export const countListening = ({ speakers, listeners }: LiveRoom): number =>
  listeners.length + speakers.filter(({ role }) => role === 'host').length;

export type Standing = ReturnType<typeof getStanding>;

export const hasRaisedHand = ({ speakerRequests }: LiveRoom, { raisedHand, userId }: RoomParticipant): boolean =>
  raisedHand || speakerRequests.some((request) => request.userId === userId);
