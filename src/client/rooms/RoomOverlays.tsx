import { FullScreen, NotHereYet } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { closeRoomsHub, roomsHub } from '#/services/state/roomsHub.ts';

export default function RoomOverlays() {
  const isOpen = useStore(roomsHub, (state) => state.isOpen);
  return (
    <FullScreen open={isOpen} onClose={closeRoomsHub} title="Kelumi Rooms">
      <NotHereYet area="Live rooms" />
    </FullScreen>
  );
}
