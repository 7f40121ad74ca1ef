/*
 * Draws a bookmark that is filled when saved and plays a bounce and a wave for each new pulse.
 */
import '#/client/common/creatorLike/likes.css';
import { Bookmark } from 'lucide-react';
import { cx } from '#/client/kit/index.ts';

interface BookmarkSignProps {
  isBookmarked: boolean;
  /** Every new value above 0 sends out a wave. */
  pulse: number;
  size?: number;
}

/**
 * The pulse is the outer span's key, so going from 1 to 2 remounts it and restarts both
 * animations. At 0 neither plays.
 */
export function BookmarkSign({ isBookmarked, pulse, size = 22 }: BookmarkSignProps) {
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
