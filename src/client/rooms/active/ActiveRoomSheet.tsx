/*
 * Draws the room the user has joined: a header with sharing and leaving, the people on stage and
 * below it, and a footer that can unfold a chat. The room and the user's standing in it are read
 * afresh on each render, and changes to the room go out through roomsView or the participant
 * sheet. What belongs to this view alone, the chat messages, the open chat and the chosen person,
 * is kept here and handed down. Closing the sheet minimizes the room instead of leaving it.
 */
import '../parts/rooms.css';
import { ChevronDown, Share2 } from 'lucide-react';
import { useState } from 'react';
import { LevelMeter } from '#/client/common/LevelMeter.tsx';
import { Button, DemoNote, IconButton, Sheet, useBackGesture, useLast, useTopStack } from '#/client/kit/index.ts';
import { Aura } from '../parts/Aura.tsx';
import { LiveBadge } from '../parts/LiveBadge.tsx';
import type { LiveRoom } from '../records.ts';
import { endRoom, leaveRoom, minimizeRoom, shareInvitation, useRoomUser } from '../roomsView.ts';
import { countListening, getStanding } from '../standing.ts';
import { ParticipantActions } from './ParticipantActions.tsx';
import { People } from './People.tsx';
import { RoomChat, type RoomChatMessage } from './RoomChat.tsx';
import { RoomFooter } from './RoomFooter.tsx';

const METER_DELAYS = [0, 150, 300, 100];

interface ActiveRoomSheetProps {
  room: LiveRoom;
  isOpen: boolean;
}

/** The room that the user is in. Chat and reactions stay on this device and are gone once the sheet closes. */
export function ActiveRoomSheet({ room, isOpen }: ActiveRoomSheetProps) {
  const user = useRoomUser();
  const standing = getStanding(room, user);
  // A tap on a toast goes through it, and must not hit "End Room" in the header.
  useTopStack(48, isOpen);
  const [isChatOpen, setChatOpen] = useState(false);
  // Kept here and not in RoomChat, which is unmounted whenever the chat is folded away. The
  // messages are thus still there when it is opened again, and the footer can show their number
  // meanwhile.
  const [messages, setMessages] = useState<RoomChatMessage[]>([]);
  // Holds an id instead of the participant, so the sheet of actions shows that person's current
  // state, such as a microphone muted a moment ago, and not a copy from the time of the tap.
  const [chosenId, setChosenId] = useState<string | null>(null);
  // Looks through both lists, so a person who moves from the listeners to the speakers is still
  // found. Someone who is no longer in the room gives undefined, which closes the actions without
  // further handling.
  const chosen = [...room.speakers, ...room.listeners].find(({ userId }) => userId === chosenId);
  // The actions are mounted from this value but open only while chosen is set. The sheet can thus
  // close with the last person's details still in it, where mounting it from chosen would drop it
  // at once.
  const shownActions = useLast(chosen ?? null);

  const { title, topic, host, speakers, sharedMedia = [] } = room;
  // Undefined when nobody is speaking. The level meter then rests, and the aura takes the host's
  // picture instead of the speaker's.
  const speaking = speakers.find(({ userId }) => userId === standing.speakingId);
  // Only the first shared item is shown as pinned. A room without shared media falls back to an
  // empty list, so this is undefined and the card is left out.
  const [pinned] = sharedMedia;

  // The same button ends the room for a host and merely leaves it for anyone else, so its label
  // and its action both have to follow standing.isHost.
  const header = (
    <div className="-mx-3 flex items-center gap-1">
      <IconButton label="Minimize Room" icon={ChevronDown} onClick={minimizeRoom} />
      <LiveBadge />
      <LevelMeter
        label="Live audio stream"
        delays={METER_DELAYS}
        cycle={500}
        active={speaking !== undefined}
        barClassName="bg-orange"
        className="mx-1.5"
      />
      <span className="min-w-0 flex-1 truncate text-xs font-semibold text-soft tabular-nums">
        {countListening(room).toLocaleString()} listening
      </span>
      <IconButton label="Share Room" icon={Share2} iconSize={20} onClick={() => shareInvitation(room)} />
      {/* The dark background keeps the text readable on any aura. */}
      <Button
        size="small"
        variant="danger"
        onClick={() => (standing.isHost ? endRoom(room) : leaveRoom(room))}
        className="bg-ground/60! hover:bg-ground/80!"
      >
        {standing.isHost ? 'End Room' : 'Leave'}
      </Button>
    </div>
  );

  // With the chat open, going back folds the chat and leaves the room on screen. The sheet's
  // onDismiss makes the same choice, so the two have to stay in step. The condition includes
  // isOpen because the chat state can remain true while the sheet is closed.
  useBackGesture(isOpen && isChatOpen, () => setChatOpen(false));
  // The chat is positioned against the relative wrapper in the footer, which is what lets it rise
  // from the footer's upper edge. Sending copies the messages into a new array with the latest at
  // the end, the order in which the chat lists them.
  return (
    <Sheet
      open={isOpen}
      onClose={minimizeRoom}
      onDismiss={isChatOpen ? () => setChatOpen(false) : minimizeRoom}
      title="Live room"
      titleHidden
      size="full"
      background={<Aura src={(speaking ?? host).avatar} />}
      header={header}
      footer={
        <div className="relative">
          {isChatOpen && (
            <RoomChat
              room={room}
              messages={messages}
              onSend={(message) => setMessages([...messages, message])}
              onClose={() => setChatOpen(false)}
            />
          )}
          <RoomFooter
            room={room}
            standing={standing}
            isChatOpen={isChatOpen}
            messageCount={messages.length}
            onToggleChat={() => setChatOpen(!isChatOpen)}
          />
        </div>
      }
    >
      <div className="text-center">
        <p className="text-xs font-bold text-amber">{topic}</p>
        <h2 dir="auto" className="mt-1 text-2xl font-extrabold text-balance text-white">
          {title}
        </h2>
      </div>
      {pinned && (
        <div className="mt-4 rounded-card bg-white/6 p-3.5">
          <p className="text-2xs font-extrabold tracking-wide text-amber">PINNED BY HOST • {pinned.creatorName}</p>
          <p dir="auto" className="mt-1 truncate font-bold text-white">
            {pinned.title}
          </p>
          <p dir="auto" className="line-clamp-2 text-sm text-muted">
            {pinned.caption}
          </p>
        </div>
      )}
      <People room={room} standing={standing} user={user} onChoose={({ userId }) => setChosenId(userId)} />
      <DemoNote className="mt-7">Demonstration: this room carries no sound, and ends when the app is closed or reloaded.</DemoNote>
      {shownActions && (
        <ParticipantActions room={room} participant={shownActions} isOpen={chosen !== undefined} onClose={() => setChosenId(null)} />
      )}
    </Sheet>
  );
}
