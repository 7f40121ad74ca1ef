// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setIdentity } from '#/services/accountScope.ts';
import type { CreatorProfile } from '#/services/records.ts';
import { liveRooms, liveRoomsStore as store } from './liveRoomsStore.ts';
import type { LiveRoom, RoomParticipant } from './records.ts';

/**
 * The display name is the id in capitals, so person('ada') appears as ADA in the expected room
 * texts.
 */
const person = (id: string): CreatorProfile => ({
  id,
  name: id.toUpperCase(),
  username: id,
  avatar: `/${id}.jpg`,
  isVerified: true,
  location: '',
  bio: '',
  followers: '0',
  totalTipped: 0,
});
const host = person('host');
const ada = person('ada');
const obi = person('obi');

/**
 * Midnight in the local time zone, so that "today" and "tomorrow" give 1 and 2 January wherever
 * the tests run.
 */
const NOW = new Date(2030, 0, 1).getTime();

// The fake timers also replace Date, so ids and join times stand still until a test advances the
// clock.
beforeEach(() => void vi.useFakeTimers({ now: NOW }));
// The store belongs to the module and is shared by the tests here. Clearing localStorage does not
// empty the rooms in memory, so the store needs its own reset.
afterEach(() => {
  vi.useRealTimers();
  setIdentity('', '');
  localStorage.clear();
  liveRooms.reset();
});

/**
 * Without changes the room is live and recorded, with the host in it. The changes are spread last,
 * so they override these defaults.
 */
const createRoom = (changes = {}) =>
  store.createRoom({ title: 'Night economy', topic: 'General', isScheduled: false, recordingEnabled: true, host, ...changes });

/** Makes any change of an existing record throw. */
function freeze<Value>(value: Value): Value {
  // The object is frozen before its values are visited, and frozen objects are skipped, so records
  // shared between states are walked once and a cycle would end.
  if (value && typeof value === 'object' && !Object.isFrozen(value)) Object.values(Object.freeze(value)).forEach(freeze);
  return value;
}

/**
 * Names only what differs from a muted listener: the host with an open microphone reads "HOST host
 * on air", a listener who asks to speak "ADA ✋", and a silent listener just "OBI".
 */
const describeEntry = ({ name, role, muted, raisedHand }: RoomParticipant) =>
  [name, role !== 'listener' && role, !muted && 'on air', raisedHand && '✋'].filter(Boolean).join(' ');

/**
 * The order is speakers, listeners, requests and count, with "-" for an empty list. The starting
 * room reads "HOST host on air | ADA, OBI | - | 3".
 */
function describeRoom({ speakers, listeners, speakerRequests, listenerCount }: LiveRoom): string {
  const lists = [speakers, listeners, speakerRequests].map((entries) => entries.map(describeEntry).join(', ') || '-');
  return [...lists, listenerCount].join(' | ');
}

const ALONE = 'HOST host on air';

