/*
 * Presents a live room with its topic, speakers and number of listeners, and lets the user join
 * it, hide it from Home or report it. The only state kept here is the choice to listen
 * anonymously, which goes to `joinRoom` when the user starts listening. That call does not name
 * the room, so it depends on the view state knowing which one is previewed. For the same reason,
 * closing goes through `closePreview` and not through a local flag.
 */
import { Ellipsis, EyeOff, Flag, Headphones, MicOff, X } from 'lucide-react';
import { useState } from 'react';
import { Button, cx, IconButton, Menu, Sheet, Switch, VerifiedBadge } from '#/client/kit/index.ts';
import { notAvailable } from '#/services/lib/index.ts';
import { Aura } from './parts/Aura.tsx';
import { LiveBadge } from './parts/LiveBadge.tsx';
import { PersonPicture } from './parts/PersonPicture.tsx';
import { ROLE_RINGS } from './parts/roleRings.ts';
import type { LiveRoom } from './records.ts';
import { closePreview, hideFromHome, joinRoom, useRoomUser } from './roomsView.ts';
import { countListening, getStanding, ROLE_LABELS } from './standing.ts';

/** Shows who is in a room before the user joins it. */
export function RoomPreJoinModal({ room, isOpen }: { room: LiveRoom; isOpen: boolean }) {
  // The host's picture is also the background, and it replaces the picture of any speaker whose
  // avatar is missing or empty.
  const { title, topic, description, speakers, host } = room;
  // Starts as false for each room, because the parent keys this component by the room's id. Until
  // the user joins, the choice has no effect outside this component.
  const [isAnonymous, setAnonymous] = useState(false);
  // The host is not offered the switch, so for them `joinRoom` receives the initial false.
  const { isHost } = getStanding(room, useRoomUser());
  // This menu entry has to close the preview itself, after the call to `notAvailable`. The entry
  // above it calls `hideFromHome` and nothing else from here.
  const report = () => {
    notAvailable('send');
    closePreview();
  };
  // The width of a speaker depends on their number: one or two take half of the row each, and from
  // three on each takes a quarter, so five speakers wrap into a row of four and a row of one. A
  // long description is cut after two lines, and a missing one leaves no gap. Both counts are
  // taken from the `room` prop on each render, so they follow the room while the preview is open.
  return (
    <Sheet
      open={isOpen}
      onClose={closePreview}
      title="Room preview"
      titleHidden
      background={<Aura src={host.avatar} />}
      header={
        <div className="-mx-3 flex items-center justify-between">
          <IconButton label="Close" icon={X} onClick={closePreview} />
          <Menu
            trigger={<IconButton label="More options" icon={Ellipsis} />}
            items={[
              { label: 'Not interested in this Room', icon: EyeOff, onSelect: () => hideFromHome(room) },
              { label: 'Report this Room', icon: Flag, danger: true, onSelect: report },
            ]}
          />
        </div>
      }
      footer={
        <>
          <Button variant="accent" size="large" icon={Headphones} fullWidth onClick={() => joinRoom(isAnonymous)}>
            Start Listening
          </Button>
          <p className="mt-2.5 text-center text-sm text-muted tabular-nums">{countListening(room).toLocaleString()} currently listening</p>
        </>
      }
    >
      <p className="flex items-center justify-center gap-2 text-xs font-bold text-soft">
        <LiveBadge />
        {topic}
      </p>
      <h2 dir="auto" className="mt-3 text-center text-2xl font-extrabold text-balance text-white">
        {title}
      </h2>
      {description && (
        <p dir="auto" className="mt-1.5 line-clamp-2 text-center text-soft">
          {description}
        </p>
      )}

      <h3 className="mt-6 text-sm font-bold text-white">Speakers ({speakers.length})</h3>
      <ul className="mt-4 flex flex-wrap justify-center gap-y-4">
        {speakers.map(({ userId, name, avatar, role, muted, isVerified }) => (
          <li key={userId} className={cx('flex flex-col items-center px-0.5', speakers.length > 2 ? 'w-1/4' : 'w-1/2')}>
            <span className="relative flex">
              <PersonPicture
                src={avatar || host.avatar}
                size={60}
                className={cx('rounded-full outline-3 outline-offset-3', ROLE_RINGS[role])}
              />
              {muted && (
                <span className="absolute -right-1 -bottom-1 grid size-6 place-items-center rounded-full bg-raised text-muted ring-3 ring-panel">
                  <MicOff role="img" aria-label="Muted" size={12} />
                </span>
              )}
            </span>
            <span className="mt-3 flex max-w-full items-center gap-1">
              <span dir="auto" className="truncate text-xs font-bold text-white">
                {name}
              </span>
              {isVerified && <VerifiedBadge size={10} />}
            </span>
            <span className="text-xs text-muted">{ROLE_LABELS[role]}</span>
          </li>
        ))}
      </ul>

      {!isHost && (
        <div className="mt-6 rounded-card bg-white/6 px-4 py-1.5">
          <Switch
            label="Listen anonymously"
            hint="While listening in anonymous mode, you will not be visible, able to speak, or send reactions."
            checked={isAnonymous}
            onChange={setAnonymous}
          />
        </div>
      )}
    </Sheet>
  );
}
