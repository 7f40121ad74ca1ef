import { Radio } from 'lucide-react';
import { LazyBoundary } from '#/client/kit/index.ts';
import { LiveRoomPills } from '#/client/rooms/index.ts';
import { StatusStoriesBar } from '#/client/stories/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { openRoomsHub, roomsHub } from '#/services/state/roomsHub.ts';

/** No stories are loaded yet, so the row shows its "Create" button and the way into live rooms. */
export function StoriesRow() {
  const mayHaveRooms = useStore(roomsHub, (state) => state.wasOpened);
  return (
    <>
      <div className="flex items-center large-text:flex-wrap large-text:gap-y-3">
        <StatusStoriesBar />
        <button
          type="button"
          onClick={openRoomsHub}
          className="touch-target mr-4 flex h-9 items-center gap-2 rounded-full bg-card px-4 text-left text-sm font-bold text-white ring-1 ring-hairline -outline-offset-2 transition ring-inset hover:bg-raised active:scale-95 large-text:ml-4 large-text:leading-4"
        >
          <Radio aria-hidden size={17} className="shrink-0 text-amber" />
          Kelumi Rooms
        </button>
      </div>
      {mayHaveRooms && (
        <LazyBoundary errorFallback={() => null}>
          <LiveRoomPills />
        </LazyBoundary>
      )}
    </>
  );
}
