import { Check, LogIn, UserPlus } from 'lucide-react';
import { Avatar, Button, cx, type Icon } from '#/client/kit/index.ts';
import { useAuth } from '#/services/auth/authService.ts';
import { MAX_ACCOUNTS, useActiveAccount } from '#/services/auth/storedAccounts.ts';
import { bareHandle } from '#/services/auth/userRecord.ts';
import { switchTo } from './switcher.ts';
import { useSwitcher, type ViewProps } from './view.ts';

const ROW = 'flex min-h-16 w-full items-center gap-3.5 rounded-card px-3 text-left transition-colors hover:bg-card active:bg-raised';

interface ActionRowProps {
  icon: Icon;
  title: string;
  text: string;
  onClick(): void;
}

function ActionRow({ icon: RowIcon, title, text, onClick }: ActionRowProps) {
  return (
    <button type="button" onClick={onClick} className={ROW}>
      <span className="grid size-12 shrink-0 place-items-center rounded-full bg-amber/14 text-amber">
        <RowIcon aria-hidden size={21} />
      </span>
      <span className="min-w-0">
        <span className="block font-bold text-white">{title}</span>
        <span className="block truncate text-sm text-muted">{text}</span>
      </span>
    </button>
  );
}

export function AccountList({ switcher, host }: ViewProps) {
  const { isBusy } = useSwitcher(switcher);
  const { allAccounts, activeAccount } = useActiveAccount();
  const { user } = useAuth();
  return (
    <div className="-mx-3 grid grid-cols-1 gap-1">
      <ul
        aria-label="Accounts on this device"
        className={cx('grid grid-cols-1 gap-1 transition-opacity', isBusy && 'pointer-events-none opacity-50')}
      >
        {allAccounts.map((account) => {
          const isActive = account.id === activeAccount.id;
          return (
            <li key={account.id}>
              <button
                type="button"
                aria-current={isActive || undefined}
                onClick={() => switchTo(switcher, host, account)}
                className={cx(ROW, isActive && 'bg-card')}
              >
                <Avatar src={account.id === user?.id ? user.avatar : account.avatar} size={48} />
                <span className="min-w-0 flex-1">
                  <span className="block truncate font-bold text-white">{bareHandle(account.username)}</span>
                  <span className="block truncate text-sm text-muted">{[account.name, account.category].filter(Boolean).join(' · ')}</span>
                </span>
                {isActive && (
                  <span className="accent grid size-6 shrink-0 place-items-center rounded-full">
                    <Check aria-label="Active" size={15} strokeWidth={3} />
                  </span>
                )}
              </button>
            </li>
          );
        })}
      </ul>
      <hr className="mx-3 my-2 border-hairline" />
      {allAccounts.length < MAX_ACCOUNTS && (
        <ActionRow
          icon={UserPlus}
          title="Create another account"
          text="Set up another Kelumi profile"
          onClick={() => switcher.set({ view: 'create' })}
        />
      )}
      <ActionRow
        icon={LogIn}
        title="Sign in to existing account"
        text="Use @username, email, or phone number"
        onClick={() => switcher.set({ view: 'signIn' })}
      />
      <Button size="large" onClick={() => switcher.set({ view: 'center' })} className="mx-3 mt-4">
        Go to Accounts Center
      </Button>
    </div>
  );
}
