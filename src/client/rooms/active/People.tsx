/*
 * Draws the people of a room as tiles: the speakers on a stage that shrinks as it fills, and a
 * limited number of listeners in a grid. Both lists use the same tile, and the user's standing
 * decides what a tap on it does. For people the user may moderate, the tap goes to the parent and
 * a Remove button appears; for others it opens the profile. The lists themselves come from the
 * room, so a removal shows up here once the room changes.
 */
import { Mic, MicOff } from 'lucide-react';
import type { ReactNode } from 'react';
import { LevelMeter } from '#/client/common/LevelMeter.tsx';
import { cx, EmptyState, VerifiedBadge } from '#/client/kit/index.ts';
import type { CreatorProfile } from '#/services/records.ts';
import { ignoreSecondClick } from '../parts/ignoreSecondClick.ts';
import { PersonPicture } from '../parts/PersonPicture.tsx';
import { ROLE_RINGS } from '../parts/roleRings.ts';
import type { LiveRoom, RoomParticipant } from '../records.ts';
import { openParticipantProfile } from '../roomsView.ts';
import { hasRaisedHand, ROLE_LABELS, type Standing } from '../standing.ts';
import { removeFromRoom } from './moderation.ts';

/**
 * Limits the tiles, not the count in the heading. With 15 listeners the grid shows 12, the heading
 * says 15 and the line below says +3 others listening.
 */
const MAX_LISTENERS = 12;
const SPEAKING_DELAYS = [0, 150, 300];

/**
 * Speaking takes precedence over muted: the level meter replaces the icon, and the muted state is
 * then not shown.
 */
function MicrophoneMark({ isMuted, isSpeaking }: { isMuted: boolean; isSpeaking: boolean }) {
  const MicIcon = isMuted ? MicOff : Mic;
  return (
    <span
      className={cx(
        'absolute -right-1 -bottom-1 grid size-7 place-items-center rounded-full ring-3 ring-panel',
        isSpeaking ? 'accent' : 'bg-raised',
        !isSpeaking && (isMuted ? 'text-muted' : 'text-white'),
      )}
    >
      {isSpeaking ? (
        <LevelMeter label="Speaking live" delays={SPEAKING_DELAYS} cycle={400} barClassName="bg-ink" className="h-3" />
      ) : (
        <MicIcon role="img" aria-label={isMuted ? 'Muted' : 'Microphone on'} size={14} />
      )}
    </span>
  );
}

interface TileProps {
  participant: RoomParticipant;
  /** The picture's width. */
  size: number;
  /**
   * Left out for listeners, who count as not speaking.
   */
  isSpeaking?: boolean;
  hasHand: boolean;
  /**
   * Whether the user may moderate this person. It changes the target of the tap, adds the Remove
   * button and keeps the tile of an anonymous person enabled.
   */
  isModerated: boolean;
  /**
   * Used when the participant's avatar is empty. Speakers get the host's picture here, while
   * listeners get none and leave that case to PersonPicture.
   */
  fallbackPicture?: string;
  onChoose(participant: RoomParticipant): void;
  /** The lines below the name. */
  children?: ReactNode;
  className: string;
}

/**
 * The Remove button stands beside the large button and not within it, because HTML does not allow
 * a button inside a button. The size also sets the type: a picture above 64 pixels gets the larger
 * name, so 112 does and 64 or 56 does not.
 */
