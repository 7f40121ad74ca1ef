import { ToastHost } from '#/client/kit/index.ts';
import { ContactPrompts } from './banners/ContactPrompts.tsx';
import { OnboardingSheet } from './banners/OnboardingSheet.tsx';
import { FirstLike, PhoneNumberCelebration } from './banners/PersonalMoments.tsx';
import { OfflineBanner, StatusBanners } from './banners/StatusBanners.tsx';
import { BottomBar } from './chrome/BottomBar.tsx';
import { Header } from './chrome/Header.tsx';
import { SearchOverlay } from './chrome/SearchOverlay.tsx';
import { Celebration } from './overlays/Celebration.tsx';
import { ExportProgress } from './overlays/Export.tsx';
import { Notifications } from './overlays/Notifications.tsx';
import { PackageUpdate } from './overlays/PackageUpdate.tsx';
import { PendingOverlays } from './overlays/PendingOverlays.tsx';
import { Comments, PostShare, ShareApp } from './overlays/PostOverlays.tsx';
import { Splash } from './Splash.tsx';
import { TabScreen } from './tabs/TabScreen.tsx';
import { UpdateBanner } from './updates/UpdateBanner.tsx';

/** The whole app. Each component decides for itself when it is visible; overlays stack in the order they open. */
export function AppShell() {
  return (
    <>
      <Header />
      <SearchOverlay />
      <TabScreen />
      <BottomBar />
      <OfflineBanner />
      <ToastHost>
        <StatusBanners />
      </ToastHost>

      <Notifications />
      <Comments />
      <PostShare />
      <ShareApp />
      <PendingOverlays />
      <Celebration />
      <ExportProgress />
      <UpdateBanner />
      <PackageUpdate />

      <FirstLike />
      <ContactPrompts />
      <PhoneNumberCelebration />
      <OnboardingSheet />
      <Splash />
    </>
  );
}
