// @vitest-environment happy-dom
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { expect, test } from 'vitest';
import { DEMO_ACCOUNT } from '#/services/demo/account.ts';
import { useStore } from '#/services/lib/index.ts';
import { liveRooms, liveRoomsStore as store } from '../liveRoomsStore.ts';
import { getStanding } from '../standing.ts';
import { People } from './People.tsx';

/**
 * The demo account acts as both the host and the viewer, so the Remove buttons are rendered for
 * the listeners but not for the host's own tile.
 */
const host = DEMO_ACCOUNT;

/**
 * Reads the active room from the store, so a removal renders the list again as it does in the app.
 */
function Room() {
  const room = useStore(liveRooms, store.getActiveRoom);
  return room && <People room={room} standing={getStanding(room, host)} user={host} onChoose={() => {}} />;
}

test('a double click on "Remove" spares the person who moves into the place', () => {
  const { id } = store.createRoom({ title: 'Night economy', topic: 'General', isScheduled: false, recordingEnabled: false, host });
  // Two listeners with different ids, of whom Ada comes first in the list.
  for (const name of ['Ada', 'Obi']) store.joinRoom(id, { ...host, id: name, name, username: name });
  const container = document.body.appendChild(document.createElement('div'));
  flushSync(() => createRoot(container).render(<Room />));
  // Looks the button up again on each call. flushSync has the page updated before it returns, so
  // the second call finds Obi's button where Ada's was, as a quick second click would.
  const removeFirst = () => flushSync(() => container.querySelector<HTMLElement>('[title="Remove from room"]')?.click());
  removeFirst();
  removeFirst();
  // The first click removes Ada, and the second must have no effect although it lands on a working
  // button.
  expect(store.getRoomById(id)?.listeners.map(({ name }) => name)).toEqual(['Obi']);
  expect(container.textContent).toContain('Listeners (1)');
});
