/*
 * Lays the race's readouts and driving controls over the game according to the session's phase.
 * `Hud` itself reads just the phase; the parts that need more select it from the same store. The
 * paused overlay comes before the top bar in the markup, so the bar is painted above it and its
 * resume button stays clickable.
 */
import { useStore } from '#/services/lib/index.ts';
import type { RaceSession } from '../play/session.ts';
import { EventBanner, RadioBanner } from './banners.tsx';
import { DrivingControls } from './DrivingControls.tsx';
import { TopBar } from './TopBar.tsx';

function Speedometer({ session }: { session: RaceSession }) {
  const speed = useStore(session.store, (state) => state.speed);
  return (
    <p className="pointer-events-none absolute bottom-[calc(env(safe-area-inset-bottom)+0.625rem)] left-1/2 w-30 -translate-x-1/2 rounded-full bg-black/60 py-0.5 text-center text-xl font-extrabold text-white tabular-nums sm:bottom-1">
      {speed} <span className="text-sm text-amber">KM/H</span>
    </p>
  );
}

/** A red flash at every hit. */
function DamageFlash({ session }: { session: RaceSession }) {
  const hits = useStore(session.store, (state) => state.hits);
  // The hit count is the key: going from 1 to 2 makes React replace the element, and the fade from
  // full opacity starts over. Without the key, the second hit would show nothing.
  if (hits === 0) return null;
  return (
    <div
      key={hits}
      className="pointer-events-none absolute inset-0 opacity-0 shadow-[inset_0_0_120px_30px_rgb(255_0_51/0.75)] transition-opacity duration-300 starting:opacity-100"
    />
  );
}

export function Hud({ session, onClose }: { session: RaceSession; onClose(): void }) {
  const phase = useStore(session.store, (state) => state.phase);
  const isPlaying = phase === 'playing';
  // The two banners below do not depend on this: they stay mounted in every phase and hide
  // themselves.
  const isRunning = isPlaying || phase === 'paused';
  return (
    <>
      {isRunning && <DamageFlash session={session} />}
      {phase === 'paused' && (
        <p className="absolute inset-0 grid place-items-center bg-black/45 text-3xl font-extrabold text-white">Paused</p>
      )}
      <div className="absolute inset-x-0 top-0 flex flex-col items-center gap-2 p-3 pt-[calc(env(safe-area-inset-top)+0.75rem)]">
        {isRunning && <TopBar session={session} onClose={onClose} />}
        <RadioBanner session={session} />
        <EventBanner isPlaying={isPlaying} />
      </div>
      {isRunning && <Speedometer session={session} />}
      {isPlaying && <DrivingControls session={session} />}
    </>
  );
}
