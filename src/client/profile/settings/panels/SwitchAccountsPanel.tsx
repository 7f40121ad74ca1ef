/*
 * Lists the accounts stored on this device and lets the user switch to one or add another. A
 * chosen row goes to `switchTo`, which announces one of three outcomes. Adding takes one of two
 * routes: a signed-in user gets the account switcher sheet over this panel, while a guest leaves
 * the drawer for onboarding.
 */
import { UserPlus } from 'lucide-react';
import { useState } from 'react';
import { AccountSwitcherSheet } from '#/client/accounts/index.ts';
import { AccountRows } from '#/client/common/AccountRows.tsx';
import { announce, type PanelProps } from '#/client/common/settingsPanel.ts';
import { Button, OverlaySlot } from '#/client/kit/index.ts';
import { storedSession } from '#/services/auth/authState.ts';
import { authService, type StoredAccount, useActiveAccount } from '#/services/auth/index.ts';
import { NO_CONNECTION } from '#/services/auth/results.ts';
import { formatHandle } from '#/services/lib/index.ts';
import { openOnboarding } from '#/services/state/onboarding.ts';

export default function SwitchAccountsPanel({ onCloseDrawer }: PanelProps) {
  const { allAccounts } = useActiveAccount();
  // Becomes true only in `addAccount`, for a signed-in user. The slot and the sheet both set it
  // back on closing.
  const [isAdding, setAdding] = useState(false);

  // A false result has two readings. If a session for the id is still stored, the failure is put
  // down to the connection; if none is stored, the user is told to sign in first. The session is
  // looked up after the attempt, so the message goes by what is stored then, not when the row was
  // tapped.
  async function switchTo({ id, name }: StoredAccount): Promise<void> {
    if (await authService.switchToStoredAccount(id)) announce(`Switched identity to [${name}] successfully! 🔄`);
    else if (storedSession(id)) announce(NO_CONNECTION, 'error');
    else announce('This account needs to be signed in before it can be switched to.', 'error');
  }

  function addAccount(): void {
    // The sign-up sheet is for guests only.
    if (authService.isAuthenticated()) setAdding(true);
    else {
      // The drawer is told to close first, then onboarding opens in its place.
      onCloseDrawer();
      openOnboarding();
    }
  }

  return (
    <div className="grid grid-cols-1 gap-4">
      <p className="text-sm text-muted">Switch between linked Kelumi accounts on this device without losing your session.</p>
      {allAccounts.length === 0 && (
        <p className="rounded-card bg-card p-5 text-center text-sm">
          No linked accounts yet. Complete Wumble onboarding or sign in to link your account.
        </p>
      )}
      <AccountRows onSelect={switchTo}>
        {({ name, username, category, bio, location }) => (
          <>
            <span className="block truncate font-bold text-white">{name}</span>
            <span className="flex items-center gap-1.5">
              <span className="truncate text-sm">{formatHandle(username)}</span>
              <span className="truncate rounded-full bg-white/8 px-2 text-xs font-semibold">{category || 'Creator'}</span>
            </span>
            <span dir="auto" className="mt-0.5 block truncate text-left text-xs text-muted">
              {bio || location || 'Kelumi Account'}
            </span>
          </>
        )}
      </AccountRows>
      <Button icon={UserPlus} onClick={addAccount}>
        Add or Sign In to Account
      </Button>
      <OverlaySlot open={isAdding} onClose={() => setAdding(false)}>
        {(isOpen) => <AccountSwitcherSheet isOpen={isOpen} onClose={() => setAdding(false)} />}
      </OverlaySlot>
    </div>
  );
}
