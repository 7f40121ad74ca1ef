/*
 * Draws the bottom of a feed card: the people who liked the post, and the buttons for comments,
 * promotion, sharing and bookmarking. Comments and promotion go straight to the shared state
 * modules. Sharing and bookmarking are only reported to the parent through callbacks. The
 * bookmark's saved state is read from the engagement store, while its animation follows a pulse
 * that the parent supplies.
 */
import { Send, TrendingUp } from 'lucide-react';
import { BookmarkIcon } from '#/client/common/BookmarkIcon.tsx';
import { Avatar, IconButton } from '#/client/kit/index.ts';
import type { FeedPost } from '#/services/records.ts';
import { useIsBookmarked } from '#/services/state/engagement.ts';
import { openComments } from '#/services/state/overlays.ts';
import { originalId } from '#/services/state/posts.ts';
import { promotePost } from '#/services/state/promotion.ts';
import type { FeedCardProps } from '../types.ts';
import { choosePromoteLabel } from './labels.ts';

function Likers({ people }: { people: FeedPost['likedBy'] }) {
  // The row spreads its children to both ends, so an empty span still has to hold the left side.
  // Without it the comments button would move to the left.
  if (people.length === 0) return <span />;
  // The avatars have no visible names, so the joined list becomes the group's label for screen
  // readers.
  const names = people.map(({ name }) => name).join(', ');
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset is for form controls
    <div role="group" aria-label={`People you follow who liked this post: ${names}`} className="flex pl-0.5">
      {people.map(({ id, name, avatar }) => (
        <span key={id} title={name} className="-mr-2 rounded-full ring-2 ring-ground">
          <Avatar src={avatar} name={name} person={name} size={24} className="block" />
        </span>
      ))}
    </div>
  );
}

interface CardFooterProps {
  card: FeedCardProps;
  /** The likers' avatars load only once the card is near the viewport. */
  isRendered: boolean;
  /**
   * Handed on to the icon unchanged. It is separate from the saved state, so that a bookmark that
   * was already saved can be shown without an animation.
   */
  bookmarkPulse: number;
  onBookmark(): void;
  onShare(): void;
}

/** The likers, and the comment, promote, share and bookmark buttons. */
export function CardFooter({ card, isRendered, bookmarkPulse, onBookmark, onShare }: CardFooterProps) {
  const { post } = card;
  // Looks the bookmark up under the original post's id, so a repost shows the saved state of the
  // post it came from. The element id below uses the card's own id instead.
  const isBookmarked = useIsBookmarked(originalId(post));
  // Text and goal come from one call, so the button promotes for the goal that it names.
  const { label, goal } = choosePromoteLabel(post.id);
  return (
    <footer className="flex flex-col gap-2">
      <div className="flex min-h-6 items-center justify-between gap-3">
        <Likers people={isRendered ? post.likedBy : []} />
        <button type="button" onClick={() => openComments(post)} className="touch-target text-sm text-muted">
          View {post.commentsCount.toLocaleString()} comments
        </button>
      </div>
      <div className="flex items-center gap-2 large-text:flex-wrap">
        <button
          type="button"
          title={`Promote post to ${label.toLowerCase()}!`}
          onClick={() => promotePost(post, goal)}
          className="flex h-11 items-center gap-1.5 rounded-full bg-amber/12 px-3 text-left text-xs leading-3.5 font-bold text-amber transition duration-150 large-text:basis-full hover:bg-amber/20 active:scale-95"
        >
          <TrendingUp aria-hidden size={16} className="shrink-0 max-[23.6875rem]:hidden" />
          {label}
        </button>
        {/* The minimum width makes the longest promote label wrap on a phone instead of truncating this text. */}
        <div className="flex h-11 min-w-0 flex-1 items-center rounded-full min-[22.5rem]:min-w-42 bg-card pr-1">
          <button
            type="button"
            onClick={() => openComments(post)}
            className="h-full min-w-0 flex-1 truncate pl-3.5 text-left text-sm text-muted"
          >
            say something...
          </button>
          <IconButton label="Share post" icon={Send} iconSize={17} onClick={onShare} className="touch-target size-9 bg-raised" />
        </div>
        <button
          type="button"
          id={`btn-bookmark-${post.id}`}
          title={isBookmarked ? 'Saved' : 'Save post'}
          aria-label="Save post"
          aria-pressed={isBookmarked}
          onClick={onBookmark}
          className="-mr-1 grid size-11 shrink-0 place-items-center rounded-full"
        >
          <BookmarkIcon isBookmarked={isBookmarked} pulse={bookmarkPulse} />
        </button>
      </div>
    </footer>
  );
}
