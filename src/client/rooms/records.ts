import type { CreatorProfile } from '#/services/records.ts';

export const ROOM_TOPICS = [
  'Creative Economy',
  'Music & Audio',
  'Tech & Innovation',
  'Film & Media',
  'Visual Arts',
  'Culture & Society',
  'Sports',
  'General',
] as const;
export type RoomTopic = (typeof ROOM_TOPICS)[number];

export type RoomRole = 'host' | 'cohost' | 'speaker' | 'listener';

/** A person's place in a room, or their request to speak. */
export interface RoomParticipant {
  roomId: string;
  /** The real id, also for an anonymous listener. */
  userId: string;
  name: string;
  username: string;
  avatar: string;
  isVerified: boolean;
  role: RoomRole;
  muted: boolean;
  raisedHand?: boolean;
  isAnonymous?: boolean;
  /** Epoch milliseconds, as all times here. */
  joinedAt: number;
}

export interface PinnedMedia {
  creatorName: string;
  title: string;
  caption: string;
}

export interface LiveRoom {
  id: string;
  title: string;
  description?: string;
  topic: RoomTopic;
  hostId: string;
  host: CreatorProfile;
  status: 'live' | 'scheduled' | 'ended';
  /** What the host typed, such as "5 Mar 2026, 7:00 PM". Never parsed. */
  scheduledAt?: string;
  startedAt?: number;
  endedAt?: number;
  recordingEnabled: boolean;
  /** The audience with the host, as the operations count it. Screens show `countListening`. */
  listenerCount: number;
  peakListenerCount: number;
  speakers: RoomParticipant[];
  listeners: RoomParticipant[];
  /** Oldest first, at most one per user. */
  speakerRequests: RoomParticipant[];
  sharedMedia?: PinnedMedia[];
}

export interface RoomReplay extends Pick<LiveRoom, 'title' | 'description' | 'topic' | 'host'> {
  id: string;
  roomId: string;
  /** Such as "5 Mar 2026". */
  recordedDate: string;
  /** Whole minutes, such as "12m". */
  duration: string;
  durationSeconds: number;
  peakListeners: number;
  likesCount: number;
  sharesCount: number;
  commentsCount: number;
  speakers: Pick<RoomParticipant, 'name' | 'username' | 'avatar' | 'isVerified' | 'role'>[];
}

export interface CreateRoomRequest extends Pick<LiveRoom, 'title' | 'description' | 'topic' | 'scheduledAt' | 'recordingEnabled' | 'host'> {
  isScheduled: boolean;
}
