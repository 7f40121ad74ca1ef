/*
 * Shows another account's page, starting from the card that led to it. `VisitedProfile` requests
 * the public record and the posts, then lays the record over the card and hands one merged profile
 * to `LoadedProfile`. If no record arrives, a card with a name is still enough to draw the page.
 * `LoadedProfile` reads follow, mute and block state from the relationship store under a single
 * key, and a block swaps the body for a notice with an unblock button.
 */
import { Ban, Crown, Ellipsis, Flag, UserMinus, UserPlus, UserRoundX, Volume2, VolumeX } from 'lucide-react';
import { useEffect, useState } from 'react';
import { relationshipTarget } from '#/client/common/creatorMatch.ts';
import { MetallicNairaCoin } from '#/client/common/MetallicNairaCoin.tsx';
import { Button, cx, EmptyState, IconButton, Menu, OverlaySlot, onDemand } from '#/client/kit/index.ts';
import { authService } from '#/services/auth/index.ts';
import { formatHandle, useRequest } from '#/services/lib/index.ts';
import type { CreatorProfile } from '#/services/records.ts';
import { openCreatorStore, openMessages } from '#/services/state/navigation.ts';
import { requireAccount } from '#/services/state/onboarding.ts';
import { profileUpdated } from '#/services/state/profileUpdated.ts';
import { refreshRelationship, useRelationships } from '#/services/state/relationshipStore.ts';
import { openTip } from '#/services/state/tip.ts';
import { finishOf } from '../looks.ts';
import { type Profile, toProfile } from '../profile.ts';
import { loadCreatorPosts, type Posts, usePosts } from '../tabs/usePosts.ts';
import { ProfileBody } from './ProfileBody.tsx';
import { ProfileFrame } from './ProfileFrame.tsx';
import { ProfileHeader } from './ProfileHeader.tsx';
import { ProfileSkeleton, TopBar } from './placeholders.tsx';
import { withoutDeviceMedia } from './useDeviceMedia.ts';

/**
 * `ReportSheet` is a named export, so the loader wraps it in an object with a `default` field.
 * `VipClubDialog` is a default export already and needs no wrapping.
 */
const ReportSheet = onDemand(async () => ({ default: (await import('#/client/common/ReportSheet.tsx')).ReportSheet }));
const VipClubDialog = onDemand(() => import('./VipClubDialog.tsx'));

/**
 * Fetches the record and passes its name and pictures on to the cards already loaded. A missing
 * avatar or video goes out as an empty text, the form an unset text has in `Profile`. Without a
 * record nothing is sent, and the empty result goes back to the caller.
 */
async function loadPublicProfile(identifier: string) {
  const record = await authService.getPublicProfile(identifier);
  // The cards that led here may be older than this record.
  if (record)
    profileUpdated.send({
      id: record.id,
      username: record.username,
      avatar: record.avatar ?? '',
      videoAvatarUrl: record.videoAvatarUrl ?? '',
    });
  return record;
}

/** Another account's profile. `card` is what the screen that opened it knew about the account. */
export function VisitedProfile({ card }: { card: CreatorProfile }) {
  // The same identifier serves as the request's key and as the argument of the load, so the two
  // must stay in step.
  const identifier = relationshipTarget(card);
  const { data: record, isLoading, reload } = useRequest(identifier, () => loadPublicProfile(identifier));
  // Posts are loaded from the card, so this call does not need the record. Both hooks must stay
  // above the early returns below, because React needs the same hooks in the same order on each
  // render.
  const posts = usePosts(() => loadCreatorPosts(card));
  if (isLoading) return <ProfileSkeleton />;
  // A link gives only the handle.
  if (!record && !card.name) {
    // Reached when there is neither a record nor a name to show. A card that has a name skips this
    // and is drawn from its own fields, with the badge off.
    return (
      <>
        <TopBar />
        <EmptyState
          icon={UserRoundX}
          title="This profile could not be opened."
          action={<Button onClick={reload}>Try again</Button>}
          className="mt-16"
        >
          Check the link and your connection.
        </EmptyState>
      </>
    );
  }
  // Only the server's record can show the badge.
  return <LoadedProfile profile={withoutDeviceMedia(toProfile({ ...card, isVerified: false, ...record }))} posts={posts} />;
}

/**
 * Draws the page once there is a profile to show. It is a separate component so that its hooks
 * start after loading, with a complete profile.
 */
