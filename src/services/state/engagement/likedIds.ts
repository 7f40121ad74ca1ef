import { storedJson, storedText } from '../../lib/index.ts';

export const LIKED_IDS_KEY = 'kelumi_liked_post_ids';

const isIdList = (value: unknown): value is string[] => Array.isArray(value) && value.every((id) => typeof id === 'string');
const stored = storedJson(LIKED_IDS_KEY, isIdList, []);

export const readLikedIds = (): ReadonlySet<string> => new Set(stored.read());

export function storeLikedIds(ids: ReadonlySet<string>): void {
  if (!stored.write([...ids])) console.warn('[KELUMI] Liked posts could not be stored on this device.');
}

const storedPending = storedText('kelumi_pending_liked_post_id');
let pendingId = storedPending.read();

/** A guest's like that waits for the sign-up. It outlives a reload where the browser lets it. */
export function keepPendingLike(id: string): void {
  pendingId = id;
  if (!storedPending.write(id)) console.warn('[KELUMI] The like could not be stored on this device.');
}

/** Gives the pending like, once. */
export function takePendingLike(): string {
  const id = pendingId;
  pendingId = '';
  storedPending.remove();
  return id;
}
