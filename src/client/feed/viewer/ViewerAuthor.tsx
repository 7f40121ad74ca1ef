/*
 * Shows a post's author with avatar, name and handle, and opens the profile through the shared
 * viewer handlers, which close the viewer first. The Follow button reports each change back here,
 * where it becomes a toast.
 */
import type { ReactNode } from 'react';
import { relationshipTarget } from '#/client/common/creatorMatch.ts';
import { FollowButton } from '#/client/common/FollowButton.tsx';
import { PersonLine } from '#/client/kit/index.ts';
import { currentUserId } from '#/services/accountScope.ts';
import { notify } from '#/services/lib/index.ts';
import type { FeedPostViewerProps } from './types.ts';
import { viewerHandlers } from './viewerHandlers.ts';

interface ViewerAuthorProps {
  viewer: FeedPostViewerProps;
  /** The toast after following. */
  followedText: string;
  /** Styles the Follow button for use over a video. */
  onMedia?: boolean;
  /**
   * Placed after the Follow button, for example the page's menu button.
   */
  children?: ReactNode;
  className?: string;
}

/** The author with a Follow button. */
export function ViewerAuthor({ viewer, followedText, onMedia, children, className }: ViewerAuthorProps) {
  const { creator } = viewer.post;
  // Also decides whether the Follow button appears. It is left out when there is no target and
  // when the target is the signed-in user.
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
          onToggle={(isFollowing) => notify(isFollowing ? followedText : 'Unfollowed creator', 'success', { subject: 'follow' })}
        />
      )}
      {children}
    </PersonLine>
  );
}
