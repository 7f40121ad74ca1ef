import { Repeat2, ShoppingCart } from 'lucide-react';
import { type ReactNode, type Ref, useRef } from 'react';
import { CartoonyTipHand } from '#/client/common/CartoonyTipHand.tsx';
import { LikeSign } from '#/client/common/creatorLike/LikeSign.tsx';
import { MetallicNairaCoin } from '#/client/common/MetallicNairaCoin.tsx';
import { cx, useVisible } from '#/client/kit/index.ts';
import { tipGuideStore } from '#/services/state/tipGuideStore.ts';
import type { CardLike, FeedCardProps } from '../types.ts';
import { countViews, formatEngagement } from './labels.ts';

interface RailButtonProps {
  id: string;
  label: string;
  pressed?: boolean;
  onPress(): void;
  /** Below the sign. */
  text: string;
  textLook?: string;
  children: ReactNode;
}

const RAIL_ITEM = 'flex w-13 flex-col items-center gap-0.5';

function RailButton({ id, label, pressed, onPress, text, textLook = 'text-white', children }: RailButtonProps) {
  return (
    <button
      id={id}
      type="button"
      aria-label={label}
      aria-pressed={pressed}
      onClick={onPress}
      className={cx(RAIL_ITEM, 'min-h-11 justify-center transition-transform duration-150 active:scale-90')}
    >
      {children}
      <span className={cx('font-bold tabular-nums', text.length > 7 ? 'text-2xs tracking-tight' : 'text-xs', textLook)}>{text}</span>
    </button>
  );
}

interface FeedActionRailProps {
  card: FeedCardProps;
  like: CardLike;
  likeIcon: Ref<HTMLSpanElement>;
  shareCount: number;
  /** A hand points at the tip button. */
  showTipGuide: boolean;
  onRepostOptions(): void;
}

/** What can be done with the post, in reach of the thumb. */
export function FeedActionRail({ card, like, likeIcon, shareCount, showTipGuide, onRepostOptions }: FeedActionRailProps) {
  const { post, onOpenStore, onTipClick } = card;
  const { liked, count, identity } = like;
  const isLeft = card.handedness === 'left';

  const tip = () => {
    tipGuideStore.markDiscovered();
    onTipClick(post.creator, post);
  };
  return (
    <div className="flex shrink-0 flex-col items-center justify-end gap-2.5">
      <RailButton
        id={`btn-react-${post.id}`}
        label={`${identity?.isActive ? identity.actionLabel : 'Like'}, ${formatEngagement(count)}`}
        pressed={liked}
        onPress={() => like.toggle()}
        text={formatEngagement(count)}
        textLook={liked ? 'text-red-soft' : undefined}
      >
        <span className="relative grid place-items-center">
          {liked && (
            <span key={count} className="absolute inset-0 animate-[like-ring_500ms_ease-out_both] rounded-full border-2 border-red" />
          )}
          <LikeSign ref={likeIcon} identity={identity} liked={liked} />
        </span>
      </RailButton>
      {post.isEcommerce && (
        <RailButton
          id={`btn-store-${post.id}`}
          label={`Shop, ${post.ecommercePrice || '50'}`}
          onPress={() => onOpenStore?.(post.creator)}
          text={post.ecommercePrice || '50'}
        >
          <ShoppingCart aria-hidden size={23} className="text-white" />
        </RailButton>
      )}
      <RailButton id={`btn-repost-${post.id}`} label={`Repost, ${shareCount}`} onPress={onRepostOptions} text={String(shareCount)}>
        <Repeat2 aria-hidden size={25} className="text-white" />
      </RailButton>
      <Views count={countViews(post.viewsCount)} />
      <div className="relative">
        {showTipGuide && <TipGuide isLeft={isLeft} onTip={tip} />}
        <RailButton id={`btn-tip-${post.id}`} label={`Tip ${post.creator.name}`} onPress={tip} text="TIP" textLook="text-amber">
          <MetallicNairaCoin id={post.id} size={36} />
        </RailButton>
      </div>
    </div>
  );
}

/** The hand only moves on screen: elsewhere its animation would keep the whole page busy. */
function TipGuide({ isLeft, onTip }: { isLeft: boolean; onTip(): void }) {
  const place = useRef<HTMLSpanElement>(null);
  const isSeen = useVisible(place);
  return (
    <span ref={place} className="pointer-events-none absolute inset-0">
      {/* On the left edge there is only room over the media. */}
      {isSeen && <CartoonyTipHand badgeBehindHand={!isLeft} pointLeft={isLeft} placement={isLeft ? 'right' : 'left'} onClick={onTip} />}
    </span>
  );
}

const WAVE = 'M2 20c4-2 6-9 11-9s6 7 11 6 7-11 14-13';
const FLAT = 'M2 22h36';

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
