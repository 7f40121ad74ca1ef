/*
 * Renders the fixed bar at the bottom of the app and the skip link that leads to it. Taps go
 * straight to the navigation store, but the bar draws itself from a deferred copy of the selected
 * tab, so its highlight, colours and fourth button change together with the page. That fourth
 * place holds Reels, or Messages while the reels are on screen. Hovering over or touching Reels or
 * Profile starts loading them before the click.
 */
import { MessageCircle, ShoppingBag } from 'lucide-react';
import { type ReactNode, useDeferredValue, useId } from 'react';
import { KELUMILogo } from '#/client/common/KELUMILogo.tsx';
import { cx, SkipLink, useOwnClicks } from '#/client/kit/index.ts';
import { ProfilePage } from '#/client/profile/index.ts';
import { ReelsPage } from '#/client/reels/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { refreshHomeFeed } from '#/services/state/homeFeed.ts';
import { isBottomBarShown, navigation, openTabAfresh } from '#/services/state/navigation.ts';
import { openEditorial } from '#/services/state/overlays.ts';
import { prefetchInitialReels } from '#/services/state/reels.ts';
import { pauseAllMedia } from '../oneAudibleVideo.ts';
import { HomeIcon, ReelsIcon } from './icons.tsx';
import { ProfileTabPicture } from './ProfileTabPicture.tsx';

/**
 * Reads the store directly, so it acts on the tab selected now and not on the deferred one that
 * the bar shows. A tap while already on Home also refreshes the feed and scrolls to the top.
 */
function onHomeClick(): void {
  pauseAllMedia();
  if (navigation.get().tab === 'home') {
    refreshHomeFeed();
    window.scrollTo({ top: 0, behavior: 'smooth' });
  }
  openTabAfresh('home');
}

/**
 * Loads both the code of the page and its first data. One touch can fire pointer enter and touch
 * start, so this may run twice for a single tap.
 */
function prefetchReels(): void {
  ReelsPage.preload();
  prefetchInitialReels();
}

interface BarButtonProps {
  label: string;
  isActive: boolean;
  /** White even when inactive, because grey is unreadable over a video. */
  isBright: boolean;
  onClick(): void;
  /** Called on hover or touch start, to prefetch what the click will need. */
  onPrefetch?(): void;
  /**
   * The icon. It is centred in a box of fixed height, so that icons between 23 and 28 pixels leave
   * the labels on one line.
   */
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
        'flex h-full flex-col items-center justify-center gap-1 text-[min(0.75rem,3.75vw)]/4 font-semibold transition-colors duration-150 active:scale-95',
        isActive || isBright ? 'text-white' : 'text-muted',
      )}
    >
      <span className="grid h-7 place-items-center">{children}</span>
      {label}
    </button>
  );
}

/**
 * Opens an overlay instead of a tab, so it has no active state and never sets `aria-current`.
 */
function EditorialButton({ isBright }: { isBright: boolean }) {
  // The text finds its curve by id, which must be unique in the whole document. The curve runs
  // from x = 2 to x = 70 in a box 72 wide, so its middle, where the text is anchored, is at x =
  // 36.
  const arc = useId();
  return (
    <button
      type="button"
      title="Editorial"
      aria-label="Editorial"
      onClick={openEditorial}
      className={cx('relative flex h-full items-end justify-center pb-1 active:scale-95', isBright ? 'text-white' : 'text-soft')}
    >
      {/* A shallow arc, so that no letter leans more than about thirty degrees. */}
      <svg
        aria-hidden="true"
        viewBox="0 0 72 58"
        className="absolute top-0 h-full w-18 max-w-full fill-current text-[12px] font-semibold tracking-wide"
      >
        <path id={arc} d="M2 29a48 48 0 0 1 68 0" fill="none" />
        <text textAnchor="middle">
          <textPath href={`#${arc}`} startOffset="50%">
            Editorial
          </textPath>
        </text>
      </svg>
      <span className="grid size-8 place-items-center rounded-full bg-card ring-1 ring-white/15">
        <KELUMILogo size={24} alt="" />
      </span>
    </button>
  );
}

/**
 * Shared by the bar and the selector of the skip link, which must stay in step.
 */
const BAR_ID = 'bottom-bar';

/** The first stop for the keyboard: the bar comes after every control of the feed. */
export function SkipToNavigation() {
  // The same condition that `BottomBar` uses, so the link is not offered while the bar is hidden.
  const isShown = useStore(navigation, isBottomBarShown);
  return isShown && <SkipLink to={`#${BAR_ID} button`}>Skip to navigation</SkipLink>;
}

export function BottomBar() {
  // `isShown` is not deferred: the bar hides or returns at once, even while the highlighted tab
  // still waits for its page.
  const { selectedTab, isShown } = useStore(navigation, (state) => ({ selectedTab: state.tab, isShown: isBottomBarShown(state) }));
  // Deferred like the page: otherwise a second tap on "Reels" would meet "Messages" while the reels still load.
  const tab = useDeferredValue(selectedTab);
  const isOnReels = tab === 'reels';
  useOwnClicks(isOnReels);
  // Must stay below the hooks, because React needs the same hooks to run on every render.
  if (!isShown) return null;
  return (
    <nav
      id={BAR_ID}
      aria-label="Main"
      className={cx(
        'fixed inset-x-0 bottom-0 z-25 mx-auto max-w-column border-t border-hairline pb-[env(safe-area-inset-bottom)]',
        isOnReels ? 'bg-black' : 'bg-ground',
      )}
    >
      <div className="grid h-[3.625rem] grid-cols-5">
        <BarButton label="Home" isActive={tab === 'home'} isBright={isOnReels} onClick={onHomeClick}>
          <HomeIcon className="size-6" isActive={tab === 'home' || isOnReels} />
        </BarButton>
        <BarButton label="Store" isActive={tab === 'store'} isBright={isOnReels} onClick={() => openTabAfresh('store')}>
          <ShoppingBag aria-hidden size={23} />
        </BarButton>
        <EditorialButton isBright={isOnReels} />
        {/* The keys drop the focus of the button that opened Reels, which would otherwise pass to "Messages". */}
        {isOnReels ? (
          <BarButton key="messages" label="Messages" isActive={false} isBright onClick={() => openTabAfresh('messages')}>
            <MessageCircle aria-hidden size={23} />
          </BarButton>
        ) : (
          <BarButton
            key="reels"
            label="Reels"
            isActive={false}
            isBright={tab === 'messages'}
            onClick={() => openTabAfresh('reels')}
            onPrefetch={prefetchReels}
          >
            <ReelsIcon className="size-7" />
          </BarButton>
        )}
        <BarButton
          label="Profile"
          isActive={tab === 'profile'}
          isBright={isOnReels}
          onClick={() => openTabAfresh('profile')}
          onPrefetch={ProfilePage.preload}
        >
          <ProfileTabPicture isActive={tab === 'profile'} />
        </BarButton>
      </div>
    </nav>
  );
}
