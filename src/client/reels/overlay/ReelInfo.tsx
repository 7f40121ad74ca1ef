import { relationshipTarget } from '#/client/common/creatorMatch.ts';
import './reelInfo.css';
import { Music2, Reply } from 'lucide-react';
import AnimatedAvatar from '#/client/common/AnimatedAvatar.tsx';
import { FollowButton } from '#/client/common/FollowButton.tsx';
import { LevelMeter } from '#/client/common/LevelMeter.tsx';
import { isReelClip } from '#/client/feed/index.ts';
import { Avatar, cx, DemoNote, VerifiedBadge } from '#/client/kit/index.ts';
import { formatDuration, formatHandle, notify } from '#/services/lib/index.ts';
import type { CreatorProfile, ReelItem } from '#/services/records.ts';
import { openProfile } from '#/services/state/navigation.ts';
import { isReaction } from '../feedReels.ts';
import type { ReactionReelRecord } from '../reaction/reactionRecord.ts';
import { captionPreview } from '../reelFormat.ts';
import { jumpToReel, openReelSheet, setReelFlag, useReelFlag } from '../reelsScreen.ts';
import { ReelSeriesBadge } from '../series/ReelSeriesBadge.tsx';
import { ReelChip } from './ReelChip.tsx';

interface ReelInfoProps {
  reel: ReelItem;
  /** The author as displayed. */
  creator: CreatorProfile;
  isOwn: boolean;
  isActive: boolean;
  isPlaying: boolean;
}

/** The block at the foot of a reel: series, creator, caption and sound. */
export function ReelInfo({ reel, creator, isOwn, isActive, isPlaying }: ReelInfoProps) {
  const showProfile = () => {
    openProfile(creator);
    notify(`Opening profile of ${creator.name || 'Creator'}`, 'success', { isOpening: true });
  };
  return (
    <div className="flex flex-col items-start gap-2.5 *:pointer-events-auto">
      <ReelSeriesBadge reel={reel} />
      {isReaction(reel) && <ReactedTo reel={reel} />}
      <div data-own-press className="flex max-w-full items-center gap-x-3 max-[21rem]:flex-wrap">
        <button type="button" onClick={showProfile} className="flex min-h-11 min-w-0 items-center gap-2.5 rounded-full">
          <Avatar src={creator.avatar} person={creator.name} size={40} className="ring-[1.5px] ring-white/90">
            {isActive && creator.videoAvatarUrl && (
              <AnimatedAvatar videoUrl={creator.videoAvatarUrl} imageUrl={creator.avatar} name="" className="size-full object-cover" />
            )}
          </Avatar>
          <span dir="auto" className="truncate font-extrabold text-shadow-md">
            {creator.name}
          </span>
          {creator.isVerified && <VerifiedBadge className="-ml-1" />}
        </button>
        {!isOwn && <FollowButton accountId={relationshipTarget(reel.creator)} name={creator.name} />}
      </div>
      <Caption reel={reel} />
      {reel.location && (
        <p className="text-sm text-shadow-md">
          📍 <bdi>{reel.location}</bdi>
        </p>
      )}
      {isReelClip(reel) && <SoundChip reel={reel} isPlaying={isPlaying} />}
    </div>
  );
}

function ReactedTo({ reel }: { reel: ReactionReelRecord }) {
  return (
    <>
      <DemoNote variant="glass">Only you can see this reaction. It is gone when the app is closed or reloaded.</DemoNote>
      <ReelChip icon={Reply} title="Tap to jump to original Reel" onClick={() => jumpToReel(reel.parentReelId)}>
        <span className="truncate">
          Reacted to <b className="font-extrabold">{formatHandle(reel.parentCreatorHandle)}</b> at {formatDuration(reel.reactedAtTimestamp)}
        </span>
      </ReelChip>
    </>
  );
}

function Caption({ reel: { id, caption } }: { reel: ReelItem }) {
  const isExpanded = useReelFlag('captionExpanded', id);
  const { text, isCut } = captionPreview(caption);
  if (!text) return null;
  return (
    <p
      dir="auto"
      data-own-press
      className={cx(
        'max-h-[36dvh] max-w-full overflow-y-auto whitespace-pre-line text-shadow-md [scrollbar-width:none]',
        isCut && isExpanded && 'rounded-card bg-black/55 px-3 py-2',
      )}
    >
      {isCut && isExpanded ? caption : text}{' '}
      {isCut && (
        <button
          type="button"
          aria-expanded={isExpanded}
          onClick={() => setReelFlag('captionExpanded', id)}
          className="font-extrabold whitespace-nowrap text-soft -outline-offset-2"
        >
          {isExpanded ? 'see less' : '...see more'}
        </button>
      )}
    </p>
  );
}

const METER_DELAYS = [0, 300, 150];

function SoundChip({ reel, isPlaying }: { reel: ReelItem; isPlaying: boolean }) {
  const isNamed = !['', 'original sound'].includes(reel.musicTitle.trim().toLowerCase());
  const text = `${isNamed ? reel.musicTitle : `Original Sound - ${reel.creator.name}`} • Original Sound`;
  const animationPlayState = isPlaying ? 'running' : 'paused';
  return (
    <ReelChip icon={Music2} title="Tap to view Audio details & create Reel" onClick={() => openReelSheet('sound', reel)}>
      <span className="w-40 overflow-hidden mask-r-from-85%">
        <span className="flex w-max animate-[reel-marquee_12s_linear_infinite] *:pr-6" style={{ animationPlayState }}>
          <span>{text}</span>
          <span aria-hidden>{text}</span>
        </span>
      </span>
      <LevelMeter delays={METER_DELAYS} cycle={1200} active={isPlaying} />
    </ReelChip>
  );
}
