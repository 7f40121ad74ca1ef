// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { blankCreator } from '#/services/blankCreator.ts';
import { actingCreator } from '#/services/state/actingCreator.ts';
import { liveRooms, liveRoomsStore as store } from './liveRoomsStore.ts';
import type { LiveRoom } from './records.ts';
import { cancelSwitch, confirmSwitch, createRoom, joinRoom, openCreateForm, selectRoom, startRoom } from './roomsView.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  liveRooms.reset();
});

const request = (title: string, { host = actingCreator(), isScheduled = false } = {}) =>
  ({ title, topic: 'General', recordingEnabled: true, host, isScheduled }) as const;

function addRoom(...details: Parameters<typeof request>): LiveRoom {
  vi.advanceTimersByTime(1); // the id contains the time
  return store.createRoom(request(...details));
}

test('a scheduled room that is started is live, and no longer upcoming', () => {
  startRoom(addRoom('Night economy', { isScheduled: true }));
  expect(store.getScheduledRooms()).toEqual([]);
  expect(store.getActiveRoom()).toMatchObject({ title: 'Night economy', status: 'live', speakers: [{ role: 'host' }] });
});

const stranger = blankCreator({ id: 'stranger', name: 'Stranger', username: 'stranger' });

test.each<[way: string, prepare: () => LiveRoom | undefined, enter: (room?: LiveRoom) => void]>([
  ['starts a scheduled room', () => addRoom('Next', { isScheduled: true }), (room) => room && startRoom(room)],
  ['creates another room', () => void openCreateForm(), () => createRoom(request('Next'))],
  [
    "joins someone else's room",
    () => addRoom('Next', { host: stranger }),
    (room) => {
      if (room) selectRoom(room);
      joinRoom(false);
    },
  ],
])('a host who %s is asked first, and then ends the current room with its replay', (_, prepare, enter) => {
  const next = prepare();
  const { id } = addRoom('Current');
  enter(next);
  cancelSwitch();
  expect(store.getActiveRoom()).toMatchObject({ id, status: 'live' });
  enter(next);
  vi.advanceTimersByTime(1);
  confirmSwitch();
  expect(store.getActiveRoom()?.title).toBe('Next');
  expect(store.getLiveRooms()).toHaveLength(1);
  expect(store.getReplays()).toMatchObject([{ title: 'Current' }]);
});

test('a listener who joins another room leaves the first', () => {
  const [first, second] = [addRoom('First', { host: stranger }), addRoom('Second', { host: stranger })];
  for (const room of [first, second]) {
    selectRoom(room);
    joinRoom(false);
  }
  expect([first, second].map(({ id }) => store.getRoomById(id)?.listeners.length)).toEqual([0, 1]);
});
