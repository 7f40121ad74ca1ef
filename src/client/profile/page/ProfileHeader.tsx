/*
 * Shows who a profile belongs to: name, handle, audio intro and counters on one side, the avatar
 * on the other. `owner` switches on the account menu, the status button and photo changes, so the
 * same header serves visitors without them. For an owner without a photo, a hint takes the place
 * of the photo viewer and tapping the avatar goes straight to choosing one. Otherwise the avatar
 * opens a dialog with the large photo, from which an owner can also replace it.
 */
import { ChevronDown, Pause, Plus, Volume2 } from 'lucide-react';
import { useState } from 'react';
import { CartoonyTipHand } from '#/client/common/CartoonyTipHand.tsx';
import { Avatar, Button, cx, Dialog, VerifiedBadge } from '#/client/kit/index.ts';
import { formatHandle, useStore } from '#/services/lib/index.ts';
import type { FeedPost } from '#/services/records.ts';
import { ProfileAvatar } from '../ProfileAvatar.tsx';
import { changeProfilePhoto, hasChangedAvatar, photoChange } from '../photo.ts';
import type { Profile } from '../profile.ts';
import { useIntroPlayer } from '../useAudioPreview.ts';
import { Counters } from './Counters.tsx';

interface ProfileHeaderProps {
  profile: Profile;
  posts: FeedPost[] | undefined;
  /** Set on the user's own profile. */
  owner?: { onSwitchAccount(): void; onPostStatus(): void };
}

/** Name, handle and counters beside the avatar. */
export function ProfileHeader({ profile, posts, owner }: ProfileHeaderProps) {
  const { name, username, avatar, videoAvatarUrl, audioIntroUrl, isVerified } = profile;
  const [isViewingPhoto, setViewingPhoto] = useState(false);
  // An empty `pending` means that no photo is being saved.
  const isSavingPhoto = useStore(photoChange, ({ pending }) => pending !== '');
  // A video avatar counts as a photo. An avatar whose address contains 'kelumi-logo' counts as
  // none, just like an empty one.
  const lacksPhoto = !videoAvatarUrl && (!avatar || avatar.includes('kelumi-logo'));
  // All four conditions must hold. The hint goes away while a photo is being saved, and it stays
  // away once `hasChangedAvatar` reads 'true', even if the avatar is removed later.
  const showsHint = owner && lacksPhoto && !isSavingPhoto && hasChangedAvatar.read() !== 'true';
  // Title and label follow the same flag as the click handler, so what is announced matches what a
  // tap does.
  const photoLabel = showsHint ? 'Add your profile photo' : 'View profile photo';
  // Built once because it is used twice: inside the account button for the owner, and bare in the
  // heading for others.
  const nameText = (
    <span dir="auto" className="line-clamp-2 min-w-0 wrap-anywhere">
      {name}
    </span>
  );
  // Closes the dialog first, so that it is not left open over the photo change with the old
  // picture in it.
  const replacePhoto = () => {
    setViewingPhoto(false);
    changeProfilePhoto();
  };
  // The name shrinks by its length: 13 characters still get the large size on wide screens, 14 get
  // the small one. The intro button is keyed by its address, so a new recording gets a new button
  // and player state instead of inheriting those of the old one. The dialog shows the still
  // `avatar` even when the profile has a video avatar.
  return (
    <header className="flex items-start gap-3 px-5">
      {/* The hint gets a row of its own, so that it does not cover the name. */}
      <div className={cx('min-w-0 flex-1', showsHint && 'pt-18')}>
        <div className="flex items-center gap-1.5">
          <h1
            aria-label={name}
            className={cx('min-w-0 font-extrabold text-white', name.length > 13 ? 'text-xl' : 'text-2xl max-[23.75rem]:text-xl')}
          >
            {owner ? (
              <button
                type="button"
                title="Tap to switch or add account"
                aria-label="Switch or add account"
                onClick={owner.onSwitchAccount}
                className="touch-target flex max-w-full items-center gap-1 rounded-tail text-left"
              >
                {nameText}
                <ChevronDown aria-hidden size={18} className="shrink-0 text-muted" />
              </button>
            ) : (
              nameText
            )}
          </h1>
          {isVerified && <VerifiedBadge size={16} />}
        </div>
        <div className="flex items-center gap-2">
          <p className="truncate text-muted">{formatHandle(username || 'creator')}</p>
          {audioIntroUrl && <IntroButton key={audioIntroUrl} url={audioIntroUrl} />}
        </div>
        <Counters profile={profile} posts={posts} />
      </div>

      <div className="relative shrink-0">
        <button
          type="button"
          title={photoLabel}
          aria-label={photoLabel}
          onClick={showsHint ? changeProfilePhoto : () => setViewingPhoto(true)}
          className="block rounded-full"
        >
          <ProfileAvatar profile={profile} size={96} isOwn={Boolean(owner)} />
        </button>
        {showsHint && (
          <div className="absolute top-9 -left-1 scale-75">
            <CartoonyTipHand
              onClick={changeProfilePhoto}
              badgeBehindHand
              badgeText={'Add your\nprofile photo'}
              badgeClassName="w-max"
              badgeTextClassName="block font-sans!"
            />
          </div>
        )}
        {owner && (
          <button
            type="button"
            title="Post status"
            aria-label="Post status"
            onClick={owner.onPostStatus}
            className="touch-target accent absolute! right-0 bottom-0 grid size-7 place-items-center rounded-full ring-3 ring-ground"
          >
            <Plus aria-hidden size={18} strokeWidth={3} />
          </button>
        )}
      </div>

      <Dialog
        open={isViewingPhoto}
        onClose={() => setViewingPhoto(false)}
        title={name || 'Profile photo'}
        closeLabel="Close"
        actions={
          owner && (
            <Button variant="accent" onClick={replacePhoto}>
              Change profile photo
            </Button>
          )
        }
      >
        <div className="flex justify-center pt-4">
          <Avatar src={avatar} name="Profile photo" size={256} className="ring-2 ring-white/10" />
        </div>
      </Dialog>
    </header>
  );
}

/**
 * A component of its own, so that the player hook runs only for profiles that have an intro. Hooks
 * cannot be called conditionally inside the header.
 */
function IntroButton({ url }: { url: string }) {
  const { isPlaying, toggle } = useIntroPlayer(url);
  // The capitalised name is needed: JSX would treat a lower-case tag as an HTML element.
  const Icon = isPlaying ? Pause : Volume2;
  // The `aria-label` stays the same while playing because `aria-pressed` already tells the state.
  // Changing both would announce it twice. Only the title and the icon switch.
  return (
    <button
      type="button"
      title={isPlaying ? 'Pause audio intro' : 'Listen to audio introduction and pronunciation (15s max)'}
      aria-label="Listen to audio introduction and pronunciation"
      aria-pressed={isPlaying}
      onClick={toggle}
      className={cx(
        'touch-target grid size-7 shrink-0 place-items-center rounded-full',
        isPlaying ? 'accent animate-pulse' : 'bg-white/10 text-amber',
      )}
    >
      <Icon aria-hidden size={15} />
    </button>
  );
}
