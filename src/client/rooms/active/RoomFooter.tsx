/*
 * Renders a row of room controls, chosen by the user's standing in the room. Speakers get the
 * microphone button, other visible users get the button that raises or lowers a hand, and
 * anonymous listeners get a note instead. The actions go to the room functions and the tip
 * service, so the component keeps no state for them. Whether the chat is open belongs to the
 * parent, which passes it in and is asked to switch it.
 */
import { Ghost, Heart, MessageCircle, Mic, MicOff, Users } from 'lucide-react';
import { MetallicNairaCoin } from '#/client/common/MetallicNairaCoin.tsx';
import { useFloatingReactions } from '#/client/common/useFloatingReactions.ts';
import { Button, cx, IconButton } from '#/client/kit/index.ts';
import { openTip } from '#/services/state/tip.ts';
import type { LiveRoom } from '../records.ts';
import { lowerHand, openParticipants, raiseHand, toggleMic } from '../roomsView.ts';
import type { Standing } from '../standing.ts';

/** Each tap releases a heart that only this device shows. */
function ReactionButton() {
  // The id is the key of a heart, so hearts already rising keep their animation while others come
  // or go. The place shifts a heart sideways by 10 + 80 * place percent of its own width: 0.5
  // gives 50%.
  const { floating, float } = useFloatingReactions();
  return (
    <span className="relative">
      <IconButton label="Send Reaction" icon={Heart} onClick={() => float('🧡')} />
      {floating.map(({ id, emoji, place }) => (
        <span
          key={id}
          aria-hidden
          className="pointer-events-none absolute bottom-[calc(100%+0.75rem)] left-0 animate-[room-reaction_2s_ease-out_forwards] text-2xl motion-reduce:animate-none"
        >
          <span className="block" style={{ transform: `translateX(${10 + 80 * place}%)` }}>
            {emoji}
          </span>
        </span>
      ))}
    </span>
  );
}

interface RoomFooterProps {
  room: LiveRoom;
  standing: Standing;
  isChatOpen: boolean;
  /**
   * Shown as the count on the chat button only while the chat is closed; an open chat passes 0.
   */
  messageCount: number;
  onToggleChat(): void;
}

export function RoomFooter({ room, standing, isChatOpen, messageCount, onToggleChat }: RoomFooterProps) {
  // The three leading blocks exclude one another: isSpeaker is tested first, then isAnonymous. The
  // count of requests is passed on only for those who can moderate, though everyone gets the
  // participants button. The host gets no tip button, since the tip would go to the host.
  const { isHost, isSpeaker, isMuted, isHandRaised, isAnonymous, canModerate } = standing;
  const MicIcon = isMuted ? MicOff : Mic;
  return (
    <div className="flex items-center gap-0.5">
      {isSpeaker && (
        <Button variant={isMuted ? 'soft' : 'accent'} icon={MicIcon} aria-pressed={!isMuted} onClick={() => toggleMic(room)}>
          {isMuted ? 'Muted' : 'Mic On'}
        </Button>
      )}
      {!isSpeaker && !isAnonymous && (
        <Button
          variant={isHandRaised ? 'accent' : 'soft'}
          aria-pressed={isHandRaised}
          onClick={() => (isHandRaised ? lowerHand(room) : raiseHand(room))}
          className="px-4!"
        >
          <span aria-hidden>✋</span>
          {isHandRaised ? 'Hand Raised' : 'Request'}
        </Button>
      )}
      {!isSpeaker && isAnonymous && (
        <span className="flex items-center gap-2 pl-2 text-sm font-semibold text-muted">
          <Ghost aria-hidden size={18} />
          Listening anonymously
        </span>
      )}
      <span className="flex-1" />
      <IconButton
        label="Room Participants & Requests"
        icon={Users}
        count={canModerate ? room.speakerRequests.length : 0}
        onClick={openParticipants}
      />
      {!isAnonymous && <ReactionButton />}
      {!isAnonymous && !isHost && (
        <button
          type="button"
          title={`Tip ${room.host.name}`}
          aria-label={`Tip ${room.host.name}`}
          onClick={() => openTip(room.host)}
          className="grid size-11 place-items-center rounded-full max-[22.4375rem]:hidden transition duration-150 hover:bg-white/8 active:scale-90"
        >
          <MetallicNairaCoin id="room-tip" size={26} />
        </button>
      )}
      <IconButton
        label="In-Room Chat"
        icon={MessageCircle}
        pressed={isChatOpen}
        count={isChatOpen ? 0 : messageCount}
        onClick={onToggleChat}
        className={cx(isChatOpen && 'bg-white/14')}
      />
    </div>
  );
}
