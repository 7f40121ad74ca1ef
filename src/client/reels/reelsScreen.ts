// The state of the Reels tab. It is reset when the tab closes.
import { relationshipTarget } from '#/client/common/creatorMatch.ts';
import { createStore, useStore } from '#/services/lib/index.ts';
import type { ReelItem } from '#/services/records.ts';
import { reels } from '#/services/state/reels.ts';
import { relationshipStore } from '#/services/state/relationshipStore.ts';
import { FOR_YOU, inCategory } from './feedReels.ts';
import { localReactions } from './localReactions.ts';

export type ReelSheetName = 'sound' | 'camera' | 'episodes' | 'edit' | 'delete' | 'report';

/** Per-reel switches, each a list of reel ids. */
interface ReelFlags {
  userPausedReels: string[];
  hiddenReelIds: string[];
  captionExpanded: string[];
  watchNextDismissed: string[];
}

interface ReelsScreenState extends ReelFlags {
  activeCategory: string;
  /** Followed through changes of the list. Null until a reel is on screen, which is then the first. */
  activeId: string | null;
  isFeedMuted: boolean;
  pageMediaPaused: boolean;
  sheet: { name: ReelSheetName; reel: ReelItem } | null;
  /** The reel that the recorder is open for, and its position in seconds at that moment. */
  reactionTarget: { reel: ReelItem; seconds: number } | null;
  lastDeletedReel: ReelItem | null;
}

export const reelsScreen = createStore<ReelsScreenState>({
  activeCategory: FOR_YOU,
  activeId: null,
  isFeedMuted: false,
  pageMediaPaused: false,
  sheet: null,
  reactionTarget: null,
  lastDeletedReel: null,
  userPausedReels: [],
  hiddenReelIds: [],
  captionExpanded: [],
  watchNextDismissed: [],
});

export const useReelFlag = (flag: keyof ReelFlags, id: string | undefined): boolean =>
  useStore(reelsScreen, (state) => id !== undefined && state[flag].includes(id));

/** Inverts the flag unless `isOn` is given. */
export function setReelFlag(flag: keyof ReelFlags, id: string, isOn = !reelsScreen.get()[flag].includes(id)): void {
  const others = reelsScreen.get()[flag].filter((other) => other !== id);
  reelsScreen.set({ [flag]: isOn ? [...others, id] : others });
}

export const openReelSheet = (name: ReelSheetName, reel: ReelItem): void => reelsScreen.set({ sheet: { name, reel } });
export const closeReelSheet = (): void => reelsScreen.set({ sheet: null });
export const closeRecorder = (): void => reelsScreen.set({ reactionTarget: null });

export function selectCategory(activeCategory: string): void {
  if (activeCategory !== reelsScreen.get().activeCategory) reelsScreen.set({ activeCategory, activeId: null });
}

/** Makes a loaded reel the active one, switching to "For You" if the current category lacks it. Ignores a hidden or muted reel. */
export function jumpToReel(reelId: string): void {
  const { hiddenReelIds, activeCategory } = reelsScreen.get();
  const loaded = [...localReactions.get().reactions, ...reels.get().reels];
  const allowed = loaded.filter(
    (reel) => !hiddenReelIds.includes(reel.id) && relationshipStore.canShowInFeed(relationshipTarget(reel.creator)),
  );
  const isTarget = ({ id }: ReelItem) => id === reelId;
  if (!allowed.some(isTarget)) return;
  const isVisible = inCategory(allowed, activeCategory, relationshipStore.isFollowing).some(isTarget);
  reelsScreen.set({ activeId: reelId, activeCategory: isVisible ? activeCategory : FOR_YOU });
}
