// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { DEMO_ACCOUNT } from '#/services/demo/account.ts';
import { liveRoomsStore } from './liveRoomsStore.ts';
import { startRoom } from './roomsView.ts';

test('a scheduled room that is started is live, and no longer upcoming', () => {
  const request = { title: 'Night economy', topic: 'General', recordingEnabled: true, host: DEMO_ACCOUNT } as const;
  startRoom(liveRoomsStore.createRoom({ ...request, isScheduled: true, scheduledAt: 'Friday' }));
  expect(liveRoomsStore.getScheduledRooms()).toEqual([]);
  expect(liveRoomsStore.getActiveRoom()).toMatchObject({ title: 'Night economy', status: 'live', speakers: [{ role: 'host' }] });
});
