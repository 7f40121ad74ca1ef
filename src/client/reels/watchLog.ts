// Turns what the viewer watches into ranking events.
import type { ReelItem } from '#/services/records.ts';
import { recordReelEvent } from '#/services/state/engagement/viewRecorder.ts';
import { isReaction } from './feedReels.ts';

type ReelEventName = 'reel_view' | 'reel_skip' | 'reel_complete' | 'reel_replay' | 'reel_hide';

const SKIP_AFTER_SECONDS = 0.75;
const START_SECONDS = 0.25;
const REPLAY_AFTER_SHARE = 0.75;
const COMPLETE_SHARE = 0.9;

interface WatchRecord {
  /** The furthest position reached, in seconds. */
  lastTime: number;
  completed: boolean;
  skipped: boolean;
  /** Several time updates can fall in a video's first moments; they are one replay. */
  isAtStart: boolean;
}

const watchRecords = new Map<string, WatchRecord>();
let lastActive: ReelItem | undefined;

export function resetWatchLog(): void {
  watchRecords.clear();
  lastActive = undefined;
}

export function reportReelEvent(event: ReelEventName, reel: ReelItem, seconds?: number): void {
  if (isReaction(reel)) return;
  const durationMs = seconds === undefined ? undefined : Math.round(seconds * 1000);
  recordReelEvent({ event, reelId: reel.id, creatorId: reel.creator.id, category: reel.category, durationMs });
}

/** Reports a skip for the reel that was left unfinished, and a view the first time that `reel` is active. */
export function logActiveReel(reel: ReelItem | undefined): void {
  if (reel?.id === lastActive?.id) return;
  const left = lastActive && watchRecords.get(lastActive.id);
  if (lastActive && left) {
    left.isAtStart = false;
    if (!left.completed && !left.skipped && left.lastTime > SKIP_AFTER_SECONDS) {
      left.skipped = true;
      reportReelEvent('reel_skip', lastActive, left.lastTime);
    }
  }
  lastActive = reel;
  if (!reel || watchRecords.has(reel.id)) return;
  watchRecords.set(reel.id, { lastTime: 0, completed: false, skipped: false, isAtStart: false });
  reportReelEvent('reel_view', reel);
}

/** Takes a time update, with a duration of 0 if it is unknown. Returns the event that it reported, if any. */
export function logProgress(reel: ReelItem, seconds: number, duration: number): ReelEventName | undefined {
  const record = watchRecords.get(reel.id);
  if (!record) return;
  const { lastTime, isAtStart: wasAtStart } = record;
  record.lastTime = Math.max(lastTime, seconds);
  record.isAtStart = seconds < START_SECONDS;
  if (duration <= 0) return;
  if (record.isAtStart && !wasAtStart && lastTime > REPLAY_AFTER_SHARE * duration) {
    record.completed = false;
    record.skipped = false;
    reportReelEvent('reel_replay', reel, lastTime);
    return 'reel_replay';
  }
  if (record.completed || seconds / duration < COMPLETE_SHARE) return;
  record.completed = true;
  reportReelEvent('reel_complete', reel, seconds);
  return 'reel_complete';
}

/** When to offer the next episode. */
export const isNearEnd = (seconds: number, duration: number): boolean =>
  duration > 0 && (duration - seconds <= 4.5 || seconds / duration >= 0.7);
