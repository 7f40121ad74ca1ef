/*
 * Keeps the device's rooms in one in-memory store and offers the operations on them. Most
 * operations go through update, which finds a room by id, lets a function work out the changed
 * fields and puts a new record in its place, so existing records are not modified. Scheduled rooms
 * and replays are also written to storage, after the state has changed, and are read back at
 * startup and when another tab writes them. A request to speak is an entry of its own beside the
 * one among the listeners, so operations on requests have to consider both lists.
 */
import { onAccountChange } from '#/services/accountScope.ts';
import { createStore, formatDate, notify } from '#/services/lib/index.ts';
import type { CreatorProfile } from '#/services/records.ts';
import { KEPT_ROOMS_KEY, keptRooms, mergeAccountLists, withDate } from './keptRooms.ts';
import type { CreateRoomRequest, LiveRoom, RoomParticipant, RoomReplay, RoomRole } from './records.ts';

interface LiveRoomsState {
  /** Newest first, including scheduled and ended rooms. */
  rooms: readonly LiveRoom[];
  /** Newest first. */
  replays: readonly RoomReplay[];
  /** The room that the user is in. */
  activeRoomId: string | null;
}

/** The rooms of this device. A live room ends with the page, and no sound is captured, sent or played. */
export const liveRooms = createStore<LiveRoomsState>({ rooms: [], replays: [], activeRoomId: null });

const isUpcoming = ({ status }: LiveRoom) => status === 'scheduled';

/**
 * Storage decides which scheduled rooms and replays exist, so both are replaced. Live and ended
 * rooms are not stored and have to be carried over from memory.
 */
function readKept(): void {
  const { scheduled, replays } = keptRooms.read();
  liveRooms.set(({ rooms }) => ({ rooms: [...scheduled, ...rooms.filter((room) => !isUpcoming(room))], replays }));
}

// Has to run before readKept, which would otherwise load the list without the merged entries.
mergeAccountLists();
readKept();
// The rooms stay, with everyone in them, so that the accounts of one device can meet.
onAccountChange(() => liveRooms.set({ activeRoomId: null }));
// Another tab changed them.
window.addEventListener('storage', ({ key }) => key === KEPT_ROOMS_KEY && readKept());

/**
 * Writes what the state holds now, so callers must set the state first.
 */
function keep(): void {
  const { rooms, replays } = liveRooms.get();
  if (keptRooms.write({ scheduled: rooms.filter(isUpcoming), replays })) return;
  notify('Storage on this device is full or blocked, so your rooms will be gone after a reload.', 'error');
}

const isOf = (userId: string) => (entry: RoomParticipant) => entry.userId === userId;
const without = (entries: RoomParticipant[], userId: string) => entries.filter((entry) => entry.userId !== userId);
const withChange = (entries: RoomParticipant[], userId: string, change: Partial<RoomParticipant>) =>
  entries.map((entry) => (entry.userId === userId ? { ...entry, ...change } : entry));
const oneFewer = (count: number) => Math.max(0, count - 1);

/**
 * Entries start muted; createRoom opens the microphone of the host itself. It also passes its own
 * time, so that the room's id, start and first entry share one instant.
 */
const createEntry = (roomId: string, user: CreatorProfile, role: RoomRole, now = Date.now()): RoomParticipant => ({
  roomId,
  userId: user.id,
  name: user.name,
  username: user.username,
  avatar: user.avatar,
  isVerified: user.isVerified,
  role,
  muted: true,
  joinedAt: now,
});

const ANONYMOUS = { name: 'Anonymous Listener', username: 'anonymous', avatar: '', isVerified: false };

/**
 * Returns the lists without touching listenerCount, so the caller decides about it: leave lowers
 * it for a listener, while removeParticipant keeps it.
 */
const withoutUser = ({ speakers, listeners, speakerRequests }: LiveRoom, userId: string) => ({
  speakers: without(speakers, userId),
  listeners: without(listeners, userId),
  speakerRequests: without(speakerRequests, userId),
});

function leave(room: LiveRoom, userId: string): LiveRoom {
  // Only someone among the listeners lowers the count. With a host and two listeners it is 3: a
  // listener who leaves makes it 2, but the host leaving keeps it at 3.
  const listenerCount = room.listeners.some(isOf(userId)) ? oneFewer(room.listenerCount) : room.listenerCount;
  return { ...room, ...withoutUser(room, userId), listenerCount };
}

function join(room: LiveRoom, user: CreatorProfile, wantsAnonymity: boolean): LiveRoom {
  const isHost = user.id === room.hostId;
  // The host cannot be anonymous, so a wish for it is ignored.
  const isAnonymous = wantsAnonymity && !isHost;
  const present = [...room.speakers, ...room.listeners].find(isOf(user.id));
  // Someone already anonymous stays so, and a visible user who joins visibly again changes
  // nothing. Returning the room instead of undefined matters: update then still makes it the
  // active room.
  if (present && (present.isAnonymous || !isAnonymous)) return room;
  // A user who is visible in the room and now wants to be anonymous gives up the visible place.
  const { speakers, listeners, listenerCount, ...rest } = leave(room, user.id);
  if (isHost) {
    // The count never dropped when the host left.
    return { ...rest, speakers: [createEntry(room.id, user, 'host'), ...speakers], listeners, listenerCount };
  }
  const entry = { ...createEntry(room.id, user, 'listener'), ...(isAnonymous && ANONYMOUS), isAnonymous };
  // For a listener who turns anonymous, leave has already taken one off, so a count of 3 goes to 2
  // and back to 3.
  return { ...rest, speakers, listeners: [...listeners, entry], listenerCount: listenerCount + 1 };
}

