import { NoticeHost } from '#/client/kit/index.ts';
import { ContactPrompts } from './banners/ContactPrompts.tsx';
import { OnboardingSheet } from './banners/OnboardingSheet.tsx';
import { FirstLike, PhoneNumberCelebration } from './banners/PersonalMoments.tsx';
import { OfflineBanner, StatusBanners } from './banners/StatusBanners.tsx';
import { BottomBar } from './chrome/BottomBar.tsx';
import { Header } from './chrome/Header.tsx';
import { SearchOverlay } from './chrome/SearchOverlay.tsx';
import { ExportProgressBar } from './export/ExportProgressBar.tsx';
import { Celebration } from './overlays/Celebration.tsx';
import { Notifications } from './overlays/Notifications.tsx';
import { PackageUpdate } from './overlays/PackageUpdate.tsx';
import { PendingOverlays } from './overlays/PendingOverlays.tsx';
import { Comments, PostShare, ShareApp } from './overlays/PostOverlays.tsx';
import { Splash } from './Splash.tsx';
import { TabScreen } from './tabs/TabScreen.tsx';
import { UpdateBanner } from './updates/UpdateBanner.tsx';

/** Everything that can be on screen. Each part decides for itself when it is; an overlay that opens later lies on top. */
export function AppShell() {
  return (
    <>
      <Header />
      <SearchOverlay />
      <TabScreen />
      <BottomBar />
      <OfflineBanner />
      <NoticeHost>
        <StatusBanners />
      </NoticeHost>

      <Notifications />
      <Comments />
      <PostShare />
      <ShareApp />
      <PendingOverlays />
      <Celebration />
      <ExportProgressBar />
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
