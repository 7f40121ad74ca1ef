import { ChartNoAxesColumn, MessageCircle, Repeat2, Send } from 'lucide-react';
import { type ReactNode, useRef } from 'react';
import { LikeSign } from '#/client/common/creatorLike/LikeSign.tsx';
import { cx } from '#/client/kit/index.ts';
import { BookmarkSign } from '../card/BookmarkSign.tsx';
import { countViews, formatEngagement } from '../card/labels.ts';
import { trackEngagement } from '../card/trackEngagement.ts';
import type { FeedPostViewerProps } from '../types.ts';
import { viewerHandlers } from './viewerHandlers.ts';

interface ActionProps {
  label: string;
  title?: string;
  pressed?: boolean;
  onPress(): void;
  /** Under the sign in a rail, beside it in a bar. */
  text?: string;
  inRail?: boolean;
  children: ReactNode;
}

function Action({ label, title = label, pressed, onPress, text, inRail = false, children }: ActionProps) {
  return (
    <button
      type="button"
      aria-label={text ? `${label}, ${text}` : label}
      title={title}
      aria-pressed={pressed}
      onClick={onPress}
      className={cx(
        'flex min-h-11 min-w-11 items-center justify-center gap-1 text-xs font-bold text-white tabular-nums transition-transform duration-150 active:scale-90',
        inRail && 'flex-col gap-0.5 drop-shadow-[0_1px_4px_rgb(0_0_0/0.6)]',
      )}
    >
      {children}
      {text}
    </button>
  );
}

interface ViewerActionsProps {
  viewer: FeedPostViewerProps;
  commentsCount: number;
  /** Stands over a clip; otherwise it is a bar below a picture. */
  inRail?: boolean;
}

/** Like, comment, repost, save and share. */
export function ViewerActions({ viewer, commentsCount, inRail = false }: ViewerActionsProps) {
  const { post, like, isBookmarked, bookmarkPulse, onBookmark, onOpenComments } = viewer;
  const { identity, liked, count, toggle } = like;
  const { repost, share } = viewerHandlers(viewer);
  const likeIcon = useRef<HTMLSpanElement>(null);
  const likes = identity?.isActive ? identity.actionLabel : 'Like';

  const likeAction = (
    <Action
      key="like"
      label={`${likes} this post`}
      title={likes}
      pressed={liked}
      onPress={() => toggle(likeIcon.current)}
      text={formatEngagement(count)}
      inRail={inRail}
    >
      <LikeSign ref={likeIcon} identity={identity} liked={liked} size={26} />
    </Action>
  );
  return (
    <div
      // A phone on its side has no room for a column.
      className={cx(
        'flex items-center',
        inRail ? 'flex-col gap-3 [@media(height<500px)]:flex-row [@media(height<500px)]:gap-0' : 'justify-between',
      )}
    >
      {inRail && likeAction}
      <Action label="Comments" onPress={() => onOpenComments(post)} text={formatEngagement(commentsCount)} inRail={inRail}>
        <MessageCircle aria-hidden size={25} />
      </Action>
      {repost && (
        <Action label="Repost" onPress={repost} text={formatEngagement(post.repostsCount)} inRail={inRail}>
          <Repeat2 aria-hidden size={26} />
        </Action>
      )}
      {!inRail && (
        <>
          {likeAction}
          <span title="Views" className="flex items-center gap-1 text-xs font-bold text-muted tabular-nums">
            <ChartNoAxesColumn aria-label="Views" size={19} />
            {formatEngagement(countViews(post.viewsCount))}
          </span>
        </>
      )}
      <Action
        label="Save post"
        title={isBookmarked ? 'Saved' : 'Save post'}
        pressed={isBookmarked}
        onPress={() => {
          if (inRail && !isBookmarked) trackEngagement(post, 'save');
          onBookmark();
        }}
        inRail={inRail}
      >
        <BookmarkSign isBookmarked={isBookmarked} pulse={bookmarkPulse} size={25} />
      </Action>
      <Action label="Share" onPress={share} inRail={inRail}>
        <Send aria-hidden size={23} />
      </Action>
    </div>
  );
}
