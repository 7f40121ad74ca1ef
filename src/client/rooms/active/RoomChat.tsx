/*
 * Shows the chat panel of a room and builds the messages typed into it. The draft text is the
 * panel's own state, while the list of messages belongs to the parent: a submitted draft is
 * trimmed, given the sender's details and passed to onSend, and comes back through the messages
 * prop. Nothing is sent over a network here.
 */
import { ArrowUp, X } from 'lucide-react';
import { type FormEvent, useState } from 'react';
import { Avatar, DemoNote, Field, IconButton, VerifiedBadge } from '#/client/kit/index.ts';
import type { LiveRoom } from '../records.ts';
import { useRoomUser } from '../roomsView.ts';

export interface RoomChatMessage {
  id: string;
  roomId: string;
  userId: string;
  /**
   * Name, picture and badge are copied into the message when it is sent, so it reads the same
   * after the sender leaves the room or changes role.
   */
  userName: string;
  userAvatar: string;
  isVerified: boolean;
  message: string;
  /**
   * Text that is displayed as it stands, not a time to calculate with. It does not age as the
   * message gets older.
   */
  timestamp: string;
}

interface RoomChatProps {
  room: LiveRoom;
  messages: readonly RoomChatMessage[];
  onSend(message: RoomChatMessage): void;
  onClose(): void;
}

/** Slides up above the room's footer, which has to be its positioned parent. */
export function RoomChat({ room, messages, onSend, onClose }: RoomChatProps) {
  const user = useRoomUser();
  // Lost when the panel is closed, because the parent then unmounts it.
  const [text, setText] = useState('');

  const send = (event: FormEvent) => {
    // Without this the browser would submit the form itself and load the page anew, which would
    // end the room.
    event.preventDefault();
    // Spaces around the text are dropped, so "  hi " is sent as "hi". A draft of nothing but
    // spaces becomes empty and is not sent, and the field keeps it.
    const message = text.trim();
    if (!message) return;
    // An anonymous listener chats under the name that the room shows.
    const { name, avatar, isVerified } = [...room.speakers, ...room.listeners].find(({ userId }) => userId === user.id) ?? user;
    // The id comes from the clock and serves as the key in the list. The userId is that of the
    // real user, even where the name shown is an anonymous one.
    onSend({
      id: `chat_${Date.now()}`,
      roomId: room.id,
      userId: user.id,
      userName: name,
      userAvatar: avatar,
      isVerified,
      message,
      timestamp: 'Just now',
    });
    // Clears the field only after a message has gone out, ready for the next one.
    setText('');
  };

  // The ref on the list is a new function in each render, so React calls it again after each one
  // and the newest message scrolls into view. A stable ref would scroll at mount alone. React may
  // pass null when it detaches the old function, hence the optional call.
  return (
    <section
      aria-label="Room Discussion"
      className="absolute inset-x-[-1rem] bottom-[calc(100%+0.75rem)] flex h-[min(52dvh,26.25rem)] flex-col rounded-t-sheet bg-card shadow-[0_-16px_48px_rgb(0_0_0/0.5)] ring-1 ring-hairline transition duration-300 ease-out starting:translate-y-12 starting:opacity-0"
    >
      <header className="flex items-center justify-between pt-2 pr-2 pl-5">
        <h3 className="font-extrabold text-white">
          Room Discussion <span className="text-muted tabular-nums">({messages.length})</span>
        </h3>
        <IconButton label="Close chat" icon={X} variant="faint" onClick={onClose} />
      </header>
      <ol
        aria-live="polite"
        ref={(list) => list?.scrollTo(0, list.scrollHeight)}
        className="flex min-h-0 flex-1 flex-col gap-3.5 overflow-y-auto overscroll-contain px-5 py-2"
      >
        {messages.length === 0 && <li className="m-auto text-muted">No messages yet</li>}
        {messages.map(({ id, userName, userAvatar, isVerified, message, timestamp }) => (
          <li key={id} className="flex gap-3 transition duration-200 starting:translate-y-3 starting:opacity-0">
            <Avatar src={userAvatar} size={32} />
            <div className="min-w-0">
              <p className="flex items-center gap-1 text-xs text-muted">
                <span dir="auto" className="truncate font-bold text-white">
                  {userName}
                </span>
                {isVerified && <VerifiedBadge size={10} />}
                <span className="shrink-0">{timestamp}</span>
              </p>
              <p dir="auto">{message}</p>
            </div>
          </li>
        ))}
      </ol>
      <form onSubmit={send} className="px-4 pt-2 pb-4">
        <DemoNote className="mb-2.5 px-1">Demonstration: only you see these messages.</DemoNote>
        <Field
          label="Message"
          labelHidden
          variant="pill"
          placeholder="Say something to the room..."
          autoComplete="off"
          value={text}
          onChange={setText}
          end={
            <IconButton type="submit" label="Send" icon={ArrowUp} iconSize={18} variant="accent" className="touch-target -mr-3.5 size-9!" />
          }
        />
      </form>
    </section>
  );
}
