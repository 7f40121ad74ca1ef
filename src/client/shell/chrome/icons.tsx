import { useId } from 'react';
import { cx } from '#/client/kit/index.ts';

export function HomeIcon({ className, isActive = false }: { className: string; isActive?: boolean }) {
  return (
    <svg aria-hidden="true" viewBox="0 0 256 256" className={className}>
      <path
        d="M32 112 128 28l96 84v94a18 18 0 0 1-18 18h-42v-60a18 18 0 0 0-18-18h-36a18 18 0 0 0-18 18v60H50a18 18 0 0 1-18-18z"
        strokeWidth="20"
        strokeLinejoin="round"
        className={isActive ? 'fill-white stroke-white' : 'fill-none stroke-current'}
      />
    </svg>
  );
}

/** An equaliser behind a play button. */
export function ReelsIcon({ className }: { className: string }) {
  const gradientId = useId();
  return (
    <svg aria-hidden="true" viewBox="0 0 240 240" className={cx('opacity-75', className)}>
      <linearGradient id={gradientId} x1="0" y1="0" x2="0" y2="240" gradientUnits="userSpaceOnUse">
        <stop stopColor="var(--color-amber)" />
        <stop offset="1" stopColor="var(--color-orange)" />
      </linearGradient>
      <path d="M20 92v56M70 44v152M120 20v200M170 44v152M220 92v56" stroke={`url(#${gradientId})`} strokeWidth="36" strokeLinecap="round" />
      <path d="M0 130 170 10M70 230l170-120" strokeWidth="8" className="stroke-black" />
      <circle cx="120" cy="120" r="72" className="fill-black" />
      <circle cx="120" cy="120" r="62" pathLength="16" strokeDasharray="1" strokeWidth="7" className="fill-none stroke-white" />
      <circle cx="120" cy="120" r="48" className="fill-white" />
      <path d="M106 97v46l39-23z" strokeWidth="6" strokeLinejoin="round" className="fill-black stroke-black" />
    </svg>
  );
}
