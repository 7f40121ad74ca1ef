import { type Ref, useRef } from 'react';
import { cx } from '#/client/kit/index.ts';
import type { CreatorProfile } from '#/services/records.ts';
import { useHandedness } from '#/services/state/currentUserCard.ts';
import { requireAccount } from '#/services/state/onboarding.ts';
import { originalId } from '#/services/state/posts.ts';
import { useTipGuide } from '#/services/state/tipGuideStore.ts';
import type { CardLike, FeedCardProps } from '../types.ts';
import { CardCaption } from './CardCaption.tsx';
import { CardFooter } from './CardFooter.tsx';
import { CardPoll } from './CardPoll.tsx';
import type { CardSheet, HiddenState } from './cardState.ts';
import { FeedActionRail } from './FeedActionRail.tsx';
import { FeedMediaBox } from './FeedMediaBox.tsx';
import { PostCardHeader, RepostLine } from './PostCardHeader.tsx';
import { QuotedContent } from './QuotedContent.tsx';
import { useCardTracking } from './useCardTracking.ts';
import { useIsRendered } from './useIsRendered.ts';

/** How many cards at the top of the feed show the tip guide. */
const GUIDED_CARDS = 3;

interface PostCardProps {
  card: FeedCardProps;
  /** The result of `displayCreator`. */
  creator: CreatorProfile;
  isOwn: boolean;
  bookmarkPulse: number;
  onBookmark(): void;
  like: CardLike;
  likeIcon: Ref<HTMLSpanElement>;
  mediaIndex: number;
  onMediaIndex(index: number): void;
  ratio: number;
  onMeasured(width: number, height: number): void;
  /** Called when the card scrolls into view. */
  onSeen(): void;
  onTouchMedia(): void;
  onOpenViewer(): void;
  onOpenSheet(sheet: CardSheet): void;
  onHide(state: HiddenState): void;
}

/** The layout of a visible card: header, caption, media, actions and footer. */
export function PostCard(props: PostCardProps) {
  const { card, creator, isOwn, bookmarkPulse, onBookmark, like, likeIcon, onOpenSheet, onHide } = props;
  const { post, postIndex } = card;
  const handedness = useHandedness();
  const root = useRef<HTMLElement>(null);
  const box = useRef<HTMLDivElement>(null);
  // With `content-visibility`, the browser first paints an empty card of an estimated height, and then moves what is below it.
  const isFirst = postIndex === 0;
  const isRendered = useIsRendered(root) || isFirst;
  useCardTracking(root, { ...card, mediaUrl: post.mediaUrls[props.mediaIndex] ?? '', isRendered, onSeen: props.onSeen });

  const { isTipDiscovered } = useTipGuide();
  const showTipGuide = !isTipDiscovered && !isOwn && postIndex !== undefined && postIndex < GUIDED_CARDS;
  return (
    <article
      ref={root}
      id={`post-card-${post.id}`}
      aria-label={`Post by ${creator.name}`}
      className={cx(
        'flex flex-col gap-3 px-4 py-3',
        // Skips layout and paint for cards far from the viewport.
        !isFirst && '[contain-intrinsic-height:auto_calc(var(--card-height,49rem)-1.5rem)] [content-visibility:auto]',
      )}
    >
      <RepostLine post={post} />
      <PostCardHeader post={post} creator={creator} onOpenSheet={onOpenSheet} onHide={onHide} />
      <CardCaption caption={post.caption} />
      <div className={cx('flex items-end gap-2', handedness === 'left' && 'flex-row-reverse')}>
        <FeedMediaBox
          card={card}
          box={box}
          isRendered={isRendered}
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
          showTipGuide={showTipGuide}
          onRepostOptions={() => requireAccount('Sign in to repost.') && onOpenSheet('repost')}
        />
      </div>
      {(post.isQuote || post.isCommentRepost) && <QuotedContent card={card} />}
      {post.poll && <CardPoll postId={originalId(post)} poll={post.poll} />}
      <CardFooter
        card={card}
        isRendered={isRendered}
        bookmarkPulse={bookmarkPulse}
        onBookmark={onBookmark}
        onShare={() => onOpenSheet('share')}
      />
    </article>
  );
}
