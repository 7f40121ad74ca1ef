/*
 * Offers the actions for one person in the room, chosen by their role, raised hand and microphone.
 * A tap runs the action with that participant and then closes the sheet through its owner, which
 * decides whom it shows.
 */
import { Mic, MicOff, User, UserMinus } from 'lucide-react';
import { Button, PersonLine, Sheet } from '#/client/kit/index.ts';
import type { LiveRoom, RoomParticipant } from '../records.ts';
import { openParticipantProfile } from '../roomsView.ts';
import { hasRaisedHand } from '../standing.ts';
import { approveInRoom, muteInRoom, removeFromRoom } from './moderation.ts';

interface ParticipantActionsProps {
  room: LiveRoom;
  participant: RoomParticipant;
  isOpen: boolean;
  onClose(): void;
}

/** What a host or co-host can do with another participant. */
export function ParticipantActions({ room, participant, isOpen, onClose }: ParticipantActionsProps) {
  const { name, username, avatar, isVerified, isAnonymous, role, muted } = participant;
  // Turns an action into a click handler. The action gets the participant of this render before
  // onClose clears the choice, and the click event is not passed on to it.
  const closeAfter = (action: (participant: RoomParticipant) => void) => () => {
    action(participant);
    onClose();
  };
  // A listener with a raised hand gets View Profile, Approve and Remove. A speaker who is already
  // muted gets View Profile and Remove, as there is no button to unmute someone else. Anonymous
  // people have no View Profile, and an empty avatar is replaced by the host's.
  return (
    <Sheet
      open={isOpen}
      onClose={onClose}
      title={name}
      titleHidden
      closeLabel="Close"
      header={
        <PersonLine
          name={name}
          handle={username}
          avatar={avatar || room.host.avatar}
          verified={isVerified}
          avatarSize={52}
          className="pt-2 pr-10"
        />
      }
    >
      <div className="grid gap-2">
        {!isAnonymous && (
          <Button icon={User} onClick={closeAfter(openParticipantProfile)}>
            View Profile
          </Button>
        )}
        {role === 'listener' && hasRaisedHand(room, participant) && (
          <Button variant="accent" icon={Mic} onClick={closeAfter(approveInRoom)}>
            Approve to Speak
          </Button>
        )}
        {role !== 'listener' && !muted && (
          <Button icon={MicOff} onClick={closeAfter(muteInRoom)}>
            Mute Microphone
          </Button>
        )}
        <Button variant="danger" icon={UserMinus} onClick={closeAfter(removeFromRoom)}>
          Remove from Room
        </Button>
      </div>
    </Sheet>
  );
}
