import { useDeferredValue, useLayoutEffect } from 'react';
import { cx, NotHereYet } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { isBottomBarShown, isHeaderShown, navigation, type ShellTab } from '#/services/state/navigation.ts';
import { HomeScreen } from '../home/HomeScreen.tsx';
import { ProfileTab } from './ProfileTab.tsx';

/** Tabs whose screens are not built yet. */
const PENDING: Record<Exclude<ShellTab, 'home' | 'profile'>, string> = {
  reels: 'Reels',
  messages: 'Messaging',
  store: 'The store',
  wallet: 'The wallet',
  growth: 'The growth programme',
  ads: 'Promotion',
  games: 'Kelumi Games',
};

function Screen({ tab }: { tab: ShellTab }) {
  if (tab === 'home') return <HomeScreen />;
  return tab === 'profile' ? <ProfileTab /> : <NotHereYet area={PENDING[tab]} />;
}

/** The screen of the open tab. It changes when the new one can be drawn, so that nothing blinks in between. */
export function TabScreen() {
  const { wanted, isViewingStories, hasBottomBar } = useStore(navigation, (state) => ({
    wanted: state.tab,
    isViewingStories: state.isViewingStories,
    hasBottomBar: isBottomBarShown(state),
  }));
  const tab = useDeferredValue(wanted);
  useLayoutEffect(() => {
    if (tab) window.scrollTo({ top: 0, behavior: 'instant' });
  }, [tab]);
  return (
    <main
      className={cx(
        'mx-auto min-h-dvh max-w-column bg-ground',
        hasBottomBar && 'pb-[calc(env(safe-area-inset-bottom)+58px)]',
        isHeaderShown({ tab, isViewingStories }) && 'pt-[calc(env(safe-area-inset-top)+68px)]',
      )}
    >
      <Screen tab={tab} />
    </main>
  );
}