// The operations start in a room where Ada and Obi listen to the host.
test.each<[name: string, operations: (id: string) => void, room: string, notifications: number]>([
  ['joining twice adds no entry', (id) => store.joinRoom(id, ada), `${ALONE} | ADA, OBI | - | 3`, 1],
  ['a listener leaves', (id) => store.leaveRoom(id, 'ada'), `${ALONE} | OBI | - | 2`, 1],
  ['a hand goes up', (id) => store.requestToSpeak(id, ada), `${ALONE} | ADA ✋, OBI | ADA ✋ | 3`, 1],
  ['a second request withdraws the first', (id) => [1, 2].map(() => store.requestToSpeak(id, ada)), `${ALONE} | ADA, OBI | - | 3`, 2],
  ['a hand is lowered', (id) => [store.requestToSpeak(id, ada), store.cancelSpeakRequest(id, 'ada')], `${ALONE} | ADA, OBI | - | 3`, 2],
  [
    'a rejected hand stays up',
    (id) => [store.requestToSpeak(id, ada), store.rejectSpeaker(id, 'ada')],
    `${ALONE} | ADA ✋, OBI | - | 3`,
    2,
  ],
  [
    'an approved speaker starts muted',
    (id) => [store.requestToSpeak(id, ada), store.approveSpeaker(id, 'ada')],
    `${ALONE}, ADA speaker | OBI | - | 2`,
    2,
  ],
  ['a listener is invited without asking', (id) => store.approveSpeaker(id, 'obi'), `${ALONE}, OBI speaker | ADA | - | 2`, 1],
  ['a stranger cannot be approved', (id) => store.approveSpeaker(id, 'eve'), `${ALONE} | ADA, OBI | - | 3`, 0],
  [
    'a speaker is muted',
    (id) => [store.approveSpeaker(id, 'ada'), store.toggleMic(id, 'ada'), store.muteSpeaker(id, 'ada')],
    `${ALONE}, ADA speaker | OBI | - | 2`,
    3,
  ],
  [
    'a co-host who goes back to listening loses the role',
    (id) => [store.approveSpeaker(id, 'ada'), store.assignCoHost(id, 'ada'), store.moveSpeakerToListener(id, 'ada')],
    `${ALONE} | OBI, ADA | - | 3`,
    3,
  ],
  [
    'moderation spares the host',
    (id) => [store.muteSpeaker(id, 'host'), store.assignCoHost(id, 'host'), store.moveSpeakerToListener(id, 'host')],
    `${ALONE} | ADA, OBI | - | 3`,
    0,
  ],
  ['a removal keeps the count', (id) => [store.requestToSpeak(id, ada), store.removeParticipant(id, 'ada')], `${ALONE} | OBI | - | 3`, 2],
  ['the host leaves a live room', (id) => store.leaveRoom(id, 'host'), '- | ADA, OBI | - | 3', 1],
  [
    'a returning host is the first speaker again, muted',
    (id) => [store.approveSpeaker(id, 'ada'), store.leaveRoom(id, 'host'), store.joinRoom(id, host)],
    'HOST host, ADA speaker | OBI | - | 2',
    3,
  ],
  ['a host who joins anonymously stays the host', (id) => store.joinRoom(id, host, true), `${ALONE} | ADA, OBI | - | 3`, 1],
  [
    'a visible listener who joins anonymously gives up the visible entry and the request',
    (id) => [store.requestToSpeak(id, ada), store.joinRoom(id, ada, true)],
    `${ALONE} | OBI, Anonymous Listener | - | 3`,
    2,
  ],
  [
    'an anonymous listener is not exposed by joining again',
    (id) => [store.joinRoom(id, person('eve'), true), store.joinRoom(id, person('eve'))],
    `${ALONE} | ADA, OBI, Anonymous Listener | - | 4`,
    2,
  ],
])('%s', (_, operations, expected, notifications) => {
  // The host counts as 1 and the two joins bring the count to 3, which is where the operations of
  // a row begin.
  const { id } = createRoom();
  store.joinRoom(id, ada);
  store.joinRoom(id, obi);
  freeze(liveRooms.get());
  // Freezing at each notification covers the states between the steps too, so a second operation
  // that changed a record in place would also throw.
  const listener = vi.fn(() => void freeze(liveRooms.get()));
  // Subscribing after the setup keeps the creation and the two joins out of the expected number of
  // notifications.
  const unsubscribe = store.subscribe(listener);
  operations(id);
  unsubscribe();
  const room = store.getRoomById(id) as LiveRoom;
  expect(describeRoom(room)).toBe(expected);
  expect(listener).toHaveBeenCalledTimes(notifications);
  expect(room).toMatchObject({ status: 'live', peakListenerCount: 1 });
});

test('an anonymous entry shows nothing of its user', () => {
  const { id } = createRoom();
  const room = store.joinRoom(id, ada, true);
  const anonymous = { name: 'Anonymous Listener', username: 'anonymous', avatar: '', isVerified: false, isAnonymous: true };
  // The userId remains, because the store finds entries by it; the fields meant for display are
  // the ones replaced. joinedAt equals NOW because the clock has not moved.
  expect(room?.listeners).toEqual([{ roomId: id, userId: 'ada', role: 'listener', muted: true, joinedAt: NOW, ...anonymous }]);
});

// Minutes and seconds are rounded separately from the same length: 89,499 ms is 1.49 minutes and
// 89.499 seconds, hence "1m" and 89, while 12.5 minutes rounds up to "13m" beside 750 seconds.
test.each([
  [0, '0m', 0],
  [42_000, '1m', 42],
  [89_499, '1m', 89],
  [12.5 * 60_000, '13m', 750],
])('a recorded room that lasted %i ms leaves a replay', (length, duration, durationSeconds) => {
  const { id } = createRoom();
  store.joinRoom(id, ada);
  vi.advanceTimersByTime(length);
  store.endRoom(id);
  expect(store.getActiveRoom()).toBeUndefined();
  expect(store.getLiveRooms()).toEqual([]);
  // Ada only listened, so the host is the one speaker in the replay.
  expect(store.getReplays()).toMatchObject([
    {
      id: `replay_${id}_${NOW + length}`,
      duration,
      durationSeconds,
      peakListeners: 1,
      likesCount: 1,
      speakers: [{ name: 'HOST', role: 'host' }],
    },
  ]);
});

