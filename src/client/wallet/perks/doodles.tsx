// Line drawings that decorate the subscriptions hub.
import { cx } from '#/client/kit/index.ts';

const AMBER = 'var(--color-amber)';
const ORANGE = 'var(--color-orange)';
const GREY = 'var(--color-muted)';

interface CowrieDoodleProps {
  className?: string;
  /** The width in pixels. */
  size?: number;
  /** Degrees. */
  rotation?: number;
  strokeColor?: string;
  fillColor?: string;
}

export function CowrieDoodle({
  className,
  size = 46,
  rotation = 0,
  strokeColor = AMBER,
  fillColor = 'rgba(255, 174, 0, 0.08)',
}: CowrieDoodleProps) {
  return (
    <svg
      aria-hidden
      viewBox="0 0 60 78"
      width={size}
      height={size * 1.3}
      fill="none"
      strokeWidth={1.8}
      strokeLinecap="round"
      style={{ rotate: `${rotation}deg`, stroke: strokeColor }}
      className={cx('pointer-events-none shrink-0', className)}
    >
      <ellipse cx={30} cy={39} rx={26} ry={35} strokeWidth={2.5} style={{ fill: fillColor }} />
      <ellipse cx={30} cy={39} rx={19} ry={28} />
      <path d="M30 16q6 23 0 46q-6-23 0-46z" strokeWidth={1.5} fillOpacity={0.4} style={{ fill: strokeColor }} />
      <path d="M20 24h20M18 30h24M18 48h24M20 54h20" />
      <path d="M17 36h26M17 42h26" strokeWidth={2} />
    </svg>
  );
}

const COWRIES = [
  { className: 'top-4 right-2 opacity-30', size: 44, rotation: 22, strokeColor: ORANGE },
  { className: 'top-70 -left-3 opacity-25', size: 38, rotation: 35, strokeColor: GREY },
  { className: 'top-85 -right-3 opacity-25', size: 42, rotation: -25, strokeColor: AMBER },
  { className: 'top-130 left-1 opacity-25', size: 36, rotation: -12, strokeColor: ORANGE },
  { className: 'top-145 right-2 opacity-25', size: 38, rotation: 15, strokeColor: GREY },
  { className: 'bottom-10 left-3 opacity-30', size: 44, rotation: -30, strokeColor: AMBER },
  { className: 'right-3 bottom-12 opacity-30', size: 40, rotation: 20, strokeColor: ORANGE },
];

const zigzag = (x: number, y: number, teeth: number) => `M${x} ${y}${'l10 10 10-10'.repeat(teeth)}`;
const CURL = 'M0 30C0 5 36 0 38 22c1 15-20 16-20 4 0-6 9-7 10-1';

const Dot = ({ x, y, className = 'fill-orange' }: { x: number; y: number; className?: string }) => (
  <circle cx={x} cy={y} r={2.5} stroke="none" className={className} />
);

const MirroredCurls = () => (
  <>
    <path d={CURL} />
    <path d={CURL} transform="scale(-1 1)" />
  </>
);

/** Fills its positioned parent. Content above it must be positioned too. */
export function AfricanDoodlesBackground() {
  return (
    <div aria-hidden className="pointer-events-none absolute inset-0 overflow-hidden select-none">
      <svg
        aria-hidden
        viewBox="0 0 450 950"
        preserveAspectRatio="xMidYMin slice"
        fill="none"
        strokeWidth={1.8}
        strokeLinecap="round"
        className="size-full stroke-amber opacity-25"
      >
        <pattern id="african-tribal-chevrons" width={60} height={60} patternUnits="userSpaceOnUse">
          <path d="M0 15l30 15 30-15M0 27l30 15 30-15" strokeWidth={1.2} className="stroke-muted/60" />
          <Dot x={30} y={22} className="fill-amber" />
        </pattern>
        <rect width={450} height={950} fill="url(#african-tribal-chevrons)" stroke="none" opacity={0.6} />
        <path d={zigzag(120, 6, 10)} />
        <g transform="translate(50 100) scale(.75)">
          <MirroredCurls />
          <path d="M-14 38h28" className="stroke-muted" />
          <Dot x={0} y={4} />
        </g>
        <g transform="translate(400 120) scale(.75)">
          <circle r={24} strokeDasharray="4 5" />
          <circle r={13} className="stroke-muted" />
          <path d="M0-30v-8M0 30v8M30 0h8M-30 0h-8" />
          <Dot x={0} y={0} className="fill-amber" />
        </g>
        <path d={zigzag(6, 420, 3)} />
        <path d={zigzag(6, 432, 3)} className="stroke-orange" />
        <Dot x={16} y={412} className="fill-amber" />
        <Dot x={56} y={412} className="fill-amber" />
        <g transform="translate(410 430) scale(.75)">
          <MirroredCurls />
          <path d="M-38 24Q-34 48 0 62q34-14 38-38" />
          <Dot x={0} y={70} />
        </g>
        <g transform="translate(209 890) scale(.85)">
          <path d={CURL} />
          <path d="M-24 30h14M48 30h14" className="stroke-muted" />
          <Dot x={19} y={42} />
        </g>
      </svg>
      <div className="absolute top-3 left-2 opacity-30">
        <CowrieDoodle size={40} rotation={-18} />
        <p className="text-[0.5rem] font-bold tracking-[0.2em] text-amber/70">KELUMI</p>
      </div>
      {COWRIES.map(({ className, ...cowrie }) => (
        <CowrieDoodle key={className} {...cowrie} className={cx('absolute', className)} />
      ))}
    </div>
  );
}
