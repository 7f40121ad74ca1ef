/*
 * Draws the icon inside a like button in one of three states: an empty box, the creator's emoji or
 * a heart. The box has its full size in each state, so nothing shifts when the identity arrives.
 * It is hidden from assistive technology, so the button needs its own label.
 */
import './likes.css';
import { Heart } from 'lucide-react';
import type { Ref } from 'react';
import { cx } from '#/client/kit/index.ts';
import { CreatorInteractionIcon } from '../CreatorInteractionIcon.tsx';
import type { CreatorIdentity } from './useCreatorLike.ts';

interface LikeSignProps {
  /** The icon is empty until the identity has loaded. */
  identity: CreatorIdentity | undefined;
  /**
   * Changes only the heart. The emoji looks the same whether liked or not.
   */
  liked: boolean;
  size?: number;
  ref?: Ref<HTMLSpanElement>;
}

/** The icon of a like button: a heart, or the creator's Custom Like emoji. */
export function LikeSign({ identity, liked, size = 24, ref }: LikeSignProps) {
  return (
    <span
      ref={ref}
      aria-hidden
      className="inline-grid place-items-center"
      style={{ width: size, height: size, color: identity?.isActive ? identity.accentColor || undefined : undefined }}
    >
      {identity?.isActive ? (
        <CreatorInteractionIcon emoji={identity.iconEmoji} size={size} />
      ) : (
        identity && (
          <Heart
            size={size}
            className={cx(
              'transition duration-200 ease-spring',
              liked ? 'scale-110 fill-red text-red drop-shadow-[0_0_8px_rgb(255_0_51/0.55)]' : 'text-white drop-shadow-sm',
            )}
          />
        )
      )}
    </span>
  );
}
