import { Check, UserPlus } from 'lucide-react';
import { Button } from '#/client/kit/index.ts';
import { dismissActionNotification } from '#/services/state/actionNotices.ts';
import { requireAccount } from '#/services/state/onboarding.ts';
import { relationshipStore, useIsFollowing } from '#/services/state/relationshipStore.ts';

interface FollowButtonProps {
  accountId: string;
  name: string;
  /** Replaces the default toast, so that the caller can show its own. */
  onToggle?(isFollowing: boolean): void;
  /** Replaces the default error message when the server cannot be reached. */
  failure?: string;
  /** Styled for use on top of an image or video. */
  onMedia?: boolean;
  className?: string;
}

/** Follows or unfollows an account. All buttons for the same account stay in sync. */
export function FollowButton({ accountId, name, onToggle, failure, onMedia = false, className }: FollowButtonProps) {
  const isFollowing = useIsFollowing(accountId);
  const toggle = () => {
    if (!requireAccount('Sign in to follow people.')) return;
    const follows = relationshipStore.toggleFollow(accountId, name, failure);
    if (!onToggle) return;
    dismissActionNotification();
    onToggle(follows);
  };
  return (
    <Button
      size="small"
      variant={onMedia ? 'outline' : isFollowing ? 'soft' : 'accent'}
      icon={onMedia ? (isFollowing ? Check : UserPlus) : undefined}
      onClick={toggle}
      className={className}
    >
      {isFollowing ? 'Following' : 'Follow'}
      <span className="sr-only"> {name}</span>
    </Button>
  );
}
