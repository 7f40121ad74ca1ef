/*
 * Lists live rooms, scheduled rooms and replays in tabs, and offers a button to host a new room.
 * The rooms come from one shared store through three getters, while the selected tab is held in
 * the rooms view, outside these components. Tapping a live room or a replay passes it to
 * roomsView, which also receives the requests to start a scheduled room or open the create form.
 * Reminders are plain component state and vanish when the lists unmount.
 */
import { ArrowRight, Bell, BellRing, Mic, Play } from 'lucide-react';
import { type ReactNode, useEffect, useState } from 'react';
import { Button, DemoNote, EmptyState, Sheet, Tabs } from '#/client/kit/index.ts';
import { notify, useStore } from '#/services/lib/index.ts';
import { closeRoomsHub } from '#/services/state/roomsHub.ts';
import { liveRooms, liveRoomsStore } from './liveRoomsStore.ts';
import { KeptMenu } from './parts/KeptMenu.tsx';
import { LiveBadge } from './parts/LiveBadge.tsx';
import { RoomCard } from './parts/RoomCard.tsx';
import { openCreateForm, type RoomList, selectReplay, selectRoom, showList, startRoom, useRoomsView, useRoomUser } from './roomsView.ts';
import { canManage, countListening } from './standing.ts';

/**
 * Looks like a button but is a plain span without a handler. The tap is handled by the onOpen of
 * the card around it.
 */
const CardAction = ({ children }: { children: ReactNode }) => (
  <span className="flex shrink-0 items-center gap-1.5 text-sm font-bold text-amber">{children}</span>
);

/**
 * The mascot is the file name of a picture without its extension, so it has to exist as a .png in
 * the public folder used here.
 */
const NoRooms = ({ mascot, title, action }: { mascot: string; title: string; action?: ReactNode }) => (
  <EmptyState image={`/wumble_expressions/${mascot}.png`} title={title} action={action} />
);

function Lists() {
  // These three reads go through the same store handle and differ in the getter alone. A deletion
  // or a newly started room can therefore move entries between the tabs without any copying here.
  const rooms = useStore(liveRooms, liveRoomsStore.getLiveRooms);
  const scheduledRooms = useStore(liveRooms, liveRoomsStore.getScheduledRooms);
  const replays = useStore(liveRooms, liveRoomsStore.getReplays);
  // This value outlives the component because it belongs to the rooms view. That is why the effect
  // below has to reset it on unmount.
  const list = useRoomsView((view) => view.list);
  const user = useRoomUser();
  // The next opening starts with the live rooms.
  useEffect(() => () => showList('live'), []);
  /** Ids of rooms. */
  const [reminders, setReminders] = useState<readonly string[]>([]);

  // Removing a reminder returns early and stays silent, while setting one shows a toast. Both
  // paths build a new array, since React would skip the render if the old one were changed in
  // place.
  const toggleReminder = (id: string) => {
    if (reminders.includes(id)) return setReminders(reminders.filter((other) => other !== id));
    setReminders([...reminders, id]);
    notify('Reminder set for this room');
  };

  // The cards of all three tabs are built on each render, but just the selected list is put on the
  // page. The keys have to match the RoomList values, because the current tab is used as the
  // index.
  const lists = {
    live: rooms.map((room) => (
      <RoomCard
        key={room.id}
        room={room}
        badge={<LiveBadge />}
        detail={`${countListening(room).toLocaleString()} listening`}
        description={room.description}
        action={
          <CardAction>
            Enter
            <ArrowRight aria-hidden size={16} />
          </CardAction>
        }
        onOpen={() => selectRoom(room)}
      />
    )),
    upcoming: scheduledRooms.map((room) => {
      // Reminders are looked up by room id, so the mark stays with its room when the list changes
      // order. Cards in this tab get no onOpen: what can be done with an upcoming room sits in the
      // buttons on the card, and those for starting and deleting appear just for users who may
      // manage it.
      const isReminderSet = reminders.includes(room.id);
      return (
        <RoomCard
          key={room.id}
          room={room}
          badge={
            <span className="max-w-full shrink-0 truncate rounded-full bg-white/12 px-2.5 py-0.5 font-bold text-white">
              {room.scheduledAt || 'Upcoming'}
            </span>
          }
          description={room.description}
          action={
            <>
              <Button
                size="small"
                variant={isReminderSet ? 'accent' : 'soft'}
                icon={isReminderSet ? BellRing : Bell}
                aria-pressed={isReminderSet}
                onClick={() => toggleReminder(room.id)}
              >
                {isReminderSet ? 'Reminder Set' : 'Set Reminder'}
              </Button>
              {canManage(room, user) && (
                <KeptMenu deleteLabel="Delete room" onDelete={() => liveRoomsStore.deleteKept(room.id)} onStart={() => startRoom(room)} />
              )}
            </>
          }
        />
      );
    }),
    replays: replays.map((replay) => (
      <RoomCard
        key={replay.id}
        room={replay}
        detail={replay.duration}
        action={
          <CardAction>
            <Play aria-hidden size={15} fill="currentColor" />
            Listen Replay
          </CardAction>
        }
        onOpen={() => selectReplay(replay)}
      />
    )),
  };
  // Has the same keys as lists, so one index serves both. The live tab alone offers an action, as
  // a room can be started at once.
  const empty = {
    live: (
      <NoRooms
        mascot="happy"
        title="No live audio rooms right now. Be the first to start one!"
        action={
          <Button variant="accent" icon={Mic} onClick={openCreateForm}>
            Start a room
          </Button>
        }
      />
    ),
    upcoming: <NoRooms mascot="mischievous" title="No upcoming rooms scheduled." />,
    replays: <NoRooms mascot="sad" title="No recorded replays available yet." />,
  };

  // The live count is part of the label and follows the store, so it stays correct while another
  // tab is selected. A list of length 0 is replaced by its empty state.
  return (
    <Tabs<RoomList>
      label="Rooms"
      tabs={[
        { value: 'live', label: `Live (${rooms.length})` },
        { value: 'upcoming', label: 'Upcoming' },
        { value: 'replays', label: 'Replays' },
      ]}
      value={list}
      onChange={showList}
    >
      {lists[list].length > 0 ? <div className="grid gap-3 pt-4">{lists[list]}</div> : empty[list]}
    </Tabs>
  );
}

/** Live rooms, upcoming rooms and replays. */
export function RoomsHubModal({ isOpen }: { isOpen: boolean }) {
  // The Host button is placed absolutely in the top corner beside the sheet's own close button,
  // hence the offset from the right. With large text it returns to the normal flow above the tabs,
  // where it has room to grow.
  return (
    <Sheet
      open={isOpen}
      onClose={closeRoomsHub}
      title="Kelumi Rooms"
      closeLabel="Close"
      size="large"
      footer={
        <DemoNote>
          Demonstration: rooms stay on this device, carry no sound and send no reminders, and a live room ends when the app is closed or
          reloaded.
        </DemoNote>
      }
    >
      <Button
        size="small"
        variant="accent"
        icon={Mic}
        onClick={openCreateForm}
        className="absolute! top-5.5 right-15 large-text:relative! large-text:inset-0 large-text:mb-2"
      >
        Host
      </Button>
      <Lists />
    </Sheet>
  );
}
