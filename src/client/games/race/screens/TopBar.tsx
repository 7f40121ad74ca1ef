/*
 * Shows the run's condition, the way to the goal and the buttons for camera, pause, radio, sound
 * and closing. Values flow one way: each part selects what it needs from the session's store, and
 * the buttons call the session's functions, passing the whole session. Closing is the exception
 * and goes to the parent through `onClose`. The buttons leave the keyboard focus where it was,
 * since a driving key must not press them.
 */
import { Fuel, Heart, Pause, Play, Video, Volume2, VolumeX, X } from 'lucide-react';
import { cx, type Icon, IconButton } from '#/client/kit/index.ts';
import { formatNaira, useStore } from '#/services/lib/index.ts';
import { nextCamera, nextStation, type RaceSession, toggleMute, togglePause } from '../play/session.ts';
import { GOAL_DISTANCE } from '../rules/run.ts';

/**
 * The comparison is strict: 46 is green, and 45 is already red.
 */
const LOW_HEALTH = 45;
/**
 * At 25 or less the fuel bar turns red and, where motion is allowed, pulses.
 */
const LOW_FUEL = 25;

interface GaugeProps {
  label: string;
  icon: Icon;
  /** From 0 to 100. */
  value: number;
  /**
   * A background class for the filled part, such as `bg-green`.
   */
  color: string;
}

/**
 * Draws the value twice: a visually hidden `meter` for screen readers, and a bar hidden from them.
 * The bar is scaled from its left edge, so 45 gives `scaleX(0.45)`. Nothing clamps it here, so the
 * value must keep to its range.
 */
function Gauge({ label, icon: IconComponent, value, color }: GaugeProps) {
  return (
    <div className="flex items-center gap-1.5">
      <IconComponent aria-hidden size={12} />
      <meter aria-label={label} value={value} max={100} className="sr-only" />
      <span aria-hidden className="block h-2 flex-1 overflow-hidden rounded-full bg-white/20">
        <span className={cx('block h-full origin-left rounded-full', color)} style={{ transform: `scaleX(${value / 100})` }} />
      </span>
    </div>
  );
}

function Condition({ session }: { session: RaceSession }) {
  // A coin counts as 10 naira: 12 coins show as the amount 120, above the plain count.
  const { coins, health, fuel } = useStore(session.store, ({ coins, health, fuel }) => ({ coins, health, fuel }));
  return (
    <div className="flex w-30 flex-col gap-1 rounded-card bg-black/60 p-2 text-xs font-semibold tabular-nums">
      <span className="accent self-start rounded-full px-2.5 py-0.5 text-base font-extrabold">{formatNaira(coins * 10)}</span>
      <span className="whitespace-nowrap">{coins} · 👥 7/8</span>
      <Gauge label="Health" icon={Heart} value={health} color={health > LOW_HEALTH ? 'bg-green' : 'bg-red'} />
      <Gauge label="Fuel" icon={Fuel} value={fuel} color={fuel > LOW_FUEL ? 'bg-amber' : 'bg-red motion-safe:animate-pulse'} />
    </div>
  );
}

function Progress({ session }: { session: RaceSession }) {
  const distance = useStore(session.store, (state) => state.distance);
  // Capped at 100, so a distance past the goal cannot stretch the bar; the metres left are held at
  // 0 for the same case. Halfway gives 50 and `scaleX(0.5)`.
  const percent = Math.min(100, (distance / GOAL_DISTANCE) * 100);
  return (
    <div className="order-last flex w-full flex-col gap-1.5 rounded-card bg-black/60 px-3 py-2 sm:order-none sm:w-80 lg:absolute lg:inset-x-0 lg:mx-auto">
      <div className="flex items-center gap-2 text-xs font-extrabold tracking-wide whitespace-nowrap tabular-nums">
        <span className="rounded-full bg-white/18 px-2 py-0.5">LV 1</span>
        <span>NEXT · TRADE FAIR {Math.max(0, GOAL_DISTANCE - distance)}M</span>
      </div>
      <div aria-hidden className="h-1.5 overflow-hidden rounded-full bg-white/20">
        <div className="accent h-full origin-left rounded-full" style={{ transform: `scaleX(${percent / 100})` }} />
      </div>
    </div>
  );
}

// Keeps the focus off the buttons, where the handbrake key would press them.
const keepFocus = (event: { preventDefault(): void }) => event.preventDefault();
/**
 * Spread before the other props, so a button can override any of these. An own `className`
 * replaces the shared one whole, which is why pause and close repeat the size classes.
 */
const BUTTON = { iconSize: 18, onMouseDown: keepFocus, className: 'touch-target size-9.5 bg-black/60' } as const;

export function MuteButton({ session }: { session: RaceSession }) {
  const isMuted = useStore(session.store, (state) => state.isMuted);
  return (
    <IconButton {...BUTTON} label={isMuted ? 'Unmute' : 'Mute'} icon={isMuted ? VolumeX : Volume2} onClick={() => toggleMute(session)} />
  );
}

function Controls({ session, onClose }: TopBarProps) {
  // `isPlaying` is worked out in the selector, so the buttons get a plain boolean. A magnet with 0
  // seconds left shows no badge.
  const { isPlaying, magnetSeconds } = useStore(session.store, ({ phase, magnetSeconds }) => ({
    isPlaying: phase === 'playing',
    magnetSeconds,
  }));
  return (
    <div className="grid justify-items-end gap-1.5">
      <div className="flex gap-1.5">
        <IconButton {...BUTTON} label="Change camera" icon={Video} onClick={() => nextCamera(session)} />
        <IconButton
          {...BUTTON}
          label={isPlaying ? 'Pause' : 'Resume'}
          icon={isPlaying ? Pause : Play}
          onClick={() => togglePause(session)}
          variant={isPlaying ? 'plain' : 'accent'}
          className={cx('touch-target size-9.5', isPlaying && 'bg-black/60')}
        />
        <IconButton {...BUTTON} label="Close" icon={X} onClick={onClose} className="touch-target size-9.5 bg-red" />
      </div>
      <div className="flex items-center gap-1.5">
        {magnetSeconds > 0 && (
          <span
            role="img"
            aria-label={`Magnet: ${magnetSeconds} seconds`}
            className="rounded-full bg-[#7c3aed] px-2 py-1 text-xs font-extrabold tabular-nums motion-safe:animate-pulse"
          >
            {magnetSeconds}s
          </span>
        )}
        <button
          type="button"
          title="Tune Radio"
          onMouseDown={keepFocus}
          onClick={() => nextStation(session)}
          className="touch-target h-9.5 rounded-full bg-black/60 px-2.5 text-xs font-extrabold whitespace-nowrap transition active:scale-95"
        >
          ▶ MIX
        </button>
        <MuteButton session={session} />
      </div>
    </div>
  );
}

interface TopBarProps {
  session: RaceSession;
  onClose(): void;
}

/** On a phone, the way to the goal has a row of its own. */
export function TopBar({ session, onClose }: TopBarProps) {
  return (
    <div className="flex w-full flex-wrap items-start justify-between gap-2">
      <Condition session={session} />
      <Progress session={session} />
      <Controls session={session} onClose={onClose} />
    </div>
  );
}
