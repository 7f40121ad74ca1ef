/*
 * Lists the people of a room in panels for requests, speakers and listeners, with the moderation
 * buttons that the user may use beside each name. `Row` draws the person and takes the buttons as
 * children, so the rules about who may act on whom are in the three lists. The buttons call the
 * store with the ids of the room and the person. Nothing is copied into local state: the lists are
 * drawn from the `room` prop on each render.
 */
import { Crown, MicOff, UserMinus, X } from 'lucide-react';
import type { ReactNode } from 'react';
import { PanelBlock } from '#/client/common/PanelBlock.tsx';
import { Button, IconButton, Sheet, VerifiedBadge } from '#/client/kit/index.ts';
import { formatHandle } from '#/services/lib/index.ts';
import { liveRoomsStore } from './liveRoomsStore.ts';
import { ignoreSecondClick } from './parts/ignoreSecondClick.ts';
import { PersonPicture } from './parts/PersonPicture.tsx';
import type { LiveRoom, RoomParticipant } from './records.ts';
import { closeParticipants, openParticipantProfile, useRoomUser } from './roomsView.ts';
import { getStanding, hasRaisedHand, ROLE_LABELS } from './standing.ts';

/**
 * The panel's title counts everyone, but only the first listeners get a row: with 40 listeners it
 * says 40 above 15 rows. The others cannot be invited or removed from here until they move up in
 * the list.
 */
const MAX_LISTENERS = 15;

interface RowProps {
  participant: RoomParticipant;
  /**
   * Used when the person's avatar is missing or empty. Requests and speakers fall back to the
   * host's picture, while listeners pass none.
   */
  fallbackPicture?: string;
  /**
   * The caller decides, because each list finds it differently: a request implies it, a speaker
   * has a flag, and a listener is looked up with `hasRaisedHand`.
   */
  hasHand: boolean;
  detail: string;
  /** The moderation buttons. */
  children?: ReactNode;
}

/**
 * The picture and name form one button that opens the profile, disabled for an anonymous
 * participant. The moderation buttons stand beside it, since HTML does not allow a button inside a
 * button.
 */
function Row({ participant, fallbackPicture, hasHand, detail, children }: RowProps) {
  const { name, avatar, isVerified, isAnonymous } = participant;
  return (
    <li className="flex flex-wrap items-center justify-end">
      <button
        type="button"
        disabled={isAnonymous}
        onClick={() => openParticipantProfile(participant)}
        className="flex min-w-39 flex-1 items-center gap-2.5 rounded-card py-1 text-left"
      >
        <PersonPicture src={avatar || fallbackPicture} size={44} hasRaisedHand={hasHand} handLabel="Requested to speak" />
        <span className="min-w-0">
          <span className="flex items-center gap-1">
            <span dir="auto" className="truncate font-bold text-white">
              {name}
            </span>
            {isVerified && <VerifiedBadge size={10} />}
          </span>
          <span className="block truncate text-sm text-muted">{detail}</span>
        </span>
      </button>
      {/* Overlapping the buttons' transparent edges leaves more of the row to the name. */}
      {children && <span className="flex items-center *:-mx-0.5">{children}</span>}
    </li>
  );
}

/**
 * The click guard is on the list, not on a row, because an action can remove a row and bring the
 * next one under the pointer. A second click would then hit another person.
 */
const List = ({ children }: { children: ReactNode }) => (
  <ul {...ignoreSecondClick} className="grid grid-cols-1 gap-2">
    {children}
  </ul>
);

