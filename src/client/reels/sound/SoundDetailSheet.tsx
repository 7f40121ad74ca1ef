import {
  Bookmark,
  BookmarkCheck,
  ChartNoAxesColumn,
  Clapperboard,
  Heart,
  Lock,
  Music2,
  Share2,
  TrendingUp,
  UserCheck,
  UserPlus,
} from 'lucide-react';
import type { ReactNode } from 'react';
import { MetallicNairaCoin } from '#/client/common/MetallicNairaCoin.tsx';
import { Button, EmptyState, FullScreen, IconButton, MediaThumb } from '#/client/kit/index.ts';
import { useCurrentUserId } from '#/services/accountScope.ts';
import { copyAndNotify, formatCount, formatHandle, notify } from '#/services/lib/index.ts';
import type { ReelItem } from '#/services/records.ts';
import { dismissActionNotification } from '#/services/state/actionNotices.ts';
import { postLink } from '#/services/state/appLinks.ts';
import { openProfile } from '#/services/state/navigation.ts';
import { requireAccount } from '#/services/state/onboarding.ts';
import { relationshipStore, useIsFollowing } from '#/services/state/relationshipStore.ts';
import { openTip } from '#/services/state/tip.ts';
import type { ReelSound } from './reelSound.ts';
import { SoundPlayer } from './SoundPlayer.tsx';
import { useSavedSound } from './useSavedSound.ts';

interface SoundDetailSheetProps {
  sound: ReelSound;
  reelsUsingSound: ReelItem[];
  onUseSound(): void;
  onSelectReel(reelId: string): void;
  onClose(): void;
}

const COMING_SOON = [
  { title: 'Trending Sounds', icon: TrendingUp },
  { title: 'Sound Analytics', icon: ChartNoAxesColumn },
];

export default function SoundDetailSheet({ sound, reelsUsingSound, onUseSound, onSelectReel, onClose }: SoundDetailSheetProps) {
  const creator = sound.originalCreator;
  const isOwn = useCurrentUserId() === creator.id;
  const isFollowing = useIsFollowing(creator.id);
  const { isSaved, isSaving, toggle: toggleSaved } = useSavedSound(sound);
  const canReuse = sound.allowSoundReuse;
  const toggleFollow = () => {
    if (!requireAccount('Sign in to follow people.')) return;
    const handle = formatHandle(creator.username);
    const follows = relationshipStore.toggleFollow(creator.id, creator.name);
    dismissActionNotification();
    notify(follows ? `Following ${handle}` : `Unfollowed ${handle}`, follows ? 'success' : 'gold', { subject: 'follow' });
  };
  const share = () => copyAndNotify(postLink(sound.reelId), 'Audio link copied to clipboard');

  return (
    <FullScreen
      open
      back
      glow
      title="Kelumi Sound Studio"
      onClose={onClose}
      action={<IconButton label="Share Sound" icon={Share2} iconSize={20} onClick={share} />}
      footer={
        canReuse && (
          <Button variant="accent" size="large" fullWidth icon={Clapperboard} onClick={onUseSound}>
            Use this sound
          </Button>
        )
      }
    >
      <div className="pt-2">
        <SoundPlayer sound={sound} videoCount={reelsUsingSound.length} onOpenCreator={() => openProfile(creator)} />
      </div>
      <Button fullWidth icon={isSaved ? BookmarkCheck : Bookmark} loading={isSaving} onClick={toggleSaved} className="mt-3">
        {isSaved ? 'Saved to Library' : 'Save Sound'}
      </Button>
      <div className="mt-3 grid grid-cols-4 gap-2">
        <ActionTile label={canReuse ? 'Use Sound' : 'Locked'} disabled={!canReuse} onClick={onUseSound}>
          {canReuse ? <Clapperboard size={22} /> : <Lock size={22} />}
        </ActionTile>
        <ActionTile label="Tip" disabled={isOwn} onClick={() => openTip(creator)}>
          <MetallicNairaCoin id="sound" size={24} />
        </ActionTile>
        <ActionTile label="Share" onClick={share}>
          <Share2 size={22} />
        </ActionTile>
        <ActionTile label={isFollowing ? 'Following' : 'Follow'} disabled={isOwn} onClick={toggleFollow}>
          {isFollowing ? <UserCheck size={22} className="text-amber" /> : <UserPlus size={22} />}
        </ActionTile>
      </div>

      <div className="mt-7 mb-3 flex items-baseline justify-between gap-3">
        <h3 className="text-lg font-extrabold text-white">Videos Using This Sound</h3>
        <p className="shrink-0 text-sm text-muted tabular-nums">{reelsUsingSound.length} posts</p>
      </div>
      {reelsUsingSound.length === 0 && (
        <EmptyState icon={Music2} title="Be the first to create with this sound!">
          Tap "Use this sound" below to jump into the camera studio.
        </EmptyState>
      )}
      <div className="grid grid-cols-3 gap-1.5">
        {reelsUsingSound.map((reel) => (
          <ReelTile key={reel.id} reel={reel} isOriginal={reel.id === sound.reelId} onClick={() => onSelectReel(reel.id)} />
        ))}
      </div>

      <h3 className="mt-7 mb-3 text-lg font-extrabold text-white">Coming Soon</h3>
      <div className="grid grid-cols-2 gap-2">
        {COMING_SOON.map(({ title, icon: CardIcon }) => (
          <div key={title} className="rounded-card p-3.5 text-muted ring-1 ring-hairline ring-inset">
            <CardIcon aria-hidden size={20} />
            <p dir="auto" className="mt-2 text-sm font-bold">
              {title}
            </p>
            <p className="text-xs">Coming Soon</p>
          </div>
        ))}
      </div>
    </FullScreen>
  );
}

function ActionTile({ label, children, ...rest }: { label: string; disabled?: boolean; onClick(): void; children: ReactNode }) {
  return (
    <button
      type="button"
      {...rest}
      className="flex flex-col items-center gap-1.5 rounded-card bg-card py-3 text-xs font-bold text-white transition active:scale-95 enabled:hover:bg-raised disabled:opacity-45"
    >
      <span aria-hidden className="grid size-6 place-items-center">
        {children}
      </span>
      {label}
    </button>
  );
}

function ReelTile({ reel, isOriginal, onClick }: { reel: ReelItem; isOriginal: boolean; onClick(): void }) {
  return (
    <button type="button" onClick={onClick} className="relative overflow-hidden rounded-card text-white">
      <MediaThumb src={reel.posterUrl || reel.videoUrl} alt={reel.caption} className="aspect-9/16" />
      {isOriginal && (
        <span className="accent absolute top-1.5 left-1.5 rounded-full px-2 py-0.5 text-2xs font-extrabold">Original Video</span>
      )}
      <span className="shade-up absolute inset-x-0 bottom-0 flex items-center gap-1 px-2 pt-8 pb-2 text-xs font-bold tabular-nums">
        <Heart aria-label="Likes" size={12} className="fill-white" />
        {formatCount(reel.likesCount, { upper: true })}
      </span>
    </button>
  );
}
