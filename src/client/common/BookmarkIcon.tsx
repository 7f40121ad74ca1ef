/*
 * Draws a bookmark that is filled amber when saved, with a wave and a bounce to accompany a
 * change.
 */
import './creatorLike/likes.css';
import { Bookmark } from 'lucide-react';
import { cx } from '#/client/kit/index.ts';

interface BookmarkIconProps {
  isBookmarked: boolean;
  /** Each new value above 0 replays the animation. */
  pulse: number;
  size?: number;
}

export function BookmarkIcon({ isBookmarked, pulse, size = 22 }: BookmarkIconProps) {
  // A new key makes React mount the span afresh, which restarts the CSS animations. At 0 neither
  // is applied, so nothing moves on first display.
  return (
    <span key={pulse} aria-hidden className="relative inline-grid place-items-center">
      {pulse > 0 && <span className="absolute -inset-1.5 animate-[saved-wave_480ms_ease-out_both] rounded-full border-2 border-amber" />}
      <Bookmark
        size={size}
        className={cx(pulse > 0 && 'animate-[saved-bounce_420ms_ease-out]', isBookmarked ? 'fill-amber text-amber' : 'text-white')}
      />
    </span>
  );
}
