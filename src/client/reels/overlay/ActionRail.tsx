import { Forward, MessageCircle, SmilePlus } from 'lucide-react';
import { type ReactNode, type Ref, useId, useState } from 'react';
import { BookmarkIcon } from '#/client/common/BookmarkIcon.tsx';
import { LikeSign } from '#/client/common/creatorLike/LikeSign.tsx';
import { cx } from '#/client/kit/index.ts';
import { formatCount } from '#/services/lib/index.ts';
import type { ReelItem } from '#/services/records.ts';
import { openTip, useCanTip } from '#/services/state/tip.ts';
import type { ReelBookmark } from '../reelBookmarks.ts';
import type { ReelLike } from '../useReelLike.ts';

const ICON_SIZE = 28;

interface RailButtonProps {
  id?: string;
  label: string;
  /** Shown below the icon. */
  text: string;
  className?: string;
  onClick(): void;
  children: ReactNode;
}

function RailButton({ id, label, text, className, onClick, children }: RailButtonProps) {
  const textId = useId();
  return (
    <button
      id={id}
      type="button"
      title={label}
      aria-label={label}
      aria-describedby={textId}
      onClick={onClick}
      className="flex w-14 flex-col items-center gap-1 rounded-card py-1.5 transition-transform duration-150 active:scale-90"
    >
      {children}
      <span id={textId} className={cx('font-bold tabular-nums', className ?? 'text-xs')}>
        {text}
      </span>
    </button>
  );
}

interface ActionRailProps {
  reel: ReelItem;
  like: ReelLike;
  likeIcon: Ref<HTMLSpanElement>;
  bookmark: ReelBookmark;
  onComments(): void;
  onShare(): void;
  onReact(): void;
  /** Positions the rail. */
  className: string;
}

export function ActionRail({ reel, like, likeIcon, bookmark, onComments, onShare, onReact, className }: ActionRailProps) {
  const [bookmarkTaps, setBookmarkTaps] = useState(0);
  const canTip = useCanTip(reel.creator.id);
  const toggleBookmark = () => {
    setBookmarkTaps(bookmarkTaps + 1);
    bookmark.toggle();
  };
  return (
    <div
      data-own-press
      className={cx(
        'pointer-events-auto absolute isolate grid gap-1 sideways:grid-cols-2 transition-opacity duration-200 *:drop-shadow-[0_1px_2px_rgb(0_0_0/0.8)]',
        // A soft shade keeps the counts readable on a bright picture.
        'before:pointer-events-none before:absolute before:-inset-x-14 before:-inset-y-32 before:-z-1 before:bg-[radial-gradient(closest-side,rgb(0_0_0/0.42)_30%,transparent)]',
        // A cover blocks taps while scrolling. Changing `pointer-events` would restyle every element of every rail.
        'after:absolute after:inset-0 after:hidden group-data-scrolling/feed:opacity-30 group-data-scrolling/feed:after:block',
        className,
      )}
    >
      <RailButton
        id={`reel-like-btn-${reel.id}`}
        label={like.liked ? 'Unlike Reel' : 'Like Reel'}
        text={formatCount(like.count)}
        className={like.liked ? 'rounded-full bg-black/70 px-1.5 text-xs text-red-soft' : undefined}
        onClick={like.toggle}
      >
        <LikeSign ref={likeIcon} identity={like.identity} liked={like.liked} size={30} />
      </RailButton>
      <RailButton label="View and Add Comments" text={formatCount(reel.commentsCount)} onClick={onComments}>
        <MessageCircle aria-hidden size={ICON_SIZE} />
      </RailButton>
      <RailButton label={bookmark.isSaved ? 'Saved to Bookmarks' : 'Save Reel'} text={formatCount(bookmark.count)} onClick={toggleBookmark}>
        <BookmarkIcon isBookmarked={bookmark.isSaved} pulse={bookmarkTaps} size={ICON_SIZE} />
      </RailButton>
      {canTip && (
        <RailButton
          id={`reel-tip-btn-${reel.id}`}
          label="Tip Creator"
          text="DASH"
          className="text-2xs tracking-wider"
          onClick={() => openTip(reel.creator, reel)}
        >
          <img src="/tip-coin.svg" alt="" width={38} height={38} draggable={false} />
        </RailButton>
      )}
      <RailButton label="Share Reel" text={formatCount(reel.sharesCount)} onClick={onShare}>
        <Forward aria-hidden size={ICON_SIZE} />
      </RailButton>
      <RailButton label="Reaction Recorder" text="REACT" className="text-2xs tracking-wider" onClick={onReact}>
        <SmilePlus aria-hidden size={ICON_SIZE} />
      </RailButton>
    </div>
  );
}