function createReplay(room: LiveRoom, endedAt: number): RoomReplay {
  // A room that never started takes its end as its start, which gives a length of 0 instead of
  // NaN.
  const { id, title, description, topic, host, startedAt = endedAt, peakListenerCount, listenerCount } = room;
  const seconds = (endedAt - startedAt) / 1000;
  return {
    id: `replay_${id}_${endedAt}`,
    roomId: id,
    title,
    description,
    topic,
    host,
    recordedDate: formatDate(endedAt),
    duration: `${Math.round(seconds / 60)}m`,
    durationSeconds: Math.round(seconds),
    peakListeners: peakListenerCount || listenerCount,
    likesCount: 1,
    sharesCount: 0,
    commentsCount: 0,
    speakers: room.speakers.map(({ name, username, avatar, isVerified, role }) => ({ name, username, avatar, isVerified, role })),
  };
}

const getRoomById = (roomId: string): LiveRoom | undefined => liveRooms.get().rooms.find(({ id }) => id === roomId);

/** Replaces the room's record. `change` returns undefined when there is nothing to do, and then nobody is notified. */
function update(
  roomId: string,
  change: (room: LiveRoom) => Partial<LiveRoom> | undefined,
  rest: Partial<LiveRoomsState> = {},
): LiveRoom | undefined {
  const room = getRoomById(roomId);
  // No room and no change both end here with undefined, and then `rest` is not applied either.
  // Callers that need it regardless must set it themselves.
  const changes = room && change(room);
  if (!changes) return undefined;
  const changed = { ...room, ...changes };
  // The room and `rest` go into a single set, so subscribers do not see one without the other.
  liveRooms.set(({ rooms }) => ({ rooms: rooms.map((other) => (other === room ? changed : other)), ...rest }));
  return changed;
}

/** Changes the entry of a speaker, unless it is the host's. */
function updateGuestSpeaker(roomId: string, userId: string, change: Partial<RoomParticipant>): void {
  update(roomId, ({ speakers }) => {
    const speaker = speakers.find(isOf(userId));
    return speaker && speaker.role !== 'host' ? { speakers: withChange(speakers, userId, change) } : undefined;
  });
}

/**
 * A request shows in two places, the list of requests and the listener's raised hand, and both are
 * cleared here.
 */
const withoutRequest = ({ speakerRequests, listeners }: LiveRoom, userId: string) => ({
  speakerRequests: without(speakerRequests, userId),
  listeners: withChange(listeners, userId, { raisedHand: false }),
});

/**
 * Gives a fresh object, to which endRoom adds the replays. The empty one leaves the active room as
 * it is when the user is in another room.
 */
const closingView = (roomId: string): Partial<LiveRoomsState> => (liveRooms.get().activeRoomId === roomId ? { activeRoomId: null } : {});

function createRoom({ isScheduled, ...request }: CreateRoomRequest): LiveRoom {
  const now = Date.now();
  // The time at the end is also what the merge of stored lists sorts by.
  const id = `room_${now}`;
  const room: LiveRoom = {
    ...request,
    id,
    hostId: request.host.id,
    status: isScheduled ? 'scheduled' : 'live',
    scheduledAt: request.scheduledAt && withDate(request.scheduledAt, now),
    startedAt: isScheduled ? undefined : now,
    listenerCount: isScheduled ? 0 : 1,
    peakListenerCount: isScheduled ? 0 : 1,
    speakers: isScheduled ? [] : [{ ...createEntry(id, request.host, 'host', now), muted: false }],
    listeners: [],
    speakerRequests: [],
  };
  // A live room becomes the active one at once; a scheduled room leaves the user where they are.
  liveRooms.set(({ rooms, activeRoomId }) => ({ rooms: [room, ...rooms], activeRoomId: isScheduled ? activeRoomId : id }));
  if (isScheduled) keep();
  return room;
}

/** Returns whether the microphone is now on. */
function toggleMicrophone(roomId: string, userId: string): boolean {
  // Unlike updateGuestSpeaker, this also works on the host's entry. For an unknown room or someone
  // who is not a speaker nothing changes and the result is false.
  const room = update(roomId, ({ speakers }) => {
    const speaker = speakers.find(isOf(userId));
    return speaker && { speakers: withChange(speakers, userId, { muted: !speaker.muted }) };
  });
  return room?.speakers.some((speaker) => speaker.userId === userId && !speaker.muted) ?? false;
}

