// What outlives the page: scheduled rooms and replays, kept on the device for each account.
import { formatDate, type Stored, storedJson } from '#/services/lib/index.ts';
import type { LiveRoom, RoomReplay } from './records.ts';

interface KeptRooms {
  /** Newest first, as in the store. */
  scheduled: readonly LiveRoom[];
  replays: readonly RoomReplay[];
}

const isRecord = (entry: unknown): boolean => {
  const { id, title, host, speakers } = Object(entry) as Partial<LiveRoom>;
  return typeof id === 'string' && typeof title === 'string' && typeof host?.name === 'string' && Array.isArray(speakers);
};

const isKept = (value: unknown): value is KeptRooms => {
  const { scheduled, replays } = Object(value) as Partial<KeptRooms>;
  return Array.isArray(scheduled) && Array.isArray(replays) && [...scheduled, ...replays].every(isRecord);
};

export const KEPT_ROOMS_KEY = 'kelumi_rooms';
export const keptRooms: Stored<KeptRooms> = storedJson(KEPT_ROOMS_KEY, isKept, { scheduled: [], replays: [] });

const DAY_MS = 24 * 60 * 60 * 1000;

/** Replaces "today" and "tomorrow", which would soon be wrong in a room that is kept. */
export const withDates = (text: string, now: number): string =>
  text.replace(/\b(today|tomorrow)\b/gi, (day) => formatDate(day.toLowerCase() === 'today' ? now : now + DAY_MS));
