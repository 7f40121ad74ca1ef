/*
 * Decides which room dialogs are on the page, from the rooms store and the view state. Most
 * dialogs get their content through `useLast` and their `isOpen` from the current state, so a
 * dialog that is closing still has something to show. The active room is handled apart from the
 * rest, because it switches between a sheet and a small player.
 */
import { useLast } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { ActiveRoomSheet } from './active/ActiveRoomSheet.tsx';
import { CreateRoomModal } from './CreateRoomModal.tsx';
import { liveRooms, liveRoomsStore } from './liveRoomsStore.ts';
import { MinimizedRoomPlayer } from './MinimizedRoomPlayer.tsx';
import { RoomParticipantManagementModal } from './RoomParticipantManagementModal.tsx';
import { RoomPreJoinModal } from './RoomPreJoinModal.tsx';
import { RoomReplayModal } from './RoomReplayModal.tsx';
import { RoomsHubModal } from './RoomsHubModal.tsx';
import { useRoomsView } from './roomsView.ts';

/** The view of the room that the user is in: the sheet or the small player. */
function ActiveRoom() {
  const room = useStore(liveRooms, liveRoomsStore.getActiveRoom);
  const { isMinimized, areParticipantsOpen } = useRoomsView((view) => view);
  const isSheetOpen = room !== undefined && !isMinimized;
  const sheetRoom = useLast(isSheetOpen && room);
  // The participants lie over the sheet, so minimizing or leaving the room closes them too, even
  // if `areParticipantsOpen` is still true.
  const areParticipantsShown = isSheetOpen && areParticipantsOpen;
  const managedRoom = useLast(areParticipantsShown && room);
  return (
    <>
      {room && isMinimized && <MinimizedRoomPlayer room={room} />}
      {sheetRoom && <ActiveRoomSheet key={sheetRoom.id} room={sheetRoom} isOpen={isSheetOpen} />}
      {managedRoom && <RoomParticipantManagementModal room={managedRoom} isOpen={areParticipantsShown} />}
    </>
  );
}

export default function RoomOverlays({ isHubOpen }: { isHubOpen: boolean }) {
  const { previewedRoomId, replay, isCreating } = useRoomsView((view) => view);
  // Looked up by id instead of kept as an object, so the preview shows the room's current state
  // and closes when the store no longer finds it.
  const previewed = useStore(liveRooms, () => liveRoomsStore.getRoomById(previewedRoomId ?? ''));
  const shownPreview = useLast(previewed ?? null);
  const shownReplay = useLast(replay);
  const isFormShown = useLast(isCreating);
  // The keys give each room its own component, so a choice to listen anonymously in one preview
  // does not carry over to the next.
  return (
    <>
      <ActiveRoom />
      {shownPreview && <RoomPreJoinModal key={shownPreview.id} room={shownPreview} isOpen={previewed !== undefined} />}
      {isFormShown && <CreateRoomModal isOpen={isCreating} />}
      {shownReplay && <RoomReplayModal key={shownReplay.id} replay={shownReplay} isOpen={replay !== null} />}
      <RoomsHubModal isOpen={isHubOpen} />
    </>
  );
}
