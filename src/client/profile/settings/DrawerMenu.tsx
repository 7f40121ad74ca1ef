/*
 * Draws the upper part of the settings drawer: who is signed in, the wallet balance and the menu
 * sections. Account data comes from the current user's card and money from the wallet store, so
 * neither is passed in. Taps leave through one `onSelect` callback as a `MenuAction`; the
 * components here do not navigate or change views themselves.
 */
import { Crown } from 'lucide-react';
import AnimatedAvatar from '#/client/common/AnimatedAvatar.tsx';
import { Avatar, Button, SettingRow, Skeleton, VerifiedBadge } from '#/client/kit/index.ts';
import { formatHandle, formatNaira, useStore } from '#/services/lib/index.ts';
import { useCurrentUserCard } from '#/services/state/currentUserCard.ts';
import { openTab } from '#/services/state/navigation.ts';
import { wallet } from '#/services/state/wallet.ts';
import { type MenuAction, menuSections, OPEN_SUBSCRIPTIONS } from './menu.ts';

/**
 * The parent decides what an action means. This callback is handed unchanged to both the identity
 * and the balance blocks.
 */
interface DrawerMenuProps {
  onSelect(action: MenuAction): void;
}

/**
 * Works without a user too: the name falls back to "Guest" and the handle is formatted from
 * `guest`. The animated avatar is added inside `Avatar` when a video URL is set, and it also
 * receives the still picture.
 */
function Identity({ onSelect }: DrawerMenuProps) {
  const user = useCurrentUserCard();
  return (
    <div className="flex items-center gap-4">
      <Avatar src={user?.avatar} person={user?.name} size={76}>
        {user?.videoAvatarUrl && (
          <AnimatedAvatar videoUrl={user.videoAvatarUrl} imageUrl={user.avatar} name={user.name} className="size-full object-cover" />
        )}
      </Avatar>
      <div className="min-w-0">
        <p className="flex items-center gap-1.5 text-lg font-extrabold text-white">
          <span className="truncate">{user?.name ?? 'Guest'}</span>
          {user?.isVerified && <VerifiedBadge />}
        </p>
        <p className="truncate text-sm text-muted">{formatHandle(user?.username ?? 'guest')}</p>
        <button
          type="button"
          onClick={() => onSelect(OPEN_SUBSCRIPTIONS)}
          className="touch-target mt-1.5 flex min-h-7 items-center gap-1.5 rounded-full bg-amber/14 px-3 text-left text-xs font-bold text-amber hover:bg-amber/22 large-text:px-2"
        >
          <Crown aria-hidden size={13} className="shrink-0" />
          Kelumi Subscriptions
        </button>
      </div>
    </div>
  );
}

/**
 * Has three states. A first load shows a grey bar; a known balance shows the amount, and keeps
 * showing it during a later refresh; a balance that is neither known nor loading shows a dash, so
 * that a failed load is not mistaken for ₦0.
 */
function Balance({ onSelect }: DrawerMenuProps) {
  // `isKnown` has to be read along with `balance`, because the number alone does not tell a real
  // zero from an amount not yet received.
  const { balance, isLoading, isKnown } = useStore(wallet, (state) => state);
  return (
    <div className="surface glow mt-5 flex flex-wrap items-center justify-between gap-3 p-4">
      <div className="min-w-0">
        <p className="text-xs font-semibold text-soft">Wallet Balance</p>
        {isLoading && !isKnown ? (
          <Skeleton className="mt-1.5 h-5 w-24 rounded-full" />
        ) : (
          <p className="truncate text-xl font-extrabold text-white tabular-nums">{isKnown ? formatNaira(balance) : '₦ —'}</p>
        )}
      </div>
      <Button variant="accent" size="small" onClick={() => onSelect({ leave: () => openTab('wallet') })}>
        View Wallet
      </Button>
    </div>
  );
}

/** The account, its balance and the list of settings. */
export function DrawerMenu({ onSelect }: DrawerMenuProps) {
  // The sections are built from the balance, so the menu has to follow the wallet as well as the
  // block above it.
  const balance = useStore(wallet, (state) => state.balance);
  // Each section title is an object key and each label a React key, so labels must be unique
  // within their section. `action` is taken out before the spread, which keeps it from reaching
  // `SettingRow` as a prop.
  return (
    <>
      <Identity onSelect={onSelect} />
      <Balance onSelect={onSelect} />
      {Object.entries(menuSections(balance)).map(([title, entries]) => (
        <section key={title} className="mt-3 border-b border-hairline pt-2 pb-2">
          <h3 className="mb-1 text-xs font-bold tracking-wider text-muted uppercase">{title}</h3>
          <ul className="-mr-2.5 -ml-4">
            {entries.map(({ action, ...entry }) => (
              <li key={entry.label}>
                <SettingRow {...entry} onClick={() => onSelect(action)} className="min-h-12! rounded-card [&>:first-child]:text-soft" />
              </li>
            ))}
          </ul>
        </section>
      ))}
    </>
  );
}
