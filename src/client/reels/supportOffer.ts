// Decides which reel is followed by the card that suggests supporting a creator.
import { onAccountChange } from '#/services/accountScope.ts';
import type { ReelItem } from '#/services/records.ts';
import { support } from '#/services/state/support.ts';

/** How many reels of a creator someone must watch to the end before the card may say that they value that creator. */
const REELS_TO_VALUE = 3;

/** The ids of the reels watched to the end, by their creator's id. */
const watched = new Map<string, Set<string>>();
let wasOffered = false;

onAccountChange(() => {
  watched.clear();
  wasOffered = false;
});

/** Call it when a reel was watched to the end. Returns true once, for the server's suggestion or for a creator who is valued. */
export function takeSupportOffer({ id, creator }: ReelItem): boolean {
  const reelIds = (watched.get(creator.id) ?? new Set()).add(id);
  watched.set(creator.id, reelIds);
  if (wasOffered || (!support.get().supportOpportunity && reelIds.size < REELS_TO_VALUE)) return false;
  wasOffered = true;
  return true;
}
