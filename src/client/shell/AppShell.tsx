import type { ReactNode } from 'react';
import { LazyBoundary, ToastHost } from '#/client/kit/index.ts';
import { OnboardingSheet } from './banners/OnboardingSheet.tsx';
import { BottomBar, SkipToNavigation } from './chrome/BottomBar.tsx';
import { Header } from './chrome/Header.tsx';
import { SearchOverlay } from './chrome/SearchOverlay.tsx';
import { ActionNotificationToast, ContactPrompts, OfflineBanner, PersonalMoments, StatusBanners, UpdateBanner } from './lazyScreens.ts';
import { Celebration } from './overlays/Celebration.tsx';
import { ExportProgress } from './overlays/Export.tsx';
import { Journal } from './overlays/Journal.tsx';
import { Notifications } from './overlays/Notifications.tsx';
import { PackageUpdate } from './overlays/PackageUpdate.tsx';
import { Comments, PostShare, ShareApp } from './overlays/PostOverlays.tsx';
import { Rooms } from './overlays/Rooms.tsx';
import { FounderLab, Tip } from './overlays/WalletOverlays.tsx';
import { Wizard } from './overlays/Wizard.tsx';
import { Splash } from './Splash.tsx';
import { TabScreen } from './tabs/TabScreen.tsx';

/** For what no page needs at first. */
const Late = ({ children }: { children: ReactNode }) => <LazyBoundary errorFallback={() => null}>{children}</LazyBoundary>;

/** The whole app. Each component decides for itself when it is visible; overlays stack in the order they open. */
export function AppShell() {
  return (
    <>
      <div aria-hidden className="column-edge pointer-events-none fixed inset-0 -z-1 mx-auto max-w-column max-[31.25rem]:hidden" />
      <SkipToNavigation />
      <Header />
      <SearchOverlay />
      <TabScreen />
      <BottomBar />
      <Late>
        <OfflineBanner />
      </Late>
      <ToastHost
        banners={
          <Late>
            <StatusBanners />
          </Late>
        }
      >
        <Late>
          <ActionNotificationToast />
        </Late>
      </ToastHost>

      <Notifications />
      <Comments />
      <Wizard />
      <PostShare />
      <ShareApp />
      <Rooms />
      <Journal />
      <FounderLab />
      <Tip />
      <Celebration />
      <ExportProgress />
      <Late>
        <UpdateBanner />
      </Late>
      <PackageUpdate />

      <Late>
        <ContactPrompts />
        <PersonalMoments />
      </Late>
      <OnboardingSheet />
      <Splash />
    </>
  );
}
