/*
 * Shows the three numbers under a profile's name and opens the follow lists from two of them.
 * Following and follower counts come from the server, requested under a key made of the account
 * and the viewer's follow state, while likes are summed from the posts that the parent passes in.
 * Until the server has answered, followers fall back to the number on the profile card and the
 * others to a dash. The sheet with the lists is loaded on demand and shares one state for its kind
 * and whether it is open.
 */
import { useState } from 'react';
import { relationshipTarget } from '#/client/common/creatorMatch.ts';
import { OverlaySlot, onDemand, useLast } from '#/client/kit/index.ts';
import { useCurrentUserId } from '#/services/accountScope.ts';
import { formatCount, useRequest } from '#/services/lib/index.ts';
import type { FeedPost } from '#/services/records.ts';
import { socialService } from '#/services/socialService.ts';
import { requireAccount } from '#/services/state/onboarding.ts';
import { followSettled, useIsFollowing } from '#/services/state/relationshipStore.ts';
import type { Profile } from '../profile.ts';
import type { FollowListKind } from './FollowListSheet.tsx';

const FollowListSheet = onDemand(() => import('./FollowListSheet.tsx'));

const UNKNOWN = '–';

/**
 * Without `onClick` the counter is plain text, so that keyboard and screen reader users do not
 * meet a button that does nothing.
 */
export function Counter({ label, value, onClick }: { label: string; value: string; onClick?(): void }) {
  const content = (
    <>
      <span className="block text-lg leading-5 font-extrabold text-white tabular-nums">{value}</span>{' '}
      <span className="block text-sm text-muted">{label}</span>
    </>
  );
  if (!onClick) return <p className="py-1">{content}</p>;
  return (
    <button type="button" onClick={onClick} className="rounded-tail py-1 text-left transition-opacity hover:opacity-80">
      {content}
    </button>
  );
}

/** Following, followers and likes. The first two open their list. */
export function Counters({ profile, posts }: { profile: Profile; posts: FeedPost[] | undefined }) {
  const key = relationshipTarget(profile);
  const isFollowing = useIsFollowing(key);
  // The server counts only for members. It counts again after the user has followed or unfollowed the account.
  const request = useRequest(useCurrentUserId() && `${key} ${isFollowing}`, async () => {
    // Waits for a follow that is still being sent. Counting before that could bring back the
    // number from before the tap.
    await followSettled(key);
    return socialService.getCounts(key);
  });
  const counts = useLast(request.data ?? null, { keep: true });
  // Kind and openness are separate, because closing must leave the kind alone: the sheet is still
  // on screen while it animates out.
  const [list, setList] = useState<{ kind: FollowListKind; isOpen: boolean }>({ kind: 'followers', isOpen: false });
  const open = (kind: FollowListKind) => () => requireAccount('Sign in to see this list.') && setList({ kind, isOpen: true });
  const close = () => setList({ ...list, isOpen: false });
  // No list gives undefined and shows a dash, while an empty list gives a true 0. Posts with 3 and
  // 4 likes give 7.
  const likes = posts?.reduce((sum, post) => sum + post.likes, 0);
  // Cards say "0" when they do not know.
  const followers = counts?.followers.toLocaleString() ?? (profile.followers === '0' ? UNKNOWN : profile.followers);
  return (
    <div className="mt-2.5 flex flex-wrap gap-x-5">
      <Counter label="Following" value={counts?.following.toLocaleString() ?? UNKNOWN} onClick={open('following')} />
      <Counter label="Followers" value={followers} onClick={open('followers')} />
      <Counter label="Likes" value={likes === undefined ? UNKNOWN : formatCount(likes, { upper: true })} />
      <OverlaySlot open={list.isOpen} onClose={close}>
        {(isOpen) => <FollowListSheet open={isOpen} onClose={close} accountId={key} initialKind={list.kind} />}
      </OverlaySlot>
    </div>
  );
}