/** Makes a speaker of someone who asked to speak, or invites a listener who did not. */
function approveSpeaker(roomId: string, userId: string): void {
  update(roomId, ({ speakers, listeners, speakerRequests, listenerCount }) => {
    // The request comes first, so someone who asked without being among the listeners can be
    // approved too. A user in neither list yields undefined, and nothing changes.
    const entry = speakerRequests.find(isOf(userId)) ?? listeners.find(isOf(userId));
    return (
      entry && {
        speakers: [...speakers, { ...entry, role: 'speaker', muted: true, raisedHand: false }],
        listeners: without(listeners, userId),
        speakerRequests: without(speakerRequests, userId),
        listenerCount: oneFewer(listenerCount),
      }
    );
  });
}

function rejectSpeaker(roomId: string, userId: string): void {
  // Only the request goes. The listener's raisedHand stays set, unlike in withoutRequest.
  update(roomId, ({ speakerRequests }) => ({ speakerRequests: without(speakerRequests, userId) }));
}

const muteParticipant = (roomId: string, userId: string): void => updateGuestSpeaker(roomId, userId, { muted: true });

/** The rooms and what can happen in them. It does not check who calls: the screens offer moderation to hosts and co-hosts only. */
export const liveRoomsStore = {
  getRooms: () => liveRooms.get().rooms,
  getLiveRooms: () => liveRooms.get().rooms.filter(({ status }) => status === 'live'),
  getScheduledRooms: () => liveRooms.get().rooms.filter(isUpcoming),
  getReplays: () => liveRooms.get().replays,
  getRoomById,
  getActiveRoom: () => getRoomById(liveRooms.get().activeRoomId ?? ''),

  subscribe: (callback: () => void) => liveRooms.subscribe(callback),
  notify: () => liveRooms.set({}),

  createRoom,
  joinRoom: (roomId: string, user: CreatorProfile, anonymous = false): LiveRoom | undefined =>
    update(roomId, (room) => join(room, user, anonymous), { activeRoomId: roomId }),
  leaveRoom(roomId: string, userId: string): void {
    const rest = closingView(roomId);
    // If the room is gone, update applies nothing, so the active room is cleared separately.
    if (!update(roomId, (room) => leave(room, userId), rest)) liveRooms.set(rest);
  },
  endRoom(roomId: string): void {
    const now = Date.now();
    const room = getRoomById(roomId);
    const rest = closingView(roomId);
    // The replay is built from the record as it was before the end, and lists those who are
    // speakers at that moment.
    if (room?.recordingEnabled) rest.replays = [createReplay(room, now), ...liveRooms.get().replays];
    if (!update(roomId, () => ({ status: 'ended', endedAt: now }), rest)) liveRooms.set(rest);
    // `room` is still the old record, so its former status tells whether a scheduled room has to
    // leave storage. A live room without a recording has nothing stored to change.
    if (rest.replays || (room && isUpcoming(room))) keep();
  },
  /** Deletes a scheduled room or a replay. */
  deleteKept(id: string): void {
    const isOther = (entry: { id: string }) => entry.id !== id;
    liveRooms.set(({ rooms, replays }) => ({ rooms: rooms.filter(isOther), replays: replays.filter(isOther) }));
    keep();
  },

  toggleMicrophone,
  /** Makes a request to speak, or withdraws the user's pending one. Returns false when there is no such room. */
  requestToSpeak(roomId: string, user: CreatorProfile): boolean {
    const room = update(roomId, (current) => {
      const { speakerRequests, listeners } = current;
      // A pending request turns the call into a withdrawal, which also returns true because the
      // room exists.
      if (speakerRequests.some(isOf(user.id))) return withoutRequest(current, user.id);
      const request = { ...createEntry(roomId, user, 'listener'), raisedHand: true };
      return { speakerRequests: [...speakerRequests, request], listeners: withChange(listeners, user.id, { raisedHand: true }) };
    });
    return room !== undefined;
  },
  cancelSpeakRequest(roomId: string, userId: string): void {
    update(roomId, (room) => withoutRequest(room, userId));
  },

  approveSpeaker,
  rejectSpeaker,
  muteParticipant,
  moveSpeakerToListener(roomId: string, userId: string): void {
    update(roomId, ({ speakers, listeners, listenerCount }) => {
      const speaker = speakers.find(isOf(userId));
      if (!speaker || speaker.role === 'host') return undefined;
      // Resetting the role takes a co-host's rank away too. The count rises by one here, the
      // reverse of approveSpeaker: 2 becomes 3.
      const listener: RoomParticipant = { ...speaker, role: 'listener', muted: true, raisedHand: false };
      return { speakers: without(speakers, userId), listeners: [...listeners, listener], listenerCount: listenerCount + 1 };
    });
  },
  assignCoHost: (roomId: string, userId: string): void => updateGuestSpeaker(roomId, userId, { role: 'cohost' }),
  removeParticipant(roomId: string, userId: string): void {
    update(roomId, (room) => withoutUser(room, userId));
  },

  // Second names, for callers.
  toggleMic: toggleMicrophone,
  approveSpeakerRequest: approveSpeaker,
  inviteListenerToSpeak: approveSpeaker,
  rejectSpeakerRequest: rejectSpeaker,
  muteSpeaker: muteParticipant,
};
