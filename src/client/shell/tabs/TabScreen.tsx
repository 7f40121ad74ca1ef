import { type ReactNode, useDeferredValue, useLayoutEffect, useRef } from 'react';
import { KelumiGamesHub } from '#/client/games/index.ts';
import { cx, LazyBoundary, loadFailure, Spinner, useBackGesture } from '#/client/kit/index.ts';
import { MessagesSection } from '#/client/messages/index.ts';
import { ProfilePage } from '#/client/profile/index.ts';
import { AdsManager, GrowthDashboard } from '#/client/promotion/index.ts';
import { ReelsPage } from '#/client/reels/index.ts';
import { StoreSection, WalletDashboard } from '#/client/wallet/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { returnToPlace } from '#/services/state/feedScroll.ts';
import { goBack, isBottomBarShown, isHeaderShown, navigation, type ShellTab } from '#/services/state/navigation.ts';
import { startScroll } from '#/services/state/pageScroll.ts';
import { HomeScreen } from '../home/HomeScreen.tsx';
import { ReelUploadCard } from '../home/UploadCard.tsx';
import { followHeadings } from './followHeadings.ts';

const LOADING_SECTION = 'Loading Kelumi section';

interface TabSlot {
  screen: ReactNode;
  /** Accessible name of the placeholder shown while the screen's chunk loads. Without it, the previous screen stays visible. */
  loadingLabel?: string;
}

/** Every screen but Home is an `onDemand` component, which an area exports from its `index.ts`. */
const TABS: Record<ShellTab, TabSlot> = {
  home: { screen: <HomeScreen /> },
  profile: { screen: <ProfilePage /> },
  reels: {
    screen: (
      <>
        <ReelsPage />
        <ReelUploadCard />
      </>
    ),
  },
  games: { screen: <KelumiGamesHub /> },
  messages: { screen: <MessagesSection />, loadingLabel: LOADING_SECTION },
  store: { screen: <StoreSection />, loadingLabel: LOADING_SECTION },
  wallet: { screen: <WalletDashboard />, loadingLabel: LOADING_SECTION },
  ads: { screen: <AdsManager />, loadingLabel: LOADING_SECTION },
  growth: { screen: <GrowthDashboard />, loadingLabel: 'Loading growth dashboard' },
};

/** Fades in after a delay, so that a fast download shows no spinner. */
const Waiting = ({ label }: { label: string }) => (
  <div className="pointer-events-none fixed inset-0 z-20 grid place-items-center text-white transition-opacity delay-300 duration-200 starting:opacity-0">
    <span className="glass flex rounded-full p-3">
      <Spinner size={28} label={label} />
    </span>
  </div>
);

function Slot({ screen, loadingLabel }: TabSlot) {
  if (!loadingLabel) return screen;
  return (
    <LazyBoundary fallback={<Waiting label={loadingLabel} />} errorFallback={loadFailure}>
      {screen}
    </LazyBoundary>
  );
}

export function TabScreen() {
  const { selectedTab, isViewingStories, hasBottomBar } = useStore(navigation, (state) => ({
    selectedTab: state.tab,
    isViewingStories: state.isViewingStories,
    hasBottomBar: isBottomBarShown(state),
  }));
  // Deferred, so that a tab without a `loadingLabel` keeps the previous screen visible while its chunk loads.
  const tab = useDeferredValue(selectedTab);
  const previousTab = useRef(tab);
  useBackGesture(
    useStore(navigation, ({ places }) => places.length),
    goBack,
  );
  useLayoutEffect(() => {
    // Not on mount, where it would only force an early layout.
    if (tab === previousTab.current) return;
    previousTab.current = tab;
    startScroll();
    if (tab === 'home') returnToPlace();
  }, [tab]);
  return (
    <main
      ref={followHeadings}
      className={cx(
        'mx-auto min-h-dvh max-w-column bg-ground',
        hasBottomBar && 'pb-[calc(env(safe-area-inset-bottom)+3.625rem+var(--bottom-stack,0px))]',
        isHeaderShown({ tab, isViewingStories }) && 'pt-[calc(env(safe-area-inset-top)+4.25rem)]',
      )}
    >
      {tab !== selectedTab && <Waiting label={LOADING_SECTION} />}
      <LazyBoundary errorFallback={loadFailure} resetKey={tab}>
        <Slot key={tab} {...TABS[tab]} />
      </LazyBoundary>
    </main>
  );
}
