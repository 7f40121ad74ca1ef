// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { blankCreator } from '#/services/blankCreator.ts';
import { actingCreator } from '#/services/state/actingCreator.ts';
import { liveRooms, liveRoomsStore as store } from './liveRoomsStore.ts';
import type { LiveRoom } from './records.ts';
import { createRoom, joinRoom, openCreateForm, selectRoom, startRoom } from './roomsView.ts';
import { canManage } from './standing.ts';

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

test("everyone on the device manages a guest's room, and only the host a member's", () => {
  const guest = actingCreator();
  const member = blankCreator({ id: 'member', name: 'Member', username: 'member' });
  const whoManages = (room: LiveRoom) => [guest, member, stranger].filter((user) => canManage(room, user));
  expect(whoManages(addRoom('Open mic', { isScheduled: true }))).toEqual([guest, member, stranger]);
  expect(whoManages(addRoom('Night economy', { isScheduled: true, host: member }))).toEqual([member]);
});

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
])('a host who %s stays in the earlier room, which stays live', (_, prepare, enter) => {
  const next = prepare();
  const { id } = addRoom('Current');
  vi.advanceTimersByTime(1);
  enter(next);
  expect(store.getActiveRoom()?.title).toBe('Next');
  expect(store.getRoomById(id)).toMatchObject({ status: 'live', speakers: [{ role: 'host', muted: false }] });
});
