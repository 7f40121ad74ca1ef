import './levelMeter.css';
import type { CSSProperties } from 'react';
import { cx } from '#/client/kit/index.ts';

interface LevelMeterProps {
  /** One bar per delay, in milliseconds. */
  delays: readonly number[];
  /** The length of one pulse in milliseconds. */
  cycle: number;
  /** False shows flat, grey bars. */
  active?: boolean;
  /** Tooltip and accessible name. Omit it where the text next to the meter says the same. */
  label?: string;
  barClassName?: string;
  className?: string;
}

/** Bars that pulse while there is sound. They do not follow it. */
export function LevelMeter({ delays, cycle, active = true, label, barClassName = 'bg-amber', className }: LevelMeterProps) {
  return (
    <span
      title={label}
      {...(label ? { role: 'img', 'aria-label': label } : { 'aria-hidden': true })}
      className={cx('flex h-4 shrink-0 items-center gap-0.5', className)}
    >
      {delays.map((delay) => (
        <span
          key={delay}
          style={{ '--cycle': `${cycle}ms`, animationDelay: `${delay}ms` } as CSSProperties}
          className={cx(
            'h-full w-0.75 rounded-full',
            active
              ? `motion-safe:animate-[level-meter_var(--cycle)_ease-in-out_infinite_backwards] ${barClassName}`
              : 'scale-y-25 bg-muted',
          )}
        />
      ))}
    </span>
  );
}
