import { Check } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { Avatar, cx, Spinner } from '#/client/kit/index.ts';
import { type StoredAccount, useActiveAccount, useAuthState } from '#/services/auth/index.ts';

/** Also for actions that continue the list. */
export const ACCOUNT_ROW =
  'flex min-h-16 w-full items-center gap-3.5 rounded-card px-3 py-2 text-left transition-colors hover:bg-card active:bg-raised';

interface AccountRowsProps {
  /** Resolves once the switch has succeeded or failed. Never rejects. */
  onSelect(account: StoredAccount): Promise<void>;
  /** The text beside the account's picture. */
  children(account: StoredAccount): ReactNode;
}

/** The accounts stored on this device. While one is being switched to, it shows a spinner and the list ignores clicks. */
export function AccountRows({ onSelect, children }: AccountRowsProps) {
  const { allAccounts } = useActiveAccount();
  const { user } = useAuthState();
  const [pendingId, setPendingId] = useState<string>();

  async function select(account: StoredAccount): Promise<void> {
    if (pendingId) return;
    setPendingId(account.id);
    await onSelect(account);
    setPendingId(undefined);
  }

  return (
    <ul aria-label="Accounts on this device" className="grid grid-cols-1 gap-1 empty:hidden">
      {allAccounts.map((account) => {
        const isActive = account.id === user?.id;
        return (
          <li key={account.id}>
            <button
              type="button"
              aria-current={isActive || undefined}
              onClick={() => select(account)}
              className={cx(ACCOUNT_ROW, isActive && 'bg-card')}
            >
              <Avatar src={isActive ? user.avatar : account.avatar} person={account.name} size={48} />
              <span className="min-w-0 flex-1">{children(account)}</span>
              {account.id === pendingId ? (
                <Spinner size={20} />
              ) : (
                isActive && (
                  <span className="accent grid size-6 shrink-0 place-items-center rounded-full">
                    <Check aria-label="Active" size={15} strokeWidth={3} />
                  </span>
                )
              )}
            </button>
          </li>
        );
      })}
    </ul>
  );
}
