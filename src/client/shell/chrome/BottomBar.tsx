import { Clapperboard, House, MessageCircle, ShoppingBag } from 'lucide-react';
import type { ReactNode } from 'react';
import { cx, useStore } from '#/client/kit/index.ts';
import { KELUMILogo } from '#/client/shared/KELUMILogo.tsx';
import { pauseAllMedia } from '../oneAudibleVideo.ts';
import { refreshHomeFeed } from '../stores/homeFeed.ts';
import { forgetProfiles, isBottomBarShown, navigation, openOwnProfile, openReels, openTab } from '../stores/navigation.ts';
import { openEditorial } from '../stores/overlays.ts';
import { prefetchInitialReels } from '../stores/reels.ts';
import { ProfileTabPicture } from './ProfileTabPicture.tsx';

function pressHome(): void {
  pauseAllMedia();
  forgetProfiles();
  if (navigation.get().tab === 'home') refreshHomeFeed();
  else openTab('home');
  navigation.set({ storeCreator: null });
  window.scrollTo({ top: 0, behavior: 'smooth' });
}

function pressStore(): void {
  forgetProfiles();
  navigation.set({ storeCreator: null });
  openTab('store');
}

function pressReels(): void {
  forgetProfiles();
  openReels();
}

function pressMessages(): void {
  forgetProfiles();
  openTab('messages');
}

function pressProfile(): void {
  forgetProfiles();
  openOwnProfile();
}

interface BarButtonProps {
  label: string;
  isActive: boolean;
  /** The bar lies over a video, where grey cannot be read. */
  isBright: boolean;
  onPress(): void;
  /** A finger or pointer comes near: time to fetch what the press will need. */
  onNear?(): void;
  children: ReactNode;
}

function BarButton({ label, isActive, isBright, onPress, onNear, children }: BarButtonProps) {
  return (
    <button
      type="button"
      onClick={onPress}
      onPointerEnter={onNear}
      onTouchStart={onNear}
      aria-label={label}
      aria-current={isActive ? 'page' : undefined}
      className={cx(
        'flex h-full flex-col items-center justify-center gap-1 text-xs font-semibold transition-colors duration-150 active:scale-95',
        isActive || isBright ? 'text-white' : 'text-muted',
      )}
    >
      <span className="grid h-7 place-items-center">{children}</span>
      {label}
    </button>
  );
}

function Coin({ isBright }: { isBright: boolean }) {
  return (
    <button
      type="button"
      title="Editorial"
      onClick={openEditorial}
      className={cx(
        'relative flex h-full flex-col items-center justify-end pb-[5px] text-xs font-semibold',
        isBright ? 'text-white' : 'text-muted',
      )}
    >
      <span className="absolute -top-3 grid size-11 place-items-center rounded-full bg-ground shadow-[0_2px_20px_rgb(255_106_0/0.45)] ring-1 ring-hairline">
        <KELUMILogo size={32} alt="" />
      </span>
      Editorial
    </button>
  );
}

export function BottomBar() {
  const { tab, isShown } = useStore(navigation, (state) => ({ tab: state.tab, isShown: isBottomBarShown(state) }));
  if (!isShown) return null;
  const isOnReels = tab === 'reels';
  return (
    <nav
      aria-label="Main"
      className={cx(
        'fixed inset-x-0 bottom-0 z-25 mx-auto max-w-column border-t border-hairline pb-[env(safe-area-inset-bottom)]',
        isOnReels ? 'bg-black' : 'bg-ground',
      )}
    >
      <div className="grid h-[58px] grid-cols-5">
        <BarButton label="Home" isActive={tab === 'home'} isBright={isOnReels} onPress={pressHome}>
          <House aria-hidden size={24} fill={tab === 'home' || isOnReels ? 'currentColor' : 'none'} />
        </BarButton>
        <BarButton label="Store" isActive={tab === 'store'} isBright={isOnReels} onPress={pressStore}>
          <ShoppingBag aria-hidden size={23} />
        </BarButton>
        <Coin isBright={isOnReels} />
        {isOnReels ? (
          <BarButton label="Messages" isActive={false} isBright onPress={pressMessages}>
            <MessageCircle aria-hidden size={23} />
          </BarButton>
        ) : (
          <BarButton label="Reels" isActive={false} isBright={false} onPress={pressReels} onNear={prefetchInitialReels}>
            <Clapperboard aria-hidden size={23} />
          </BarButton>
        )}
        <BarButton label="Profile" isActive={tab === 'profile'} isBright={isOnReels} onPress={pressProfile}>
          <ProfileTabPicture isActive={tab === 'profile'} />
        </BarButton>
      </div>
    </nav>
  );
}
