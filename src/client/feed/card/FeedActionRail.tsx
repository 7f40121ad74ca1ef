/*
 * Draws the column of actions beside a post's media, with the view count among them. Likes and
 * repost options go back to the card through its props, while shop and tip open through shared
 * state. The shop button depends on the post and the tip button on whether its creator can be
 * tipped. A first-use guide can add a pointing hand that does the same as the tip button.
 */
import { Repeat2, ShoppingCart } from 'lucide-react';
import type { ReactNode, Ref } from 'react';
import { LikeSign } from '#/client/common/creatorLike/LikeSign.tsx';
import { MetallicNairaCoin } from '#/client/common/MetallicNairaCoin.tsx';
import { cx, LazyBoundary, onDemand } from '#/client/kit/index.ts';
import { useHandedness } from '#/services/state/currentUserCard.ts';
import { openCreatorStore } from '#/services/state/navigation.ts';
import { asOriginal } from '#/services/state/posts.ts';
import { openTip, useCanTip } from '#/services/state/tip.ts';
import { tipGuideStore } from '#/services/state/tipGuideStore.ts';
import type { CardLike, FeedCardProps } from '../types.ts';
import { countViews, formatEngagement, priceLabel } from './labels.ts';

/**
 * The loader expects a default export, so the named component is wrapped in an object that has
 * one.
 */
const CartoonyTipHand = onDemand(async () => ({ default: (await import('#/client/common/CartoonyTipHand.tsx')).CartoonyTipHand }));

interface RailButtonProps {
  id: string;
  label: string;
  /**
   * Left undefined for buttons that are not toggles, which then get no pressed state for screen
   * readers.
   */
  pressed?: boolean;
  onClick(): void;
  /** Shown below the icon. */
  text: string;
  textClassName?: string;
  children: ReactNode;
}

/**
 * Shared by the buttons and the view count, so that all of them line up at one width.
 */
const RAIL_ITEM = 'flex w-13 flex-col items-center gap-0.5';

/**
 * The label replaces the visible text for screen readers, so it has to contain the count or price
 * as well. Text of up to 7 characters keeps the normal size; an eighth makes it smaller, to fit
 * the narrow column.
 */
function RailButton({ id, label, pressed, onClick, text, textClassName = 'text-white', children }: RailButtonProps) {
  return (
    <button
      id={id}
      type="button"
      aria-label={label}
      aria-pressed={pressed}
      onClick={onClick}
      className={cx(RAIL_ITEM, 'min-h-11 justify-center transition-transform duration-150 active:scale-90')}
    >
      {children}
      <span className={cx('font-bold tabular-nums', text.length > 7 ? 'text-2xs tracking-tight' : 'text-xs', textClassName)}>{text}</span>
    </button>
  );
}

interface FeedActionRailProps {
  card: FeedCardProps;
  like: CardLike;
  /**
   * Passed through to the like icon's element, so that the card can reach it from outside the
   * rail.
   */
  likeIcon: Ref<HTMLSpanElement>;
  /** Shows a hand pointing at the tip button. */
  showTipGuide: boolean;
  onRepostOptions(): void;
}

/** The column beside the media: like, shop, repost, view count and tip. */
export function FeedActionRail({ card, like, likeIcon, showTipGuide, onRepostOptions }: FeedActionRailProps) {
  const { post } = card;
  // The count is also the key of the ring around a liked icon: going from 41 to 42 remounts the
  // ring and replays its animation.
  const { liked, count, identity } = like;
  // Affects only the hand in this component; the rail does not position itself.
  const isLeft = useHandedness() === 'left';
  const canTip = useCanTip(post.creator.id);
  const price = priceLabel(post.ecommercePrice);

  // Shared by the hand and the coin button. The guide is marked as discovered before the tip
  // opens, whichever of the two was pressed. The tip refers to the original post, also when this
  // card is a repost.
  const tip = () => {
    tipGuideStore.markDiscovered();
    openTip(post.creator, asOriginal(post));
  };
  return (
    <div className="flex shrink-0 flex-col items-center justify-end gap-2.5">
      <RailButton
        id={`btn-react-${post.id}`}
        label={`${identity?.isActive ? identity.actionLabel : 'Like'}, ${formatEngagement(count)}`}
        pressed={liked}
        onClick={() => like.toggle()}
        text={formatEngagement(count)}
        textClassName={liked ? 'text-red-soft' : undefined}
      >
        <span className="relative grid place-items-center">
          {liked && (
            <span key={count} className="absolute inset-0 animate-[like-ring_500ms_ease-out_both] rounded-full border-2 border-red" />
          )}
          <LikeSign ref={likeIcon} identity={identity} liked={liked} />
        </span>
      </RailButton>
      {post.isEcommerce && (
        <RailButton id={`btn-store-${post.id}`} label={`Shop, ${price}`} onClick={() => openCreatorStore(post.creator)} text={price}>
          <ShoppingCart aria-hidden size={23} className="text-white" />
        </RailButton>
      )}
      <RailButton id={`btn-repost-${post.id}`} label={`Repost, ${post.shares}`} onClick={onRepostOptions} text={String(post.shares)}>
        <Repeat2 aria-hidden size={25} className="text-white" />
      </RailButton>
      <Views count={countViews(post.viewsCount)} />
      {canTip && (
        <div className="relative">
          {/* With the rail on the left, the hand only fits on its right, over the media. */}
          {showTipGuide && (
            <LazyBoundary errorFallback={() => null}>
              <CartoonyTipHand badgeBehindHand={!isLeft} pointLeft={isLeft} placement={isLeft ? 'right' : 'left'} onClick={tip} />
            </LazyBoundary>
          )}
          <RailButton id={`btn-tip-${post.id}`} label={`Tip ${post.creator.name}`} onClick={tip} text="TIP" textClassName="text-amber">
            <MetallicNairaCoin id={post.id} size={36} />
          </RailButton>
        </div>
      )}
    </div>
  );
}

/**
 * An open curve from (2, 20) through (13, 11) and (24, 17) to (38, 4). For the fill, the code
 * below adds a line down to 28, the bottom of the view box, and back to x = 2, which closes the
 * shape.
 */
const WAVE = 'M2 20c4-2 6-9 11-9s6 7 11 6 7-11 14-13';
/**
 * Spans the same width as the wave, from x = 2 to 38, so the icon keeps its size when the count
 * leaves zero.
 */
const FLAT = 'M2 22h36';

/**
 * With a count of 0 the icon is a flat line without a fill; from 1 on it is the wave with a faint
 * area beneath.
 */
function Views({ count }: { count: number }) {
  return (
    <div title="Views" className={RAIL_ITEM}>
      <svg viewBox="0 0 40 28" width="32" height="22" aria-hidden className="text-amber">
        {count > 0 && <path d={`${WAVE}V28H2z`} fill="currentColor" fillOpacity="0.16" />}
        <path
          d={count > 0 ? WAVE : FLAT}
          fill="none"
          stroke="currentColor"
          strokeWidth="2.2"
          strokeLinecap="round"
          strokeLinejoin="round"
        />
      </svg>
      <span className="text-xs font-bold text-white tabular-nums">{formatEngagement(count)}</span>
      <span className="text-2xs font-semibold text-muted">VIEWS</span>
    </div>
  );
}
