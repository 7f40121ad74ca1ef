import './tipHand.css';
import { type MouseEvent, useRef, useState } from 'react';
import { cx, isOverlayOpen, useVisible } from '#/client/kit/index.ts';
import { usePoll } from '#/services/lib/index.ts';

interface CartoonyTipHandProps {
  onClick(event: MouseEvent): void;
  showBadge?: boolean;
  badgeText?: string;
  badgeClassName?: string;
  badgeTextClassName?: string;
  pointLeft?: boolean;
  /** Renders the badge first, with the glove on top of it. */
  badgeBehindHand?: boolean;
  /** Which side of the positioned parent it appears on. */
  placement?: 'left' | 'right';
}

/** On each moving part: a filter on their parent would have to be recomputed whenever they move. */
const SHADOW = 'drop-shadow-[0_10px_14px_rgb(0_0_0/0.55)]';

/** From one gesture of two to three seconds to the next. An endless animation would cost ten times the processor time of the page. */
const GESTURE_EVERY_MS = 10_000;

/** A glove that points at the control beside it. A click does the same as one on that control, so only a pointer needs it. */
export function CartoonyTipHand(props: CartoonyTipHandProps) {
  const { onClick, showBadge = true, badgeText = 'Tip', badgeClassName, badgeTextClassName } = props;
  const { pointLeft = false, badgeBehindHand = false, placement = 'left' } = props;
  const ref = useRef<HTMLButtonElement>(null);
  const isVisible = useVisible(ref);
  const [gestures, setGestures] = useState(0);
  usePoll(() => isVisible && !isOverlayOpen() && setGestures((count) => count + 1), GESTURE_EVERY_MS, { whenVisible: true });
  return (
    <button
      ref={ref}
      type="button"
      aria-hidden
      tabIndex={-1}
      // What is hidden must not take the focus.
      onMouseDown={(event) => event.preventDefault()}
      onClick={onClick}
      className={cx(
        'pointer-events-auto absolute top-1/2 z-20 flex -translate-y-1/2 items-center',
        'transition-transform duration-200 hover:scale-110 active:scale-95 starting:scale-80 starting:opacity-0',
        placement === 'right' ? 'left-full ml-3' : 'right-full mr-2',
      )}
    >
      {/* The key starts the animations again. */}
      <span
        key={gestures}
        className={cx('flex animate-[hand-nudge_850ms_ease-in-out_3] items-center', showBadge && !badgeBehindHand && 'gap-2')}
      >
        {/* The compositor can animate a span, whereas an animated SVG is repainted by the main thread. */}
        <span className="relative z-10 shrink-0 animate-[hand-rock_1250ms_ease-in-out_2]">
          <Glove pointLeft={pointLeft} />
        </span>
        {showBadge && (
          <span
            className={cx(
              'accent -rotate-3 animate-[hand-pulse_1100ms_ease-in-out_2] rounded-full px-3 py-1.5 ring-2 ring-white',
              SHADOW,
              badgeBehindHand && '-order-1 mr-2',
              badgeClassName,
            )}
          >
            <span className={cx('font-mono text-xs font-extrabold whitespace-pre-line uppercase', badgeTextClassName)}>{badgeText}</span>
          </span>
        )}
      </span>
    </button>
  );
}

function Glove({ pointLeft }: { pointLeft: boolean }) {
  return (
    <svg viewBox="0 0 100 100" width="80" height="80" aria-hidden className={cx('max-w-none', SHADOW, pointLeft && '-scale-x-100')}>
      <defs>
        <linearGradient id="tip-glove" x2="0" y2="1">
          <stop stopColor="#fff" />
          <stop offset="0.6" stopColor="#fff3d6" />
          <stop offset="1" stopColor="#ffc95e" />
        </linearGradient>
      </defs>
      <ellipse cx="46" cy="84" rx="28" ry="4" fill="#000" opacity="0.25" />
      <g stroke="#1a1206" strokeWidth="4" strokeLinecap="round" strokeLinejoin="round">
        <path
          d="M30 36c4-8 12-12 21-12h4c5 0 7 3 7 7h24a7 7 0 0 1 0 14H66c4 2 5 8 1 11 3 3 3 9-1 11 1 6-3 10-9 10H44c-7 0-12-4-14-9z"
          fill="url(#tip-glove)"
        />
        <path d="M52 45h14M54 56h12M53 67h11" fill="none" strokeWidth="3" />
        <rect x="10" y="32" width="20" height="42" rx="7" fill="#fff" />
      </g>
      <g fill="#ffae00" stroke="#1a1206" strokeWidth="1.5">
        <circle cx="20" cy="44" r="3.2" />
        <circle cx="20" cy="62" r="3.2" />
        <path d="M90 12l2.6 6.4L99 21l-6.4 2.6L90 30l-2.6-6.4L81 21l6.4-2.6z" />
      </g>
    </svg>
  );
}
