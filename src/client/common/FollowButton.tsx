import { Check, UserPlus } from 'lucide-react';
import { Button } from '#/client/kit/index.ts';
import { dismissActionNotification } from '#/services/state/actionNotices.ts';
import { relationshipStore, useIsFollowing } from '#/services/state/relationshipStore.ts';

interface FollowButtonProps {
  accountId: string;
  name: string;
  /** Tells of the change in the screen's own words, in place of the usual notice. */
  onToggle?(isFollowing: boolean): void;
  /** Said in place of the usual words when the server cannot be reached. */
  failure?: string;
  /** Stands on a picture or a clip. */
  onMedia?: boolean;
  className?: string;
}

/** Follows an account, or no longer. Every button of the same account changes with it. */
export function FollowButton({ accountId, name, onToggle, failure, onMedia = false, className }: FollowButtonProps) {
  const isFollowing = useIsFollowing(accountId);
  const toggle = () => {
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
