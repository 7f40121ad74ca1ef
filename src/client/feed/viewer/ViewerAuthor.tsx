import type { ReactNode } from 'react';
import { FollowButton } from '#/client/common/FollowButton.tsx';
import { PersonLine } from '#/client/kit/index.ts';
import { currentUserId } from '#/services/accountScope.ts';
import { relationshipTarget } from '../card/labels.ts';
import type { FeedPostViewerProps } from '../types.ts';
import { viewerHandlers } from './viewerHandlers.ts';

interface ViewerAuthorProps {
  viewer: FeedPostViewerProps;
  /** What to say after a press on "Follow". */
  followed: string;
  /** Stands on the clip. */
  onMedia?: boolean;
  children?: ReactNode;
  className?: string;
}

/** Who made the post, with the way to follow them. */
export function ViewerAuthor({ viewer, followed, onMedia, children, className }: ViewerAuthorProps) {
  const { creator } = viewer.post;
  const target = relationshipTarget(creator);
  return (
    <PersonLine
      name={creator.name}
      avatar={creator.avatar}
      avatarSize={40}
      handle={creator.username}
      verified={creator.isVerified}
      onOpen={viewerHandlers(viewer).openProfile}
      className={className}
    >
      {target && target !== currentUserId() && (
        <FollowButton
          accountId={target}
          name={creator.name}
          onMedia={onMedia}
          onToggle={(isFollowing) => viewer.onAddToast(isFollowing ? followed : 'Unfollowed creator', 'success')}
        />
      )}
      {children}
    </PersonLine>
  );
}
