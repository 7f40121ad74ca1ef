/*
 * Draws faint logos, pictograms and glows at fixed places behind the Promote screen. Two tables
 * give the height and tilt of each picture, and its position in the table decides the side. The
 * order of the rows therefore matters: a row inserted in the middle sends those after it to the
 * opposite edge.
 */
import {
  ChartColumn,
  ChartLine,
  Clapperboard,
  Eye,
  Lightbulb,
  Megaphone,
  MessageCircleMore,
  MousePointerClick,
  Rocket,
  ShoppingBag,
  Tag,
  Target,
} from 'lucide-react';
import { LOGO_DATA_URL } from '#/client/common/KELUMILogo.tsx';
import { cx, type Icon } from '#/client/kit/index.ts';

/**
 * Three layers for one background-image value. A join without an argument puts in the commas that
 * CSS needs between them.
 */
const GLOWS = [
  'radial-gradient(280px circle at 0 0, rgb(255 106 0 / 0.035), transparent)',
  'radial-gradient(320px circle at 100% 50%, rgb(255 106 0 / 0.03), transparent)',
  'radial-gradient(300px circle at 33% 100%, rgb(255 106 0 / 0.025), transparent)',
].join();

/** Top in percent, size in pixels, tilt in degrees, and the frame. The copies alternate between the left and the right edge. */
const LOGOS: [top: number, size: number, tilt: number, frame?: 'solid' | 'dashed'][] = [
  [5, 38, -12, 'dashed'],
  [8, 30, 10],
  [22, 42, 8, 'solid'],
  [32, 34, -8],
  [48, 46, -16, 'dashed'],
  [62, 32, 14],
  [76, 40, 12, 'solid'],
  [88, 36, -10],
  [94, 44, 6, 'dashed'],
];

/**
 * Takes size and className like the lucide icons, so it can sit among them in PICTOGRAMS. It draws
 * in currentColor and thus gets its colour from the span around it.
 */
function NairaCoin({ size, className }: { size?: number | string; className?: string }) {
  return (
    <svg
      viewBox="0 0 24 24"
      width={size}
      height={size}
      aria-hidden="true"
      className={className}
      fill="none"
      stroke="currentColor"
      strokeWidth="2"
      strokeLinecap="round"
      strokeLinejoin="round"
    >
      <circle cx="12" cy="12" r="10" />
      <path d="M9 16V8l6 8V8M7 11h10M7 13.500h10" />
    </svg>
  );
}

/** Top in percent and tilt in degrees, alternating between the right and the left edge. */
const PICTOGRAMS: [icon: Icon, top: number, tilt: number][] = [
  [Megaphone, 2, 12],
  [Target, 14, -8],
  [ChartLine, 16, 6],
  [Rocket, 29, 14],
  [Tag, 25, -14],
  [MousePointerClick, 40, 8],
  [Clapperboard, 42, -10],
  [Eye, 56, -6],
  [ShoppingBag, 54, 12],
  [Lightbulb, 69, 10],
  [ChartColumn, 71, -8],
  [MessageCircleMore, 83, -12],
  [NairaCoin, 82, 10],
];

/** Faint decoration behind the whole screen. The pictures need room beside the column: behind it, only cut-off edges would show. */
export function PromoteBackdrop() {
  // On screens narrower than the md breakpoint the children are hidden, and only the glows stay,
  // being the background of the container itself. Clicks pass through the layer. Pictograms cycle
  // through 36, 40 and 44 pixels, and those of 36, at index 0, 3, 6 and so on, are the orange
  // ones. The top value is the key, so it may occur only once in each table.
  return (
    <div aria-hidden className="pointer-events-none fixed inset-0 -z-1 overflow-hidden max-md:*:hidden" style={{ backgroundImage: GLOWS }}>
      {LOGOS.map(([top, size, tilt, frame], index) => (
        <span
          key={top}
          className={cx(
            'absolute opacity-16',
            index % 2 ? 'right-6' : 'left-6',
            frame && 'rounded-full border border-white/60 p-1.5',
            frame === 'dashed' && 'border-dashed',
          )}
          style={{ top: `${top}%`, rotate: `${tilt}deg` }}
        >
          <img src={LOGO_DATA_URL} alt="Kelumi" width={size} height={size} className="rounded-full" />
        </span>
      ))}
      {PICTOGRAMS.map(([Pictogram, top, tilt], index) => (
        <span
          key={top}
          className={cx('absolute opacity-17', index % 2 ? 'left-24' : 'right-24', index % 3 ? 'text-muted' : 'text-orange')}
          style={{ top: `${top}%`, rotate: `${tilt}deg` }}
        >
          <Pictogram aria-hidden size={36 + (index % 3) * 4} />
        </span>
      ))}
    </div>
  );
}
