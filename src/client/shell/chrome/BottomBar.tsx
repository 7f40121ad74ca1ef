import { MessageCircle, ShoppingBag } from 'lucide-react';
import { type ReactNode, useId } from 'react';
import { KELUMILogo } from '#/client/common/KELUMILogo.tsx';
import { cx } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { refreshHomeFeed } from '#/services/state/homeFeed.ts';
import { clearProfileStack, isBottomBarShown, navigation, openOwnProfile, openReels, openTab } from '#/services/state/navigation.ts';
import { openEditorial } from '#/services/state/overlays.ts';
import { prefetchInitialReels } from '#/services/state/reels.ts';
import { pauseAllMedia } from '../oneAudibleVideo.ts';
import { HomeIcon, ReelsIcon } from './icons.tsx';
import { ProfileTabPicture } from './ProfileTabPicture.tsx';

function onHomeClick(): void {
  pauseAllMedia();
  clearProfileStack();
  if (navigation.get().tab === 'home') refreshHomeFeed();
  else openTab('home');
  navigation.set({ storeCreator: null });
  window.scrollTo({ top: 0, behavior: 'smooth' });
}

function onStoreClick(): void {
  clearProfileStack();
  navigation.set({ storeCreator: null });
  openTab('store');
}

function onReelsClick(): void {
  clearProfileStack();
  openReels();
}

function onMessagesClick(): void {
  clearProfileStack();
  openTab('messages');
}

function onProfileClick(): void {
  clearProfileStack();
  openOwnProfile();
}

interface BarButtonProps {
  label: string;
  isActive: boolean;
  /** White even when inactive, because grey is unreadable over a video. */
  isBright: boolean;
  onClick(): void;
  /** Called on hover or touch start, to prefetch what the click will need. */
  onPrefetch?(): void;
  children: ReactNode;
}

function BarButton({ label, isActive, isBright, onClick, onPrefetch, children }: BarButtonProps) {
  return (
    <button
      type="button"
      onClick={onClick}
      onPointerEnter={onPrefetch}
      onTouchStart={onPrefetch}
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

function EditorialButton({ isBright }: { isBright: boolean }) {
  const arc = useId();
  return (
    <button
      type="button"
      title="Editorial"
      aria-label="Editorial"
      onClick={openEditorial}
      className={cx('relative flex h-full items-end justify-center pb-1 active:scale-95', isBright ? 'text-white' : 'text-muted')}
    >
      <svg aria-hidden="true" viewBox="0 0 64 58" className="absolute top-0 h-full w-16 fill-current text-2xs font-bold tracking-wider">
        <path id={arc} d="M9 37a23 23 0 0 1 46 0" fill="none" />
        <text textAnchor="middle">
          <textPath href={`#${arc}`} startOffset="50%">
            Editorial
          </textPath>
        </text>
      </svg>
      <span className="grid size-8.5 place-items-center rounded-full bg-card shadow-[0_2px_16px_rgb(255_106_0/0.35)] ring-1 ring-orange/50">
        <KELUMILogo size={24} alt="" />
      </span>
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
        <BarButton label="Home" isActive={tab === 'home'} isBright={isOnReels} onClick={onHomeClick}>
          <HomeIcon className="size-6" isActive={tab === 'home' || isOnReels} />
        </BarButton>
        <BarButton label="Store" isActive={tab === 'store'} isBright={isOnReels} onClick={onStoreClick}>
          <ShoppingBag aria-hidden size={23} />
        </BarButton>
        <EditorialButton isBright={isOnReels} />
        {isOnReels ? (
          <BarButton label="Messages" isActive={false} isBright onClick={onMessagesClick}>
            <MessageCircle aria-hidden size={23} />
          </BarButton>
        ) : (
          <BarButton label="Reels" isActive={false} isBright={tab === 'messages'} onClick={onReelsClick} onPrefetch={prefetchInitialReels}>
            <ReelsIcon className="size-7" />
          </BarButton>
        )}
        <BarButton label="Profile" isActive={tab === 'profile'} isBright={isOnReels} onClick={onProfileClick}>
          <ProfileTabPicture isActive={tab === 'profile'} />
        </BarButton>
      </div>
    </nav>
  );
}
