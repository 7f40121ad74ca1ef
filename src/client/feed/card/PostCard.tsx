import { type Ref, useRef } from 'react';
import { cx } from '#/client/kit/index.ts';
import type { CreatorProfile } from '#/services/records.ts';
import { useTipGuide } from '#/services/state/tipGuideStore.ts';
import { PostPoll } from '../PostPoll.tsx';
import type { CardLike, FeedCardProps } from '../types.ts';
import { CardCaption } from './CardCaption.tsx';
import { CardFooter } from './CardFooter.tsx';
import type { CardSheet, HiddenState } from './cardState.ts';
import { FeedActionRail } from './FeedActionRail.tsx';
import { FeedMediaBox } from './FeedMediaBox.tsx';
import { PostCardHeader, RepostLine } from './PostCardHeader.tsx';
import { CommentRepostStrip, QuotedCommentCard, QuotedPostCard } from './QuotedBlocks.tsx';
import { useCardTracking } from './useCardTracking.ts';
import { useIsDrawn } from './useIsDrawn.ts';

/** The first cards of the feed show where the tip button is. */
const GUIDED_CARDS = 3;

interface PostCardProps {
  card: FeedCardProps;
  /** The author as they are shown now. */
  creator: CreatorProfile;
  shareCount: number;
  bookmarkPulse: number;
  onBookmark(): void;
  like: CardLike;
  likeIcon: Ref<HTMLSpanElement>;
  mediaIndex: number;
  onMediaIndex(index: number): void;
  ratio: number;
  onMeasured(width: number, height: number): void;
  /** The card has come into view. */
  onSeen(): void;
  onTouchMedia(): void;
  onOpenViewer(): void;
  onOpenSheet(sheet: CardSheet): void;
  onHide(state: HiddenState): void;
}

/** The card as a whole, from its author to the ways to answer. */
export function PostCard(props: PostCardProps) {
  const { card, creator, shareCount, bookmarkPulse, onBookmark, like, likeIcon, onOpenSheet, onHide } = props;
  const { post, postIndex, handedness } = card;
  const root = useRef<HTMLElement>(null);
  const box = useRef<HTMLDivElement>(null);
  const isDrawn = useIsDrawn(root);
  useCardTracking(root, { ...card, mediaUrl: post.mediaUrls[props.mediaIndex] ?? '', isDrawn, onSeen: props.onSeen });

  const { isTipDiscovered } = useTipGuide();
  const showTipGuide = !isTipDiscovered && postIndex !== undefined && postIndex < GUIDED_CARDS;
  const hasOwnMedia = post.mediaUrls.length > 0;
  return (
    <article
      ref={root}
      id={`post-card-${post.id}`}
      aria-label={`Post by ${creator.name}`}
      // A long feed only lays out and paints what is near the screen.
      className="flex flex-col gap-3 px-4 py-3 [contain-intrinsic-height:auto_760px] [content-visibility:auto]"
    >
      <RepostLine {...card} />
      <PostCardHeader card={card} creator={creator} onOpenSheet={onOpenSheet} onHide={onHide} />
      <CardCaption caption={post.caption} />
      <div className={cx('flex items-end gap-2', handedness === 'left' && 'flex-row-reverse')}>
        <FeedMediaBox
          card={card}
          box={box}
          isDrawn={isDrawn}
          showTipGuide={showTipGuide}
          ratio={props.ratio}
          mediaIndex={props.mediaIndex}
          onMediaIndex={props.onMediaIndex}
          onMeasured={props.onMeasured}
          authorName={creator.name}
          like={like}
          onTouch={props.onTouchMedia}
          onOpen={props.onOpenViewer}
        />
        <FeedActionRail
          card={card}
          like={like}
          likeIcon={likeIcon}
          shareCount={shareCount}
          showTipGuide={showTipGuide}
          onRepostOptions={() => onOpenSheet('repost')}
        />
      </div>
      {post.isQuote && post.originalPost && hasOwnMedia && <QuotedPostCard card={card} original={post.originalPost} />}
      {post.isQuote && post.quotedComment && hasOwnMedia && <QuotedCommentCard card={card} comment={post.quotedComment} />}
      {post.isCommentRepost && post.quotedComment && <CommentRepostStrip card={card} comment={post.quotedComment} />}
      {post.poll && <PostPoll postId={post.id} poll={post.poll} onAddToast={card.onAddToast} />}
      <CardFooter
        card={card}
        isDrawn={isDrawn}
        bookmarkPulse={bookmarkPulse}
        onBookmark={onBookmark}
        onShare={() => onOpenSheet('share')}
      />
    </article>
  );
}
