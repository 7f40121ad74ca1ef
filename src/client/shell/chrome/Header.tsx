import { Bell, Gamepad2, MessageCircle, Search, Wallet, X } from 'lucide-react';
import { KELUMILogo } from '#/client/common/KELUMILogo.tsx';
import { cx, Field, IconButton } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { isHeaderShown, navigation, openTab, type ShellTab, toggleNotifications } from '#/services/state/navigation.ts';
import { clearSearchText, closeSearch, openSearch, rememberSearch, search, setSearchText } from '#/services/state/search.ts';
import { useUnreadCounts } from '#/services/state/unreadCounts.ts';

function openFromHeader(tab: ShellTab): void {
  navigation.set({ profileTarget: null, areNotificationsOpen: false });
  openTab(tab);
}

function goHome(): void {
  openTab('home');
  window.scrollTo({ top: 0, behavior: 'smooth' });
}

function leaveSearch(): void {
  clearSearchText();
  closeSearch();
}

function SearchInput() {
  const { text, isOpen } = useStore(search, ({ text, isOpen }) => ({ text, isOpen }));
  return (
    <Field
      label="Search"
      labelHidden
      round
      placeholder="Search..."
      enterKeyHint="search"
      autoComplete="off"
      value={text}
      onChange={setSearchText}
      onFocus={openSearch}
      onKeyDown={({ key }) => key === 'Enter' && rememberSearch(text)}
      start={<Search aria-hidden size={18} className="shrink-0 text-muted max-[380px]:hidden" />}
      end={
        (text || isOpen) && (
          <IconButton label="Close search" icon={X} iconSize={18} variant="faint" onClick={leaveSearch} className="-mr-3.5" />
        )
      }
      className="min-w-0 flex-1"
    />
  );
}

function Buttons({ messages, notifications }: { messages: number; notifications: number }) {
  const { tab, areNotificationsOpen } = useStore(navigation, ({ tab, areNotificationsOpen }) => ({ tab, areNotificationsOpen }));
  // Their targets overlap a little, so that four of them leave room for the search.
  const look = (isActive: boolean) => cx('-mx-0.5', isActive && 'text-amber!');
  return (
    <>
      <IconButton
        id="header-games-btn"
        label="Kelumi Games"
        icon={Gamepad2}
        onClick={() => openFromHeader('games')}
        className={look(tab === 'games')}
      />
      <IconButton
        id="header-wallet-btn"
        label="Creator Wallet & Earnings"
        icon={Wallet}
        onClick={() => openFromHeader('wallet')}
        className={look(tab === 'wallet')}
      />
      <IconButton
        label="Messages"
        icon={MessageCircle}
        count={messages}
        onClick={() => openFromHeader('messages')}
        className={look(false)}
      />
      <IconButton
        data-kelumi-notifications-trigger="true"
        label="Notifications"
        icon={Bell}
        count={notifications}
        aria-expanded={areNotificationsOpen}
        onClick={toggleNotifications}
        className={look(areNotificationsOpen)}
      />
    </>
  );
}

export function Header() {
  const isShown = useStore(navigation, isHeaderShown);
  const isSearching = useStore(search, ({ isOpen }) => isOpen);
  // Also counts while another tab hides the header: it brings the messages screen its news.
  const unread = useUnreadCounts();
  if (!isShown) return null;
  return (
    // On a layer of its own: on a shared one Chromium leaves a strip of stale pixels below it.
    <header className="fixed inset-x-0 top-0 z-30 mx-auto max-w-column bg-ground pt-[env(safe-area-inset-top)] will-change-transform">
      <div className="flex h-17 items-center gap-2.5 px-4">
        <button type="button" onClick={goHome} aria-label="Kelumi, Home" className="flex shrink-0 rounded-card">
          <KELUMILogo size={44} alt="" className="[&>img]:rounded-[32%]" />
        </button>
        <SearchInput />
        {/* While somebody types, the field needs the room. */}
        <nav aria-label="Shortcuts" className={cx('-mr-2.5 flex shrink-0', isSearching && 'max-sm:hidden')}>
          <Buttons {...unread} />
        </nav>
      </div>
    </header>
  );
}
