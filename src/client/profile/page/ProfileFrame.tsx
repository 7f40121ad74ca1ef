/*
 * Draws the themed page around a profile, with the cover behind the top bar and the content. A
 * video takes precedence over a banner, and the theme's band is used only when there is neither. A
 * skeleton stands in for the page until the first banner has settled, so the cover does not pop in
 * after the text.
 */
import { type ReactNode, useEffect, useLayoutEffect, useState } from 'react';
import { AvatarVideo } from '#/client/common/AnimatedAvatar.tsx';
import { cx } from '#/client/kit/index.ts';
import { knownPicture } from '#/services/lib/index.ts';
import { startScroll } from '#/services/state/pageScroll.ts';
import { finishOf, themeOf } from '../looks.ts';
import type { Profile } from '../profile.ts';
import { ProfileSkeleton, TopBar } from './placeholders.tsx';

/** A slow banner appears late instead of holding back the whole page. */
const BANNER_WAIT_MS = 1500;

/** False until the first banner has loaded or failed. Later changes of the banner do not hide the page again. */
function useBannerSettled(url: string): boolean {
  // Without a banner there is nothing to wait for, so the first render is already settled.
  const [isSettled, setSettled] = useState(!url);
  useEffect(() => {
    if (isSettled) return;
    const settle = () => setSettled(true);
    // The timer and the decoding race, and whichever ends first shows the page. A second call to
    // `settle` changes nothing.
    const timer = setTimeout(settle, BANNER_WAIT_MS);
    // `settle` is also the rejection handler, so a broken banner shows the page at once and leaves
    // no unhandled rejection.
    Object.assign(new Image(), { src: url }).decode().then(settle, settle);
    return () => clearTimeout(timer);
  }, [url, isSettled]);
  return isSettled;
}

interface ProfileFrameProps {
  profile: Profile;
  /** The button at the right of the top bar. */
  action: ReactNode;
  children: ReactNode;
}

/** The themed page with its cover and top bar. */
export function ProfileFrame({ profile, action, children }: ProfileFrameProps) {
  const { themePreset, buttonStyle } = profile;
  const headerVideoUrl = knownPicture(profile.headerVideoUrl);
  const bannerUrl = knownPicture(profile.bannerUrl) ?? '';
  const theme = themeOf(themePreset);
  const hasMedia = Boolean(headerVideoUrl || bannerUrl);
  // A video is drawn instead of the banner, so an empty address is passed and the page does not
  // wait for a picture it will not show.
  const isReady = useBannerSettled(headerVideoUrl ? '' : bannerUrl);
  // Holds the address that failed, not a flag, so a new banner gets its own try.
  const [failedBanner, setFailedBanner] = useState('');
  // Must stay above the early return, since React needs the same hooks in each render. It runs
  // once, on mount, even if the skeleton is what is shown.
  useLayoutEffect(startScroll, []);
  if (!isReady) return <ProfileSkeleton />;
  // A banner that failed still counts as media here, so the height and padding of the page do not
  // jump when its image is taken away.
  return (
    <div
      className="relative isolate min-h-[calc(100dvh-3.625rem)] overflow-x-clip transition-colors duration-500"
      style={{ backgroundColor: theme?.background }}
    >
      <div
        className={cx('absolute inset-x-0 top-0 -z-1', hasMedia ? 'h-64 mask-b-from-35% mask-b-to-96%' : 'h-44 mask-b-from-0%')}
        style={{ background: hasMedia ? undefined : theme?.band }}
      >
        {headerVideoUrl && (
          <AvatarVideo videoUrl={headerVideoUrl} name="Profile cover video" className="size-full object-cover opacity-85" />
        )}
        {!headerVideoUrl && bannerUrl && bannerUrl !== failedBanner && (
          <img
            src={bannerUrl}
            alt="Profile cover banner"
            fetchPriority="high"
            onError={() => setFailedBanner(bannerUrl)}
            className="size-full object-cover"
          />
        )}
        {hasMedia && <div className="absolute inset-0 bg-linear-to-b from-black/40 via-transparent via-35% to-black/60" />}
      </div>
      <TopBar finish={finishOf(buttonStyle)}>{action}</TopBar>
      <div className={hasMedia ? 'pt-32' : 'pt-4'}>{children}</div>
    </div>
  );
}
