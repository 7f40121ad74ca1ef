// What outlives the page: the scheduled rooms and replays of this device, for all of its accounts.
import { formatDate, storedJson, storedKeys } from '#/services/lib/index.ts';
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

const storedRooms = (key: string) => storedJson<KeptRooms>(key, isKept, { scheduled: [], replays: [] });

export const KEPT_ROOMS_KEY = 'kelumi_rooms';
export const keptRooms = storedRooms(KEPT_ROOMS_KEY);

/** Ids end with a time. */
const newestFirst = <Entry extends { id: string }>(entries: Entry[]): Entry[] => {
  const time = ({ id }: Entry) => Number(id.split('_').at(-1));
  return entries.sort((a, b) => time(b) - time(a));
};

/** Adds the lists that earlier versions stored for each account. */
export function mergeAccountLists(): void {
  const accounts = storedKeys(`${KEPT_ROOMS_KEY}:`).map(storedRooms);
  if (accounts.length === 0) return;
  const lists = [keptRooms, ...accounts].map((stored) => stored.read());
  const scheduled = newestFirst(lists.flatMap((list) => list.scheduled));
  const replays = newestFirst(lists.flatMap((list) => list.replays));
  if (keptRooms.write({ scheduled, replays })) for (const stored of accounts) stored.remove();
}

const DAY_MS = 24 * 60 * 60 * 1000;

/** Replaces "today" or "tomorrow" at the start of a typed time, because it would soon be wrong in a room that is kept. */
export const withDate = (text: string, now: number): string =>
  text.replace(/^(today|tomorrow)\b/i, (day) => formatDate(day.toLowerCase() === 'today' ? now : now + DAY_MS));