/** Everyone in the active room, with the requests to speak for those who may approve them. */
export function RoomParticipantManagementModal({ room, isOpen }: { room: LiveRoom; isOpen: boolean }) {
  const user = useRoomUser();
  // `canModerate` brings the requests panel and the buttons in the rows; making someone a co-host
  // takes `isHost` as well. Both affect only what is drawn here.
  const { isHost, canModerate } = getStanding(room, user);
  const { id, host, speakers, listeners, speakerRequests } = room;
  // A function that returns an element, not a component, so it can use the room's `id` directly.
  // Speakers and listeners share it; a request has its own Decline button.
  const removeButton = ({ userId }: RoomParticipant) => (
    <IconButton
      label="Remove from room"
      icon={UserMinus}
      iconSize={19}
      onClick={() => liveRoomsStore.removeParticipant(id, userId)}
      className="text-red-soft!"
    />
  );

  // Without `canModerate` the requests panel is left out altogether, while speakers and listeners
  // are still listed, only without buttons.
  return (
    <Sheet open={isOpen} onClose={closeParticipants} title="Participants & Requests" closeLabel="Close" size="large">
      {canModerate && (
        <PanelBlock title={`✋ Speaker Requests (${speakerRequests.length})`}>
          {speakerRequests.length === 0 && <p className="text-sm text-muted">No pending speaker requests right now.</p>}
          <List>
            {speakerRequests.map((request) => (
              <Row key={request.userId} participant={request} fallbackPicture={host.avatar} hasHand detail={formatHandle(request.username)}>
                <Button size="small" variant="accent" onClick={() => liveRoomsStore.approveSpeakerRequest(id, request.userId)}>
                  Approve
                </Button>
                <IconButton
                  label="Decline"
                  icon={X}
                  iconSize={19}
                  variant="faint"
                  onClick={() => liveRoomsStore.rejectSpeakerRequest(id, request.userId)}
                />
              </Row>
            ))}
          </List>
        </PanelBlock>
      )}

      <PanelBlock title={`Speakers & Hosts (${speakers.length})`}>
        <List>
          {speakers.map((speaker) => {
            // The host's row and the user's own row get no buttons, so nobody can remove the host
            // or themselves from this list.
            const { userId, role, muted } = speaker;
            // For a host, the row of an unmuted speaker has four buttons: mute, make co-host, back
            // to listener and remove. The row of a muted co-host has only the last two. There is
            // no button to unmute someone else.
            return (
              <Row
                key={userId}
                participant={speaker}
                fallbackPicture={host.avatar}
                hasHand={Boolean(speaker.raisedHand)}
                detail={`${ROLE_LABELS[role]} • ${muted ? 'Muted' : 'Active'}`}
              >
                {canModerate && role !== 'host' && userId !== user.id && (
                  <>
                    {!muted && (
                      <IconButton label="Mute mic" icon={MicOff} iconSize={19} onClick={() => liveRoomsStore.muteSpeaker(id, userId)} />
                    )}
                    {isHost && role !== 'cohost' && (
                      <IconButton label="Make Co-host" icon={Crown} iconSize={19} onClick={() => liveRoomsStore.assignCoHost(id, userId)} />
                    )}
                    <Button
                      size="small"
                      title="Move back to Listener"
                      className="px-3!"
                      onClick={() => liveRoomsStore.moveSpeakerToListener(id, userId)}
                    >
                      Listener
                    </Button>
                    {removeButton(speaker)}
                  </>
                )}
              </Row>
            );
          })}
        </List>
      </PanelBlock>

      <PanelBlock title={`Listeners (${listeners.length})`}>
        {listeners.length === 0 && <p className="text-sm text-muted">No public listeners currently.</p>}
        <List>
          {listeners.slice(0, MAX_LISTENERS).map((listener) => (
            <Row
              key={listener.userId}
              participant={listener}
              hasHand={hasRaisedHand(room, listener)}
              detail={formatHandle(listener.username)}
            >
              {canModerate && listener.userId !== user.id && (
                <>
                  <Button size="small" onClick={() => liveRoomsStore.inviteListenerToSpeak(id, listener.userId)}>
                    Invite
                  </Button>
                  {removeButton(listener)}
                </>
              )}
            </Row>
          ))}
        </List>
      </PanelBlock>
    </Sheet>
  );
}
