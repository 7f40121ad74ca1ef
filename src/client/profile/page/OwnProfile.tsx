/*
 * Puts together the signed-in user's own profile page: frame, header, action buttons, tabs and the
 * overlays that open from them. The account data passes through `toProfile` and `useDeviceMedia`
 * before it is drawn. Published posts are combined with the user's posts in the home feed, and the
 * header gets them only when the published list itself has loaded. A single state decides which
 * overlay is open, so opening one closes another.
 */
import { Menu, Wallet } from 'lucide-react';
import { useState } from 'react';
import { Button, cx, IconButton, OverlaySlot, onDemand } from '#/client/kit/index.ts';
import { authService } from '#/services/auth/index.ts';
import { useRequest, useStore } from '#/services/lib/index.ts';
import { setOwnBadge, useCurrentUserCard } from '#/services/state/currentUserCard.ts';
import { homeFeed } from '#/services/state/homeFeed.ts';
import { openTab } from '#/services/state/navigation.ts';
import type { AuthUser } from '#/shared/wire/auth.ts';
import { finishOf } from '../looks.ts';
import { copyProfileLink, toProfile } from '../profile.ts';
import { withOwnFeedPosts } from '../tabs/postLists.ts';
import { loadOwnPosts, usePosts } from '../tabs/usePosts.ts';
import { Camera } from './Camera.tsx';
import { ProfileBody } from './ProfileBody.tsx';
import { ProfileFrame } from './ProfileFrame.tsx';
import { ProfileHeader } from './ProfileHeader.tsx';
import { useDeviceMedia } from './useDeviceMedia.ts';

/**
 * Both overlays are loaded on demand, so their code is not part of the page's first load.
 */
const EditProfileScreen = onDemand(() => import('../edit/EditProfileScreen.tsx'));
const ContactVerificationModal = onDemand(() => import('../edit/ContactVerificationModal.tsx'));

interface OwnProfileProps {
  user: AuthUser;
  onOpenMenu(): void;
  onSwitchAccount(): void;
}

export function OwnProfile({ user, onOpenMenu, onSwitchAccount }: OwnProfileProps) {
  // Fetches the public record to bring the badge up to date. `setOwnBadge` puts it on the current
  // user card, which the profile below reads. Without a record the badge stays as it was.
  useRequest(user.id, async () => {
    const record = await authService.getPublicProfile(user.id);
    if (record) setOwnBadge(user.id, record.isVerified);
  });
  // `isVerified` comes after the spread so that the card's value overrides any on the user.
  const profile = useDeviceMedia(toProfile({ ...user, isVerified: useCurrentUserCard()?.isVerified }));
  const published = usePosts(loadOwnPosts);
  const feedPosts = useStore(homeFeed, (state) => state.posts.filter(({ creator }) => creator.id === user.id));
  // Home's posts stand in only after the request has failed. While it is still running the list
  // stays undefined, so a partial list is not taken for the whole. After a failure with two own
  // posts in Home the list has those two; with none it stays undefined.
  const isListed = published.list || (published.hasFailed && feedPosts.length > 0);
  const posts = { ...published, list: isListed ? withOwnFeedPosts(published.list ?? [], feedPosts) : undefined };

  // One value instead of three flags: going from the editor to contact verification replaces
  // 'edit' with 'contact', which closes the editor.
  const [overlay, setOverlay] = useState<'edit' | 'contact' | 'camera' | null>(null);
  const close = () => setOverlay(null);
  // A slow verification can finish after its dialog was closed and the editor opened.
  const closeContact = () => setOverlay((current) => (current === 'contact' ? null : current));
  const finish = finishOf(profile.buttonStyle);
  // Passing this object is what makes the header show its owner controls.
  const owner = { onSwitchAccount, onPostStatus: () => setOverlay('camera') };
  return (
    <ProfileFrame profile={profile} action={<IconButton label="Menu" icon={Menu} variant="soft" className={finish} onClick={onOpenMenu} />}>
      {/* Home has only some of the posts, so their likes are not the total. */}
      <ProfileHeader profile={profile} posts={published.list && posts.list} owner={owner} />
      <ProfileBody profile={profile} posts={posts} isOwn>
        <Button className={cx('grow text-sm!', finish)} onClick={() => setOverlay('edit')}>
          Edit profile
        </Button>
        <Button className={cx('grow text-sm!', finish)} onClick={() => copyProfileLink(profile.username)}>
          Share profile
        </Button>
        <Button icon={Wallet} title="View Wallet" className={cx('grow text-sm!', finish)} onClick={() => openTab('wallet')}>
          Wallet
        </Button>
      </ProfileBody>

      <OverlaySlot open={overlay === 'edit'} onClose={close}>
        {(isOpen) => (
          <EditProfileScreen open={isOpen} onClose={close} profile={profile} user={user} onOpenContact={() => setOverlay('contact')} />
        )}
      </OverlaySlot>
      <OverlaySlot open={overlay === 'contact'} onClose={close}>
        {(isOpen) => <ContactVerificationModal open={isOpen} onClose={closeContact} user={user} />}
      </OverlaySlot>
      {overlay === 'camera' && <Camera onClose={close} />}
    </ProfileFrame>
  );
}
