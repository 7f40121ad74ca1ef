// Which room overlays are open, and what the user does in rooms.
import { onAccountChange } from '#/services/accountScope.ts';
import { blankCreator } from '#/services/blankCreator.ts';
import { createStore, notify, shareVia, useStore } from '#/services/lib/index.ts';
import { actingCreator } from '#/services/state/actingCreator.ts';
import { currentUser } from '#/services/state/currentUserCard.ts';
import { openProfile } from '#/services/state/navigation.ts';
import { closeRoomsHub } from '#/services/state/roomsHub.ts';
import { liveRoomsStore } from './liveRoomsStore.ts';
import type { CreateRoomRequest, LiveRoom, RoomParticipant, RoomReplay } from './records.ts';

export type RoomList = 'live' | 'upcoming' | 'replays';

interface RoomsView {
  /** The hub's selected tab. */
  list: RoomList;
  previewedRoomId: string | null;
  replay: RoomReplay | null;
  isCreating: boolean;
  /** The active room shows as the small player instead of the sheet. */
  isMinimized: boolean;
  areParticipantsOpen: boolean;
  /** Rooms that the user does not want to see on Home. */
  hiddenRoomIds: readonly string[];
}

const roomsView = createStore<RoomsView>({
  list: 'live',
  previewedRoomId: null,
  replay: null,
  isCreating: false,
  isMinimized: false,
  areParticipantsOpen: false,
  hiddenRoomIds: [],
});

onAccountChange(() => {
  closeRoomsHub();
  roomsView.reset();
});

export const useRoomsView = <Picked>(select: (state: RoomsView) => Picked): Picked => useStore(roomsView, select);
export const useRoomUser = () => useStore(currentUser, actingCreator);

export const showList = (list: RoomList): void => roomsView.set({ list });

// These open over the hub, so that Back returns to it.
export const selectRoom = ({ id }: LiveRoom): void => roomsView.set({ previewedRoomId: id });
export const selectReplay = (replay: RoomReplay): void => roomsView.set({ replay });
export const openCreateForm = (): void => roomsView.set({ isCreating: true });

export const closePreview = (): void => roomsView.set({ previewedRoomId: null });
export const closeReplay = (): void => roomsView.set({ replay: null });
export function deleteReplay({ id }: RoomReplay): void {
  closeReplay();
  liveRoomsStore.deleteKept(id);
}
export const closeCreateForm = (): void => roomsView.set({ isCreating: false });
export const minimizeRoom = (): void => roomsView.set({ isMinimized: true, areParticipantsOpen: false });
export const expandRoom = (): void => roomsView.set({ isMinimized: false });
export const openParticipants = (): void => roomsView.set({ areParticipantsOpen: true });
export const closeParticipants = (): void => roomsView.set({ areParticipantsOpen: false });

export function hideFromHome({ id }: LiveRoom): void {
  roomsView.set(({ hiddenRoomIds }) => ({ hiddenRoomIds: [...hiddenRoomIds, id], previewedRoomId: null }));
  notify('Room removed from your feed');
}

export function createRoom(request: CreateRoomRequest): void {
  if (!roomsView.get().isCreating) return; // the second click of a double click
  closeCreateForm();
  if (!request.isScheduled) {
    goLive(request);
    return;
  }
  liveRoomsStore.createRoom(request);
  showList('upcoming');
  notify(`Room Scheduled for ${request.scheduledAt || 'upcoming date'}`);
}

function goLive(request: CreateRoomRequest): void {
  closeRoomsHub();
  const { title } = liveRoomsStore.createRoom(request);
  expandRoom();
  notify(`Live Room Started: ${title}`, 'gold', { isOpening: true });
}

/** Replaces a scheduled room with a live one. */
export function startRoom(room: LiveRoom): void {
  liveRoomsStore.deleteKept(room.id);
  goLive({ ...room, host: actingCreator(), isScheduled: false, scheduledAt: undefined });
}

/** Joins the previewed room. The user stays in the earlier one, to which its pill on Home leads back. */
export function joinRoom(isAnonymous: boolean): void {
  const { previewedRoomId } = roomsView.get();
  if (!previewedRoomId) return; // the second click of a double click
  closeRoomsHub();
  const room = liveRoomsStore.joinRoom(previewedRoomId, actingCreator(), isAnonymous);
  roomsView.set({ previewedRoomId: null, isMinimized: false });
  if (room) notify(`Joined room: ${room.title}`, 'gold', { isOpening: true });
}

export function leaveRoom({ id }: LiveRoom): void {
  liveRoomsStore.leaveRoom(id, actingCreator().id);
  closeRoomViews();
}

export function endRoom({ id }: LiveRoom): void {
  if (liveRoomsStore.getActiveRoom()?.id !== id) return; // a second click would add a second replay
  liveRoomsStore.endRoom(id);
  closeRoomViews();
}

const closeRoomViews = (): void => roomsView.set({ isMinimized: false, areParticipantsOpen: false });

export const toggleMic = ({ id }: LiveRoom): boolean => liveRoomsStore.toggleMic(id, actingCreator().id);

export function raiseHand({ id }: LiveRoom): void {
  liveRoomsStore.requestToSpeak(id, actingCreator());
  notify('Hand raised to speak');
}

export function lowerHand({ id }: LiveRoom): void {
  liveRoomsStore.cancelSpeakRequest(id, actingCreator().id);
  notify('Lowered hand');
}

/** Shows the profile behind the room, which shrinks to its player. An anonymous listener has no profile to open. */
export function openParticipantProfile({ userId, name, username, avatar, isVerified, isAnonymous }: RoomParticipant): void {
  if (isAnonymous) return;
  minimizeRoom();
  openProfile(blankCreator({ id: userId, name, username, avatar, isVerified }));
}

/** Nobody else can open a room or its replay, so this shares an invitation to the app that mentions the title. */
export async function shareInvitation({ title }: LiveRoom | RoomReplay): Promise<void> {
  try {
    const text = `Join me on Kelumi, the home of rooms like “${title}”.`;
    const outcome = await shareVia('system', { title: 'Join Kelumi', text, url: window.location.origin });
    if (outcome !== 'dismissed') notify(outcome === 'copied' ? 'Invitation to Kelumi copied' : 'Invitation to Kelumi shared');
  } catch {
    notify('Could not open sharing. Please try again.', 'error');
  }
}
