import { Check, UserPlus } from 'lucide-react';
import { useState } from 'react';
import { AccountSwitcherSheet } from '#/client/accounts/index.ts';
import { announce, type PanelProps } from '#/client/common/settingsPanel.ts';
import { Avatar, Button, OverlaySlot, Spinner } from '#/client/kit/index.ts';
import { authService, type StoredAccount, useActiveAccount } from '#/services/auth/index.ts';
import { openOnboarding } from '#/services/state/onboarding.ts';

export default function SwitchAccountsPanel({ onCloseDrawer }: PanelProps) {
  const { allAccounts, activeAccount } = useActiveAccount();
  const [pendingId, setPendingId] = useState<string>();
  const [isAdding, setAdding] = useState(false);

  async function switchTo({ id, name }: StoredAccount): Promise<void> {
    if (pendingId) return;
    setPendingId(id);
    const isSwitched = await authService.switchToStoredAccount(id);
    setPendingId(undefined);
    if (isSwitched) announce(`Switched identity to [${name}] successfully! 🔄`);
    else announce('This account needs to be signed in before it can be switched to.', 'error');
  }

  function addAccount(): void {
    // The sign-up sheet is for guests only.
    if (authService.isAuthenticated()) setAdding(true);
    else {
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
      <ul className="grid grid-cols-1 gap-2 empty:hidden">
        {allAccounts.map((account) => {
          const isActive = account.id === activeAccount.id;
          return (
            <li key={account.id}>
              <button
                type="button"
                aria-current={isActive || undefined}
                onClick={() => switchTo(account)}
                className="selectable flex w-full items-center gap-3 p-3 text-left"
              >
                <Avatar src={account.avatar} size={48} />
                <span className="min-w-0 flex-1">
                  <span className="block truncate font-bold text-white">{account.name}</span>
                  <span className="flex items-center gap-1.5">
                    <span className="truncate text-sm">{account.username}</span>
                    <span className="truncate rounded-full bg-white/8 px-2 text-xs font-semibold">{account.category || 'Creator'}</span>
                  </span>
                  <span className="mt-0.5 block truncate text-xs text-muted">{account.bio || account.location || 'Kelumi Account'}</span>
                </span>
                {account.id === pendingId ? (
                  <Spinner size={20} />
                ) : (
                  isActive && <Check aria-hidden size={20} strokeWidth={3} className="shrink-0 text-amber" />
                )}
              </button>
            </li>
          );
        })}
      </ul>
      <Button icon={UserPlus} onClick={addAccount}>
        Add or Sign In to Account
      </Button>
      <OverlaySlot open={isAdding} onClose={() => setAdding(false)}>
        {(isOpen) => <AccountSwitcherSheet isOpen={isOpen} onClose={() => setAdding(false)} />}
      </OverlaySlot>
    </div>
  );
}