test('a scheduled room has nobody in it and does not become the active room; without recording it leaves no replay', () => {
  const live = createRoom();
  // Room ids are made from the current time, so without this step both rooms would have the same
  // id.
  vi.advanceTimersByTime(1);
  const scheduled = createRoom({ isScheduled: true, scheduledAt: '', recordingEnabled: false });
  expect(scheduled).toMatchObject({ status: 'scheduled', speakers: [], listenerCount: 0, peakListenerCount: 0, startedAt: undefined });
  expect(store.getScheduledRooms()).toEqual([scheduled]);
  store.endRoom(scheduled.id);
  expect(store.getReplays()).toEqual([]);
  // toBe compares identity: ending one room must leave the record of the other untouched, not
  // merely equal.
  expect(store.getActiveRoom()).toBe(live);
});

test('an account switch leaves the active room, but keeps the rooms and the requests in them', () => {
  setIdentity('host', '');
  const { id } = createRoom();
  setIdentity('ada', '');
  expect(store.getActiveRoom()).toBeUndefined();
  store.joinRoom(id, ada);
  store.requestToSpeak(id, ada);
  setIdentity('host', '');
  // The switch cleared the active room, and coming back to the first account does not restore it.
  // The host has to join again.
  expect(store.getActiveRoom()).toBeUndefined();
  // The host's entry was still in the room, so joining returns it as it was, with the microphone
  // on, and adds nobody to the count of 2.
  expect(describeRoom(store.joinRoom(id, host) as LiveRoom)).toBe(`${ALONE} | ADA ✋ | ADA ✋ | 2`);
});

test('scheduled rooms and replays outlive the page, in one list for all accounts of the device', async () => {
  const { id } = createRoom();
  store.endRoom(id);
  vi.advanceTimersByTime(1);
  const scheduled = createRoom({ isScheduled: true, scheduledAt: 'Tomorrow, 7:00 PM' });
  const replays = store.getReplays();
  setIdentity('ada', '');
  expect([store.getScheduledRooms(), store.getReplays()]).toEqual([[scheduled], replays]);

  // Earlier versions stored a list for each account.
  const earlier = { scheduled: [{ ...scheduled, id: 'room_1' }], replays: [] };
  // The id ends with 1, a far earlier time than that of the other scheduled room, so the merged
  // list must place this one second.
  localStorage.setItem('kelumi_rooms:obi', JSON.stringify(earlier));
  // This key shares the prefix but holds no room lists. It must add nothing to the merge and still
  // be gone afterwards.
  localStorage.setItem('kelumi_rooms:owner', 'ada');
  // Importing again after the reset runs the module's startup code afresh, as a reload would. The
  // first store stays alive beside it and plays the other tab.
  vi.resetModules();
  const { liveRoomsStore: reloaded } = await import('./liveRoomsStore.ts');
  expect([reloaded.getScheduledRooms(), reloaded.getReplays()]).toEqual([[scheduled, ...earlier.scheduled], replays]);
  expect(Object.keys(localStorage)).toEqual(['kelumi_rooms']);

  for (const kept of [...reloaded.getScheduledRooms(), ...replays]) reloaded.deleteKept(kept.id);
  // The other tab follows.
  window.dispatchEvent(new StorageEvent('storage', { key: 'kelumi_rooms' }));
  // The deletions went through the reloaded store, so the first one can only know of them by
  // reading storage again on the event.
  expect([store.getScheduledRooms(), store.getReplays()]).toEqual([[], []]);
});

// Only a leading "today" or "tomorrow" is replaced, in either case of letters, and the rest of the
// text stays. The last row has the word further in, so it is unchanged.
test.each([
  ['Tomorrow, 7:00 PM', '2 Jan 2030, 7:00 PM'],
  ['today at 8', '1 Jan 2030 at 8'],
  ['The day after tomorrow at 8', 'The day after tomorrow at 8'],
])('a room scheduled for "%s" is kept as "%s"', (scheduledAt, kept) => {
  expect(createRoom({ isScheduled: true, scheduledAt }).scheduledAt).toBe(kept);
});
