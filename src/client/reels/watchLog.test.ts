/*
 * Plays short viewing sessions against the watch log and compares the events it reports, joined
 * into one readable line per session. The view recorder is mocked, so the calls it collects are
 * the result under test. A second table checks the limits of the near-end rule.
 */
import { expect, test, vi } from 'vitest';
import type { ReelItem } from '#/services/records.ts';
import { recordReelEvent } from '#/services/state/engagement/viewRecorder.ts';
import { isNearEnd, logActiveReel, logProgress, resetWatchLog } from './watchLog.ts';

vi.mock('#/services/state/engagement/viewRecorder.ts', () => ({ recordReelEvent: vi.fn() }));

/** A letter activates that reel; a number is a time update of the active one. */
function watch(steps: (string | number)[], duration: number): string {
  // The log keeps its records in module state and the mock keeps its calls, so without both resets
  // one row would leak into the next.
  resetWatchLog();
  vi.mocked(recordReelEvent).mockClear();
  let reel = {} as ReelItem;
  for (const step of steps) {
    if (typeof step === 'number') logProgress(reel, step, duration);
    else {
      reel = { id: step, creator: { id: 'ada' } } as ReelItem;
      logActiveReel(reel);
    }
  }
  const events = vi.mocked(recordReelEvent).mock.calls;
  // A view has no duration, which `join` turns into an empty string; `trim` removes the space that
  // this leaves at the end.
  return events.map(([{ event, reelId, durationMs }]) => [event.replace('reel_', ''), reelId, durationMs].join(' ').trim()).join(', ');
}

test.each([
  ['a glance is no skip, and a reel is viewed once', ['a', 0.5, 'b', 'a'], 10, 'view a, view b'],
  ['a reel is skipped once', ['a', 2.34, 'b', 'a', 3, 'b'], 10, 'view a, skip a 2340, view b'],
  ['a completed reel is not skipped', ['a', 8.9, 9, 9.5, 'b'], 10, 'view a, complete a 9000, view b'],
  ['each loop is one replay', ['a', 9.8, 0, 0.2, 5, 9.1], 10, 'view a, complete a 9800, replay a 9800, complete a 9100'],
  ['returning to a mostly watched reel is a replay', ['a', 8, 'b', 'a', 0.1], 10, 'view a, skip a 8000, view b, replay a 8000'],
  ['an unknown duration allows only a skip', ['a', 60, 0, 'b'], 0, 'view a, skip a 60000, view b'],
])('%s', (_name, steps, duration, events) => {
  expect(watch(steps, duration)).toBe(events);
});

// At 10 s the remaining time decides (10 - 5.5 = 4.5); at 60 s the share does (42 / 60 = 0.7, with
// 18 s still to go).
test.each([
  [5.4, 10, false],
  [5.5, 10, true],
  [41, 60, false],
  [42, 60, true],
  [3, 0, false],
])('%d s of %d s is near the end: %s', (seconds, duration, expected) => {
  expect(isNearEnd(seconds, duration)).toBe(expected);
});
