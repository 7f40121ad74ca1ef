import { Clapperboard } from 'lucide-react';
import { useEffect, useLayoutEffect } from 'react';
import { relationshipTarget } from '#/client/common/creatorMatch.ts';
import { Button, EmptyState, Spinner } from '#/client/kit/index.ts';
import { useIdentityKey } from '#/services/accountScope.ts';
import { pauseRequested, useSignal, useStore, windowSignal } from '#/services/lib/index.ts';
import { navigation } from '#/services/state/navigation.ts';
import { loadReels, reels, refreshReels } from '#/services/state/reels.ts';
import { useRelationships } from '#/services/state/relationshipStore.ts';
import { CategoryChips } from './CategoryChips.tsx';
import { inCategory } from './feedReels.ts';
import { localReactions } from './localReactions.ts';
import { ReelFeed, reelsOnScreen } from './ReelFeed.tsx';
import { ReelLayers } from './ReelLayers.tsx';
import { reelsScreen } from './reelsScreen.ts';
import { useActiveIndex, useInitialReel } from './useActiveReel.ts';
import { logActiveReel, resetWatchLog } from './watchLog.ts';

/** The counterpart of `pauseRequested`, for scripts around the app. The app itself does not send it. */
const resumeAllMedia = windowSignal('kelumi:resume-all-media');

/** The Reels tab. It starts afresh for each account. */
export default function ReelsPage() {
  const identity = useIdentityKey();
  return (
    <div className="fixed inset-x-0 top-0 bottom-[calc(env(safe-area-inset-bottom)+3.6875rem+var(--bottom-stack,0px))] mx-auto max-w-column overflow-y-clip bg-black text-white">
      <h1 className="sr-only">Reels</h1>
      {identity ? <ReelsScreen key={identity} /> : <Loading />}
    </div>
  );
}

function leaveScreen(): void {
  reelsScreen.reset();
  resetWatchLog();
}

function ReelsScreen() {
  const { loaded, isLoading } = useStore(reels, (state) => ({ loaded: state.reels, isLoading: state.isLoading }));
  const reactions = useStore(localReactions, (state) => state.reactions);
  const { activeCategory, hiddenReelIds } = useStore(reelsScreen, (state) => ({
    activeCategory: state.activeCategory,
    hiddenReelIds: state.hiddenReelIds,
  }));
  const isSelected = useStore(navigation, ({ tab }) => tab === 'reels');
  const openedId = useStore(navigation, ({ initialReel }) => initialReel?.id);
  const { canShowInFeed, isMutuallyBlocked, isFollowing } = useRelationships();
  const reelList = [...reactions, ...loaded].filter(({ id, creator }) => {
    const author = relationshipTarget(creator);
    // A reel that the user opened is shown even if they muted its author.
    return !hiddenReelIds.includes(id) && (id === openedId ? !isMutuallyBlocked(author) : canShowInFeed(author));
  });
  const visibleReels = inCategory(reelList, activeCategory, isFollowing);
  const isOpening = useInitialReel(loaded, reelList);
  const activeIndex = useActiveIndex(visibleReels);
  const activeReel = isOpening ? undefined : visibleReels[activeIndex];

  // The screen stays mounted until the next tab has rendered, so the viewer can return to it without a new mount.
  useLayoutEffect(() => {
    if (!isSelected) return;
    reelsScreen.set({ pageMediaPaused: false });
    loadReels(reelsOnScreen);
  }, [isSelected]);
  // A layout effect, so that the reset precedes the first effects of the next account's screen.
  useLayoutEffect(() => leaveScreen, []);
  useEffect(() => logActiveReel(activeReel), [activeReel]);
  useSignal(pauseRequested, () => reelsScreen.set({ pageMediaPaused: true }));
  useSignal(resumeAllMedia, () => reelsScreen.set({ pageMediaPaused: false }));

  return (
    <>
      <CategoryChips activeReelId={activeReel?.id} />
      {activeReel ? <ReelFeed visibleReels={visibleReels} activeIndex={activeIndex} /> : isLoading ? <Loading /> : <NoReels />}
      <ReelLayers reelList={reelList} />
    </>
  );
}

const Loading = () => (
  <p role="status" className="flex h-full flex-col items-center justify-center gap-4 font-semibold text-muted">
    <Spinner size={28} className="text-amber" />
    Loading Reels...
  </p>
);

const NoReels = () => (
  <EmptyState
    icon={Clapperboard}
    title="No Reels available right now."
    action={<Button onClick={refreshReels}>Try again</Button>}
    className="h-full justify-center"
  >
    Published videos will appear here when they are available.
  </EmptyState>
);
