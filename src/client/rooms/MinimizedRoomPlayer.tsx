/*
 * Draws the small player of the room that the user is in, with its title, its listener count and
 * the buttons to mute, expand and leave. Its place depends on the bottom bar: while that is shown,
 * the player sits in the bottom stack, and otherwise it is fixed to the top of the screen. It
 * keeps no state of its own; the buttons call functions of the rooms view.
 */
import { LogOut, Maximize2, Mic, MicOff } from 'lucide-react';
import { LevelMeter } from '#/client/common/LevelMeter.tsx';
import { Avatar, BottomStack, cx, IconButton, useTopStack } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { isBottomBarShown, navigation } from '#/services/state/navigation.ts';
import { LiveBadge } from './parts/LiveBadge.tsx';
import type { LiveRoom } from './records.ts';
import { expandRoom, leaveRoom, toggleMic, useRoomUser } from './roomsView.ts';
import { countListening, getStanding } from './standing.ts';

const METER_DELAYS = [100, 300, 200];

/** The active room as a bar above the bottom navigation, so that the user can use the rest of the app. */
export function MinimizedRoomPlayer({ room }: { room: LiveRoom }) {
  // Worked out anew on each render, so the microphone button follows the room: it is there only
  // while the user is a speaker, and its icon and label change with the mute state.
  const { isSpeaker, isMuted } = getStanding(room, useRoomUser());
  // A conversation has its composer and keyboard at the bottom, so the player goes above its header.
  const isDocked = useStore(navigation, isBottomBarShown);
  // 72 is the player's height of 4rem plus its offset of 0.5rem, at 16 px per rem, so change it
  // together with those classes. The condition is an argument because a hook must not be called
  // conditionally.
  useTopStack(72, !isDocked);
  const { title, host } = room;
  // Both places use the same section element and differ only in classes, so a move between them
  // does not mount the player again. `fixed` refers to the viewport only as long as no ancestor
  // has a transform.
  return (
    <BottomStack>
      <section
        aria-label="Active room"
        className={cx(
          'floating flex items-center rounded-media pr-1.5 transition duration-300 ease-out starting:opacity-0',
          isDocked
            ? 'starting:translate-y-20'
            : 'fixed inset-x-4 top-[calc(env(safe-area-inset-top)+0.5rem)] h-16 mx-auto max-w-[calc(var(--container-column)-2rem)]',
        )}
      >
        <button type="button" onClick={expandRoom} className="flex min-w-0 flex-1 items-center gap-3 rounded-media py-2.5 pl-3 text-left">
          <span className="relative flex">
            <Avatar src={host.avatar} size={40} />
            <span aria-hidden className="absolute right-0 bottom-0 size-2.5 rounded-full bg-red ring-2 ring-raised">
              <span className="absolute inset-0 animate-ping rounded-full bg-red" />
            </span>
          </span>
          <span className="min-w-0 flex-1">
            <span className="flex items-center gap-1.5 text-xs text-soft tabular-nums">
              <LiveBadge className="h-4.5" />
              <span className="truncate">{countListening(room).toLocaleString()} listening</span>
            </span>
            <span dir="auto" className="mt-0.5 block truncate text-left text-sm font-bold text-white">
              {title}
            </span>
          </span>
          <LevelMeter delays={METER_DELAYS} cycle={800} className="mr-1" />
        </button>
        {isSpeaker && (
          <IconButton label={isMuted ? 'Unmute' : 'Mute'} icon={isMuted ? MicOff : Mic} iconSize={19} onClick={() => toggleMic(room)} />
        )}
        <IconButton label="Expand Room" icon={Maximize2} iconSize={18} onClick={expandRoom} />
        <IconButton label="Leave Room" icon={LogOut} iconSize={18} onClick={() => leaveRoom(room)} className="text-red-soft!" />
      </section>
    </BottomStack>
  );
}
