import { Bell, Gamepad2, MessageCircle, Search, Wallet, X } from 'lucide-react';
import { useDeferredValue } from 'react';
import { KELUMILogo } from '#/client/common/KELUMILogo.tsx';
import { cx, Field, IconButton } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { isHeaderShown, navigation, openTab, toggleNotifications } from '#/services/state/navigation.ts';
import { clearSearchText, closeSearch, openSearch, rememberSearch, search, setSearchText } from '#/services/state/search.ts';
import { useUnreadCounts } from '#/services/state/unreadCounts.ts';
import { SearchPanel } from '../lazyScreens.ts';

function goHome(): void {
  if (navigation.get().tab === 'home') window.scrollTo({ top: 0, behavior: 'smooth' });
  openTab('home');
}

function leaveSearch(): void {
  clearSearchText();
  closeSearch();
}

/** Closes the panel and the on-screen keyboard to show the matching posts. Other tabs have no results but those in the panel. */
function submitSearch(field: HTMLInputElement): void {
  if (!field.value.trim()) return;
  rememberSearch(field.value);
  if (navigation.get().tab !== 'home') return;
  closeSearch();
  field.blur();
}

function SearchInput() {
  const { text, isOpen } = useStore(search, ({ text, isOpen }) => ({ text, isOpen }));
  // Elsewhere, the text filters no posts.
  const isHome = useStore(navigation, ({ tab }) => tab === 'home');
  return (
    <Field
      data-search-stop
      label="Search"
      labelHidden
      variant="pill"
      placeholder={isHome ? 'Search...' : 'People...'}
      enterKeyHint="search"
      autoComplete="off"
      value={text}
      onChange={setSearchText}
      onPointerEnter={SearchPanel.preload}
      onFocus={openSearch}
      onKeyDown={({ key, currentTarget }) => key === 'Enter' && submitSearch(currentTarget)}
      start={<Search aria-hidden size={18} className="shrink-0 text-muted max-[23.75rem]:hidden max-[21rem]:block" />}
      end={
        (text || isOpen) && (
          <IconButton label="Close search" icon={X} iconSize={18} variant="faint" onClick={leaveSearch} className="-mr-3.5" />
        )
      }
      className="min-w-0 flex-1 max-[21rem]:[&_input]:placeholder:text-transparent"
    />
  );
}

function Buttons({ messages, notifications }: { messages: number; notifications: number }) {
  const { tab, areNotificationsOpen } = useStore(navigation, ({ tab, areNotificationsOpen }) => ({ tab, areNotificationsOpen }));
  // The touch targets overlap slightly, so that four buttons leave room for the search field.
  const buttonClass = (isActive: boolean) => cx('-mx-0.5', isActive && 'text-amber!');
  return (
    <>
      <IconButton
        id="header-games-btn"
        label="Kelumi Games"
        icon={Gamepad2}
        onClick={() => openTab('games')}
        className={buttonClass(tab === 'games')}
      />
      <IconButton
        id="header-wallet-btn"
        label="Creator Wallet & Earnings"
        icon={Wallet}
        onClick={() => openTab('wallet')}
        className={buttonClass(tab === 'wallet')}
      />
      <IconButton
        label="Messages"
        icon={MessageCircle}
        count={messages}
        onClick={() => openTab('messages')}
        className={buttonClass(false)}
      />
      <IconButton
        data-kelumi-notifications-trigger="true"
        label="Notifications"
        icon={Bell}
        count={notifications}
        aria-expanded={areNotificationsOpen}
        onClick={toggleNotifications}
        className={buttonClass(areNotificationsOpen)}
      />
    </>
  );
}

export function Header() {
  const { selectedTab, isViewingStories } = useStore(navigation, (state) => ({
    selectedTab: state.tab,
    isViewingStories: state.isViewingStories,
  }));
  // Deferred like the page, so that the header stays with the previous screen while the next one loads.
  const tab = useDeferredValue(selectedTab);
  const isSearching = useStore(search, ({ isOpen }) => isOpen);
  // Runs even while the header is hidden, because it also delivers new messages to the messages screen.
  const unread = useUnreadCounts();
  if (!isHeaderShown({ tab, isViewingStories })) return null;
  return (
    // `will-change` creates a separate layer. Without it Chromium leaves a strip of stale pixels below the header.
    <header
      data-search-area
      className="fixed inset-x-0 top-0 z-30 mx-auto max-w-column bg-ground pt-[env(safe-area-inset-top)] will-change-transform"
    >
      <div className="flex h-17 items-center gap-2.5 px-4">
        <button type="button" onClick={goHome} aria-label="Kelumi, Home" className="flex shrink-0 rounded-card">
          <KELUMILogo size={44} alt="" className="[&>img]:rounded-[32%]" />
        </button>
        <SearchInput />
        {/* Hidden on small screens while searching, to make room for the field. */}
        <nav aria-label="Shortcuts" className={cx('-mr-2.5 flex shrink-0', isSearching && 'max-sm:hidden')}>
          <Buttons {...unread} />
        </nav>
      </div>
    </header>
  );
}
