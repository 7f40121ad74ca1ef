import { OverlaySlot } from '#/client/kit/index.ts';
import { RoomOverlays } from '#/client/rooms/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { closeRoomsHub, roomsHub } from '#/services/state/roomsHub.ts';

/** Stays mounted after the hub has closed, because a joined room lives on. */
export function Rooms() {
  const isOpen = useStore(roomsHub, (state) => state.isOpen);
  return (
    <OverlaySlot keep open={isOpen} onClose={closeRoomsHub}>
      {(isHubOpen) => <RoomOverlays isHubOpen={isHubOpen} />}
    </OverlaySlot>
  );
}