function Tile(props: TileProps) {
  const { participant, size, isSpeaking = false, hasHand, isModerated, fallbackPicture, onChoose, children, className } = props;
  const { name, avatar, isVerified, role, muted, isAnonymous } = participant;
  // An anonymous person has no profile to open, so the button is disabled for them unless this
  // leads to the moderation sheet instead.
  const onClick = () => (isModerated ? onChoose(participant) : openParticipantProfile(participant));
  return (
    <li className={cx('flex flex-col items-center transition duration-300 starting:scale-75 starting:opacity-0', className)}>
      <button
        type="button"
        disabled={isAnonymous && !isModerated}
        onClick={onClick}
        className="flex w-full flex-col items-center rounded-card px-1 transition-transform duration-150 enabled:active:scale-95"
      >
        <span className={cx('relative flex rounded-full transition-transform duration-300', isSpeaking && 'scale-106')}>
          {isSpeaking && (
            <>
              <span className="absolute inset-0 animate-[room-halo_1.8s_ease-out_infinite] rounded-full bg-amber/60" />
              <span className="absolute inset-0 animate-[room-halo_1.8s_ease-out_0.6s_infinite_backwards] rounded-full bg-orange/50" />
            </>
          )}
          <PersonPicture
            src={avatar || fallbackPicture}
            size={size}
            hasRaisedHand={hasHand}
            handLabel="Raised hand to speak"
            className={cx('rounded-full outline-3 outline-offset-3', isSpeaking ? 'outline-amber' : ROLE_RINGS[role])}
          />
          {role !== 'listener' && <MicrophoneMark isMuted={muted} isSpeaking={isSpeaking} />}
        </span>
        <span className="mt-3 flex max-w-full items-center gap-1">
          <span dir="auto" className={cx('truncate font-bold text-white', size > 64 ? 'text-base' : 'text-xs')}>
            {name}
          </span>
          {isVerified && <VerifiedBadge size={10} />}
        </span>
        {children}
      </button>
      {isModerated && (
        <button
          type="button"
          title="Remove from room"
          aria-label={`Remove ${name}`}
          onClick={() => removeFromRoom(participant)}
          className="-mb-2 h-11 px-3 text-xs font-semibold text-red-soft hover:underline"
        >
          Remove
        </button>
      )}
    </li>
  );
}

interface PeopleProps {
  room: LiveRoom;
  standing: Standing;
  user: CreatorProfile;
  /** Called instead of opening the profile when the user may moderate that person. */
  onChoose(participant: RoomParticipant): void;
}

/** The speakers on their stage, and the first listeners below them. */
export function People({ room, standing, user, onChoose }: PeopleProps) {
  // The host's avatar is needed for speakers without a picture of their own.
  const { speakers, listeners, recordingEnabled, host } = room;
  const { canModerate, speakingId } = standing;
  // Moderators get no controls over the host or over themselves. They do get them over another
  // moderator, since no role but the host's is exempt.
  const isModerated = ({ userId, role }: RoomParticipant) => canModerate && role !== 'host' && userId !== user.id;
  // Up to two speakers get pictures of 112 pixels and half a row each. From the third on, pictures
  // are 64 pixels and four fit in a row, so the whole stage changes size at that moment.
  const isSmallStage = speakers.length <= 2;
  // The guard against second clicks sits on the lists and not on the tiles. A removed tile is gone
  // by the second click, which then falls on the neighbour that moved into its place, while the
  // list is still there to notice it. Keys are user ids, so the remaining tiles keep their
  // elements and do not repeat their entrance.
  return (
    <>
      <div className="mt-6 flex items-center justify-between">
        <h3 className="text-sm font-bold text-white">Speakers ({speakers.length})</h3>
        {recordingEnabled && (
          <span className="flex items-center gap-1.5 text-xs font-semibold text-soft">
            <span aria-hidden className="size-2 rounded-full bg-red" />
            Recording On
          </span>
        )}
      </div>
      <ul {...ignoreSecondClick} className="mt-5 flex flex-wrap justify-center gap-y-5">
        {speakers.map((speaker) => (
          <Tile
            key={speaker.userId}
            participant={speaker}
            size={isSmallStage ? 112 : 64}
            isSpeaking={speaker.userId === speakingId}
            hasHand={hasRaisedHand(room, speaker)}
            isModerated={isModerated(speaker)}
            fallbackPicture={host.avatar}
            onChoose={onChoose}
            className={isSmallStage ? 'w-1/2' : 'w-1/4'}
          >
            <span className="text-xs text-muted">{ROLE_LABELS[speaker.role]}</span>
          </Tile>
        ))}
      </ul>
      <h3 className="mt-7 text-sm font-bold text-white">Listeners ({listeners.length.toLocaleString()})</h3>
      {listeners.length === 0 && (
        <EmptyState image="/wumble_expressions/happy.png" title="People who join appear here." className="py-6!" />
      )}
      <ul {...ignoreSecondClick} className="mt-4 grid grid-cols-4 gap-y-4">
        {listeners.slice(0, MAX_LISTENERS).map((listener) => (
          <Tile
            key={listener.userId}
            participant={listener}
            size={56}
            hasHand={hasRaisedHand(room, listener)}
            isModerated={isModerated(listener)}
            onChoose={onChoose}
            className="min-w-0"
          />
        ))}
      </ul>
      {listeners.length > MAX_LISTENERS && (
        <p className="mt-4 text-center text-sm font-semibold text-muted">
          +{(listeners.length - MAX_LISTENERS).toLocaleString()} others listening
        </p>
      )}
    </>
  );
}
