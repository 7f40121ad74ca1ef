import { LazyOverlay } from '#/client/kit/index.ts';
import { RoomOverlays } from '#/client/rooms/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { closeRoomsHub, roomsHub } from '#/services/state/roomsHub.ts';

/** Stays mounted after the hub has closed, because a joined room lives on. */
export function Rooms() {
  const { isOpen, wasOpened } = useStore(roomsHub, (state) => state);
  if (!wasOpened) return null;
  return (
    <LazyOverlay isOpen={isOpen} onCancel={closeRoomsHub}>
      <RoomOverlays />
    </LazyOverlay>
  );
}
