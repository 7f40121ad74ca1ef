/*
 * Shows two short-lived banners, for street events and for the radio station. `EventBanner` keeps
 * its state to itself: one effect picks an event at intervals, and a second one hides it.
 * `RadioBanner` is switched on through the session's store and switches itself off there, so
 * showing it takes no more than setting the flag.
 */
import { useEffect, useState } from 'react';
import { useStore } from '#/services/lib/index.ts';
import type { RaceSession } from '../play/session.ts';

const STREET_EVENTS = [
  { title: 'GO-SLOW!', subtitle: 'Traffic don hold for front' },
  { title: 'HOLD YA BAG!', subtitle: 'Agbero dey corner for bypass' },
  { title: 'FOOD HAWKERS!', subtitle: 'Pure water and plantain chips for lane edge' },
  { title: 'POLICE CHECKPOINT!', subtitle: 'Oga park for one side' },
  { title: 'TURBO LANE!', subtitle: 'Open thrusters across Eko Bridge' },
];
const EVENT_INTERVAL = 16_000;
/**
 * Must stay below `EVENT_INTERVAL`: a new event cancels the running hide timer, so a longer time
 * would never run out.
 */
const EVENT_SHOWN = 3_600;
const RADIO_SHOWN = 2_400;

/** Words only: an event changes nothing in the run. The first one stays until the next replaces it. */
export function EventBanner({ isPlaying }: { isPlaying: boolean }) {
  const [banner, setBanner] = useState<{ event?: (typeof STREET_EVENTS)[number]; isTimed: boolean }>({
    event: STREET_EVENTS[0],
    isTimed: false,
  });
  useEffect(() => {
    // A pause clears the interval, and resuming begins a full 16 seconds again.
    if (!isPlaying) return;
    const timer = setInterval(() => {
      setBanner({ event: STREET_EVENTS[Math.floor(Math.random() * STREET_EVENTS.length)], isTimed: true });
    }, EVENT_INTERVAL);
    return () => clearInterval(timer);
  }, [isPlaying]);
  // Each pick is a new object, so this runs even when the same event is drawn twice.
  useEffect(() => {
    if (!banner.isTimed) return;
    const timer = setTimeout(() => setBanner({ isTimed: false }), EVENT_SHOWN);
    return () => clearTimeout(timer);
  }, [banner]);

  if (!isPlaying || !banner.event) return null;
  return (
    <div
      role="status"
      key={banner.event.title}
      className="pointer-events-none rounded-card bg-black/70 px-4 py-1.5 text-center transition duration-250 starting:-translate-y-3 starting:opacity-0"
    >
      <p className="text-xl font-extrabold text-amber uppercase">{banner.event.title}</p>
      <p className="text-sm font-semibold text-white">{banner.event.subtitle}</p>
    </div>
  );
}

export function RadioBanner({ session: { store } }: { session: RaceSession }) {
  const { isShown, name } = useStore(store, (state) => ({ isShown: state.isRadioBannerShown, name: state.stationName }));
  useEffect(() => {
    if (!isShown) return;
    // A new name does not restart this timer, as the effect depends on the flag and the store
    // alone.
    const timer = setTimeout(() => store.set({ isRadioBannerShown: false }), RADIO_SHOWN);
    return () => clearTimeout(timer);
  }, [isShown, store]);

  if (!isShown) return null;
  return (
    <p
      role="status"
      className="pointer-events-none rounded-full bg-black/60 px-4 py-2 text-sm font-bold transition duration-200 starting:-translate-y-2 starting:opacity-0"
    >
      📻 {name}
    </p>
  );
}
