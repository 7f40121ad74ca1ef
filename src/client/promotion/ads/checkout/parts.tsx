import { Heart } from 'lucide-react';
import type { ReactNode } from 'react';
import { cx, MediaThumb } from '#/client/kit/index.ts';
import type { MockAd } from './mockAd.ts';

/** The like button's state, which both views share. */
export interface MockLike {
  isLiked: boolean;
  likes: number;
  onLike(): void;
}

const RAIL_ITEM = 'flex w-12 flex-col items-center gap-0.5 text-xs font-bold text-white tabular-nums';

/** An item of the action rail. Only some of them react. */
export const RailItem = ({ children }: { children: ReactNode }) => <div className={RAIL_ITEM}>{children}</div>;

interface RailButtonProps {
  label: string;
  pressed: boolean;
  onClick(): void;
  className?: string;
  children: ReactNode;
}

export const RailButton = ({ label, pressed, onClick, className, children }: RailButtonProps) => (
  <button
    type="button"
    aria-label={label}
    aria-pressed={pressed}
    onClick={onClick}
    className={cx(RAIL_ITEM, 'min-h-11 justify-center transition-transform duration-150 active:scale-90', className)}
  >
    {children}
  </button>
);

export const LikeButton = ({ isLiked, likes, onLike }: MockLike) => (
  <RailButton label={`Like, ${likes}`} pressed={isLiked} onClick={onLike} className={isLiked ? 'text-red' : undefined}>
    <Heart aria-hidden size={25} className={isLiked ? 'fill-current' : undefined} />
    {likes}
  </RailButton>
);

/** The still of the ad, or its title when there is no picture. */
export const Still = ({ ad }: { ad: MockAd }) =>
  ad.mediaUrl ? (
    <MediaThumb src={ad.mediaUrl} alt={ad.title} className="size-full" />
  ) : (
    <div className="grid size-full place-items-center bg-raised px-6 text-center text-lg font-extrabold text-white">{ad.title}</div>
  );
