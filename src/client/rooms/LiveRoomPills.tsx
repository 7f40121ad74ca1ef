/*
 * Shows the live rooms that the user has not hidden as pills in a row that scrolls sideways. The
 * rooms come from the rooms store and the hidden ids from the view state; pressing a pill hands
 * its room to `selectRoom`. A pill's colours depend on its place in the row, not on its room.
 */
import { LevelMeter } from '#/client/common/LevelMeter.tsx';
import { Avatar, cx } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { liveRooms, liveRoomsStore } from './liveRoomsStore.ts';
import type { LiveRoom } from './records.ts';
import { selectRoom, useRoomsView } from './roomsView.ts';

const METER_DELAYS = [0, 200, 400, 100];
const MAX_PICTURES = 3;

/** Neighbouring pills differ in colour. */
const PALETTES = [
  { container: 'bg-card ring-1 ring-hairline ring-inset', text: 'text-white', avatarRing: 'ring-card', bars: 'bg-soft' },
  { container: 'bg-[#7c3aed]', text: 'text-white', avatarRing: 'ring-[#7c3aed]', bars: 'bg-white' },
  { container: 'bg-orange', text: 'text-ink', avatarRing: 'ring-orange', bars: 'bg-ink' },
] as const;

function Pill({ room, position, fullWidth }: { room: LiveRoom; position: number; fullWidth: boolean }) {
  const { title, host, speakers } = room;
  // Position 3 gives 3 % 3 = 0, so the fourth pill has the first palette again. The fallback
  // serves the type checker, as the remainder is a valid index.
  const { container, text, avatarRing, bars } = PALETTES[position % PALETTES.length] ?? PALETTES[0];
  // A room without speakers shows its host, so the stack of pictures is not empty. Raising the
  // limit of three also takes more z-index classes below, which put earlier pictures on top.
  const pictures = speakers.length > 0 ? speakers.slice(0, MAX_PICTURES) : [{ userId: host.id, avatar: host.avatar }];
  return (
    <button
      type="button"
      onClick={() => selectRoom(room)}
      className={cx(
        'flex h-13 shrink-0 snap-start items-center gap-3 rounded-full pr-5 pl-2 text-left text-sm transition duration-150 active:scale-[0.98]',
        fullWidth ? 'w-full' : 'w-[88%] max-w-[21.875rem]',
        container,
        text,
      )}
    >
      <span className="flex shrink-0 -space-x-3">
        {pictures.map(({ userId, avatar }, index) => (
          <Avatar key={userId} src={avatar || host.avatar} size={36} className={cx('ring-2', avatarRing, ['z-2', 'z-1', 'z-0'][index])} />
        ))}
      </span>
      <span className="min-w-0 flex-1 truncate">
        <span className="font-extrabold">Listen live</span> •{' '}
        <span dir="auto" className="font-semibold">
          {title}
        </span>
      </span>
      <LevelMeter delays={METER_DELAYS} cycle={700} barClassName={bars} />
    </button>
  );
}

/** The "Listen live" pills on Home. Renders nothing while no room is live. */
export default function LiveRoomPills() {
  const rooms = useStore(liveRooms, liveRoomsStore.getLiveRooms);
  const hiddenRoomIds = useRoomsView((view) => view.hiddenRoomIds);
  // Hidden rooms are removed before positions are given out. Otherwise two neighbours could share
  // a colour, and a single remaining pill would not get the full width.
  const shown = rooms.filter(({ id }) => !hiddenRoomIds.includes(id));
  if (shown.length === 0) return null;
  return (
    <div className="scroll-row mt-3 snap-x snap-mandatory scroll-px-4 gap-2.5 px-4">
      {shown.map((room, position) => (
        <Pill key={room.id} room={room} position={position} fullWidth={shown.length === 1} />
      ))}
    </div>
  );
}