function LoadedProfile({ profile, posts }: { profile: Profile; posts: Posts }) {
  const { name } = profile;
  const handle = formatHandle(profile.username);
  // Follow, mute, block and report all use this key. Mixing in another identifier, such as the
  // handle, could make a button change one entry while the page reads a different one.
  const key = relationshipTarget(profile);
  const relationships = useRelationships();
  const isFollowing = relationships.isFollowing(key);
  const isMuted = relationships.isMuted(key);
  const isBlocked = relationships.isMutuallyBlocked(key);
  // Asks for a fresh relationship when the page opens and again if the key changes. `void` drops
  // the promise, since React would otherwise take the effect's return value for a cleanup
  // function.
  useEffect(() => void refreshRelationship(key), [key]);

  // One value holds the open overlay, so the report sheet and the VIP dialog cannot both be open.
  const [overlay, setOverlay] = useState<'report' | 'vip' | null>(null);
  const close = () => setOverlay(null);
  const finish = finishOf(profile.buttonStyle);
  const toggleFollow = () => relationships.toggleFollow(key, name);
  // The reload waits for the unblock to finish. Started earlier, it could still get the empty list
  // of a blocked account.
  const unblock = async () => {
    await relationships.unblock(key, name);
    // The server lists no posts of a blocked account.
    posts.reload();
  };

  // Entries that evaluate to `false` stand for options that do not apply: a blocked account loses
  // Follow and VIP Club but keeps mute, unblock and report. For Report, `requireAccount` is asked
  // first, and the sheet opens if it returns a truthy value.
  const options = (
    <Menu
      trigger={<IconButton label="Options" icon={Ellipsis} variant="soft" className={finish} />}
      items={[
        !isBlocked && {
          label: `${isFollowing ? 'Unfollow' : 'Follow'} ${handle}`,
          icon: isFollowing ? UserMinus : UserPlus,
          onSelect: toggleFollow,
        },
        !isBlocked && { label: 'VIP Club', icon: Crown, onSelect: () => setOverlay('vip') },
        isMuted
          ? { label: 'Unmute posts', icon: Volume2, onSelect: () => relationships.unmute(key, name) }
          : { label: 'Mute posts', icon: VolumeX, onSelect: () => relationships.mute(key, name) },
        isBlocked
          ? { label: 'Unblock account', icon: Ban, onSelect: unblock }
          : { label: 'Block account', icon: Ban, danger: true, onSelect: () => relationships.block(key, name) },
        { label: 'Report', icon: Flag, danger: true, onSelect: () => requireAccount('Sign in to send a report.') && setOverlay('report') },
      ]}
    />
  );

  // While the account is blocked, the header gets `undefined` instead of the post list and
  // `ProfileBody` is not rendered, so posts held from before the block do not stay on screen. The
  // overlays sit outside that choice, which lets the report sheet open for a blocked account too.
  return (
    <ProfileFrame profile={profile} action={options}>
      <ProfileHeader profile={profile} posts={isBlocked ? undefined : posts.list} />
      {isBlocked ? (
        <EmptyState
          icon={Ban}
          title="You blocked this account"
          action={<Button onClick={unblock}>Unblock Account</Button>}
          className="mt-6"
        >
          You cannot see posts, reels, or profile content from {handle}.
        </EmptyState>
      ) : (
        <ProfileBody profile={profile} posts={posts} isOwn={false}>
          <Button variant={isFollowing ? 'soft' : 'accent'} className={cx('flex-1 text-sm!', isFollowing && finish)} onClick={toggleFollow}>
            {isFollowing ? 'Following' : 'Follow'}
          </Button>
          <Button
            className={cx('flex-1 text-sm!', finish)}
            onClick={() => requireAccount('Sign in to send messages.') && openMessages(profile)}
          >
            Message
          </Button>
          <Button title="Tip" className={cx('gap-1.5! text-sm!', finish)} onClick={() => openTip(profile)}>
            <MetallicNairaCoin id="profile" size={22} />
            TIP
          </Button>
          <IconButton
            label="VIP Store"
            icon={Crown}
            iconSize={20}
            variant="soft"
            className={cx('px-0! text-amber! ring-1 ring-hairline ring-inset', finish)}
            onClick={() => requireAccount('Sign in to open the store.') && openCreatorStore(profile)}
          />
        </ProfileBody>
      )}
      <OverlaySlot open={overlay === 'report'} onClose={close}>
        {(isOpen) => (
          <ReportSheet
            open={isOpen}
            onClose={close}
            contentId={key}
            title="Report account"
            question={`Help us understand why you are reporting ${handle}:`}
          />
        )}
      </OverlaySlot>
      <OverlaySlot open={overlay === 'vip'} onClose={close}>
        {(isOpen) => <VipClubDialog open={isOpen} onClose={close} name={name} />}
      </OverlaySlot>
    </ProfileFrame>
  );
}
