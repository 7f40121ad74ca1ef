import { useId } from 'react';
import { cx } from '../helpers/cx.ts';

/** Centres of the eight petals around the middle. */
const PETALS = ['50 22', '70 30', '78 50', '70 70', '50 78', '30 70', '22 50', '30 30'];

export function VerifiedBadge({ size = 16, className }: { size?: number; className?: string }) {
  const gradientId = useId();
  return (
    <svg
      viewBox="0 0 100 100"
      width={size}
      height={size}
      role="img"
      aria-label="Verified"
      className={cx('shrink-0 select-none', className)}
    >
      <linearGradient id={gradientId} x2="0" y2="1">
        <stop stopColor="#fff" />
        <stop offset="1" />
      </linearGradient>
      <g fill="#ff8a00">
        {PETALS.map((centre) => {
          const [cx, cy] = centre.split(' ');
          return <circle key={centre} cx={cx} cy={cy} r="18" />;
        })}
        <circle cx="50" cy="50" r="32" />
      </g>
      <circle cx="50" cy="50" r="44" fill={`url(#${gradientId})`} opacity=".15" />
      <path d="M34 51l11 11 22-23" fill="none" stroke="#fff" strokeWidth="10" strokeLinecap="round" strokeLinejoin="round" />
    </svg>
  );
}
