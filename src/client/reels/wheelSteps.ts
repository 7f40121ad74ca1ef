/** Pixels per unit of `deltaMode`: a pixel, a line, a page. */
const UNITS = [1, 40, 800];

/** Without an event for this long, a glide has ended. */
const SILENCE_MS = 200;
/** Equal distances in events at least this far apart are notches. A touchpad reports more often. */
const NOTCH_GAP_MS = 40;
/** By then, a glide has reached its top speed, and only a new swipe makes it faster again. */
const TOP_SPEED_MS = 400;

const FIRST_PX = 4;
/** More than the inertia of the last glide still sends when it seems to start again. */
const NEXT_PX = 60;

/**
 * Returns a function that reads steps from wheel events: 1 or -1 for each notch of a mouse wheel and for each swipe on a touchpad, and
 * 0 for the events in between. They differ only in their timing and size. A notch of a fine wheel, like a swipe, sends many small events,
 * and the inertia of a swipe goes on for a second or more.
 */
export function wheelSteps(): (event: Pick<WheelEvent, 'deltaMode' | 'deltaY' | 'timeStamp'>) => number {
  let last = { time: Number.NEGATIVE_INFINITY, gap: 0, delta: 0 };
  let steppedAt = Number.NEGATIVE_INFINITY;
  /** The lowest speed since the glide's top speed, in pixels per millisecond. */
  let lowest = Number.POSITIVE_INFINITY;
  /** How far the wheel must still turn for the next step. At 0, the rest of the gesture is ignored. */
  let missing = 0;

  // Firefox reports lines only to code that reads `deltaMode` before `deltaY`.
  return ({ deltaMode, deltaY, timeStamp }) => {
    const delta = deltaY * (UNITS[deltaMode] ?? 1);
    const size = Math.abs(delta);
    const gap = timeStamp - last.time;
    // A busy page receives several events as one, with a longer gap, so the sizes alone say little.
    const speed = size / Math.min(Math.max(gap, 16), SILENCE_MS);
    const isPastTop = timeStamp - steppedAt > TOP_SPEED_MS;

    const isNotch = Math.min(gap, last.gap) >= NOTCH_GAP_MS && delta === last.delta;
    const isSwipe = isPastTop && speed > 4 * Math.max(lowest, 0.2);
    if (gap > SILENCE_MS) missing = FIRST_PX;
    else if (delta * last.delta < 0 || (missing === 0 && (isNotch || isSwipe))) missing = NEXT_PX;
    lowest = isPastTop ? Math.min(lowest, speed) : Number.POSITIVE_INFINITY;
    last = { time: timeStamp, gap, delta };

    if (missing === 0) return 0;
    missing = Math.max(0, missing - size);
    if (missing > 0) return 0;
    steppedAt = timeStamp;
    return Math.sign(delta);
  };
}
