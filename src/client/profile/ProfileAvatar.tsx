/*
 * Draws a profile's photo, with the animated version inside it if there is one. While a new photo
 * of the user's own is being saved, that photo replaces both, under a dark layer with a spinner.
 * The pending photo comes from a shared store.
 */
import AnimatedAvatar from '#/client/common/AnimatedAvatar.tsx';
import { Avatar, Spinner } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { photoChange } from './photo.ts';
import type { Profile } from './profile.ts';

interface ProfileAvatarProps {
  profile: Profile;
  size: number;
  /** Shows a new photo while it is being saved. */
  isOwn: boolean;
}

export function ProfileAvatar({ profile: { avatar, videoAvatarUrl, name }, size, isOwn }: ProfileAvatarProps) {
  // For another person's profile the selected value is constant, so the user's own pending photo
  // cannot appear there.
  const pending = useStore(photoChange, (state) => (isOwn ? state.pending : ''));
  return (
    <span className="relative flex w-fit rounded-full">
      <Avatar src={pending || avatar} name={name} person={name} size={size}>
        {videoAvatarUrl && !pending && (
          <AnimatedAvatar videoUrl={videoAvatarUrl} imageUrl={avatar} name={name} className="size-full object-cover" />
        )}
      </Avatar>
      {pending && (
        <span className="absolute inset-0 grid place-items-center rounded-full bg-black/50 text-white">
          <Spinner size={24} label="Saving photo" />
        </span>
      )}
    </span>
  );
}
