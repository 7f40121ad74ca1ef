import { storedList, storedText } from '../../lib/index.ts';

export const LIKED_IDS_KEY = 'kelumi_liked_post_ids';

const stored = storedList(LIKED_IDS_KEY);

export const readLikedIds = (): ReadonlySet<string> => new Set(stored.read());

export function storeLikedIds(ids: ReadonlySet<string>): void {
  if (!stored.write([...ids])) console.warn('[KELUMI] Liked posts could not be stored on this device.');
}

const MAX_PENDING_MS = 600_000;

/** When a guest liked a post, and its id. */
const storedPending = storedText('kelumi_pending_liked_post_id', 'session');
let pending = storedPending.read();
// A sign-in or sign-out in another tab has nothing to do with the like.
globalThis.window?.addEventListener('storage', ({ key }) => key === 'kelumi_token' && takePendingLike());

/** Keeps a guest's like for the sign-up or sign-in that it leads to. */
export function keepPendingLike(id: string): void {
  pending = `${Date.now()} ${id}`;
  if (!storedPending.write(pending)) console.warn('[KELUMI] The like could not be stored on this device.');
}

/** Returns the pending like's post id and clears it. Empty if there is none, or if it has expired. */
export function takePendingLike(): string {
  const [likedAt, id = ''] = pending.split(' ');
  pending = '';
  storedPending.remove();
  return Date.now() - Number(likedAt) <= MAX_PENDING_MS ? id : '';
}
