import { storedList, storedText } from '../../lib/index.ts';

export const LIKED_IDS_KEY = 'kelumi_liked_post_ids';

const stored = storedList(LIKED_IDS_KEY);

export const readLikedIds = (): ReadonlySet<string> => new Set(stored.read());

export function storeLikedIds(ids: ReadonlySet<string>): void {
  if (!stored.write([...ids])) console.warn('[KELUMI] Liked posts could not be stored on this device.');
}

const storedPending = storedText('kelumi_pending_liked_post_id');
let pendingId = storedPending.read();

/** Stores a guest's like until sign-up. It survives a reload if storage is available. */
export function keepPendingLike(id: string): void {
  pendingId = id;
  if (!storedPending.write(id)) console.warn('[KELUMI] The like could not be stored on this device.');
}

/** Returns the pending like's post id and clears it. Empty if there is none. */
export function takePendingLike(): string {
  const id = pendingId;
  pendingId = '';
  storedPending.remove();
  return id;
}
