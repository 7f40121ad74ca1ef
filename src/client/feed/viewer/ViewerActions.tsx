/*
 * Renders the engagement buttons of a post, as a vertical rail over a video or a horizontal bar.
 * One small button component gives them a common look and accessible name, and the handlers come
 * from the `viewer` props, the shared viewer handlers and the overlay state. The two layouts
 * differ in more than direction: the rail puts the like first, while the bar has it third and adds
 * the view count after it.
 */
import { ChartNoAxesColumn, MessageCircle, Repeat2, Send } from 'lucide-react';
import { type MouseEvent, type ReactNode, useRef } from 'react';
import { BookmarkIcon } from '#/client/common/BookmarkIcon.tsx';
import { LikeSign } from '#/client/common/creatorLike/LikeSign.tsx';
import { cx } from '#/client/kit/index.ts';
import { useIsBookmarked } from '#/services/state/engagement.ts';
import { openComments } from '#/services/state/overlays.ts';
import { originalId } from '#/services/state/posts.ts';
import { countViews, formatEngagement } from '../card/labels.ts';
import { trackEngagement } from '../card/trackEngagement.ts';
import type { FeedPostViewerProps } from './types.ts';
import { viewerHandlers } from './viewerHandlers.ts';

interface ActionProps {
  /**
   * The accessible name, which also serves as the tooltip when `title` is missing.
   */
  label: string;
  title?: string;
  /**
   * Left undefined for plain actions, so that `aria-pressed` is omitted and they are not announced
   * as toggles.
   */
  pressed?: boolean;
  /**
   * Receives the event because the repost action needs its click count.
   */
  onClick(event: MouseEvent): void;
  /** Below the icon. */
  text?: string;
  inRail?: boolean;
  children: ReactNode;
}

/**
 * The count is joined to the accessible name, since `aria-label` replaces the button's content for
 * screen readers: "Comments" with the text "12" is read as "Comments, 12". An empty or missing
 * text leaves the label alone.
 */
function Action({ label, title = label, pressed, onClick, text, inRail = false, children }: ActionProps) {
  return (
    <button
      type="button"
      aria-label={text ? `${label}, ${text}` : label}
      title={title}
      aria-pressed={pressed}
      onClick={onClick}
      className={cx(
        'flex min-h-11 min-w-[44px] flex-col items-center gap-0.5 text-xs font-bold text-white tabular-nums transition-transform duration-150 active:scale-90',
        inRail && 'justify-center drop-shadow-[0_1px_4px_rgb(0_0_0/0.6)]',
      )}
    >
      {children}
      {text}
    </button>
  );
}

interface ViewerActionsProps {
  viewer: FeedPostViewerProps;
  /** A vertical rail over a video instead of a horizontal bar below a picture. */
  inRail?: boolean;
}

/** Like, comment, repost, save and share. */
export function ViewerActions({ viewer, inRail = false }: ViewerActionsProps) {
  const { post, like, bookmarkPulse, onBookmark } = viewer;
  const isBookmarked = useIsBookmarked(originalId(post));
  const { identity, liked, count, toggle } = like;
  const { repost, share } = viewerHandlers(viewer);
  // Handed to `toggle` on click, so that the like code gets the icon's element.
  const likeIcon = useRef<HTMLSpanElement>(null);
  // The identity's own wording applies just while it is active. Otherwise the tooltip is "Like"
  // and the accessible name "Like this post".
  const likeLabel = identity?.isActive ? identity.actionLabel : 'Like';

  // Kept in a constant because the two layouts place it at different positions.
  const likeAction = (
    <Action
      key="like"
      label={`${likeLabel} this post`}
      title={likeLabel}
      pressed={liked}
      onClick={() => toggle(likeIcon.current)}
      text={formatEngagement(count)}
      inRail={inRail}
    >
      <LikeSign ref={likeIcon} identity={identity} liked={liked} size={26} />
    </Action>
  );
  return (
    <div
      // In landscape a phone has no room for a column.
      className={cx(
        'flex',
        inRail ? 'flex-col items-center gap-3 [@media(height<500px)]:flex-row [@media(height<500px)]:gap-0' : '-mx-2 justify-between',
      )}
    >
      {inRail && likeAction}
      <Action label="Comments" onClick={() => openComments(post)} text={formatEngagement(post.commentsCount)} inRail={inRail}>
        <MessageCircle aria-hidden size={25} />
      </Action>
      {/* A double tap must not repost twice. */}
      <Action label="Repost" onClick={({ detail }) => detail < 2 && repost()} text={formatEngagement(post.shares)} inRail={inRail}>
        <Repeat2 aria-hidden size={26} />
      </Action>
      {!inRail && (
        <>
          {likeAction}
          <span title="Views" className="flex min-w-[44px] flex-col items-center gap-0.5 text-xs font-bold text-muted tabular-nums">
            <ChartNoAxesColumn aria-label="Views" size={25} />
            {formatEngagement(countViews(post.viewsCount))}
          </span>
        </>
      )}
      <Action
        label="Save post"
        title={isBookmarked ? 'Saved' : 'Save post'}
        pressed={isBookmarked}
        onClick={() => {
          // Tracks the save from the rail and just when the bookmark is being added. Removing one,
          // or saving from the bar, sends nothing from here.
          if (inRail && !isBookmarked) trackEngagement(post, 'save');
          onBookmark();
        }}
        inRail={inRail}
      >
        <BookmarkIcon isBookmarked={isBookmarked} pulse={bookmarkPulse} size={25} />
      </Action>
      <Action label="Share" onClick={share} inRail={inRail}>
        <Send aria-hidden size={23} />
      </Action>
    </div>
  );
}
