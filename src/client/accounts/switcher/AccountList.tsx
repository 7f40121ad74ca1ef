/*
 * Renders the start view of the account switcher: the stored accounts, followed by ways to add
 * another or manage them. Choosing an account hands it to `switchTo` together with the switcher
 * and its host. The other actions only set `view` in the shared switcher state, and the sheet then
 * renders the matching component.
 */
import { LogIn, UserPlus } from 'lucide-react';
import { ACCOUNT_ROW, AccountRows } from '#/client/common/AccountRows.tsx';
import { Button, type Icon } from '#/client/kit/index.ts';
import { MAX_ACCOUNTS, useActiveAccount } from '#/services/auth/storedAccounts.ts';
import { switchTo } from './switcher.ts';
import type { ViewProps } from './view.ts';

interface ActionRowProps {
  icon: Icon;
  title: string;
  text: string;
  onClick(): void;
}

/**
 * The icon is renamed to `RowIcon` because JSX treats a lowercase tag as an HTML element and only
 * a capitalised one as a component.
 */
function ActionRow({ icon: RowIcon, title, text, onClick }: ActionRowProps) {
  return (
    <button type="button" onClick={onClick} className={ACCOUNT_ROW}>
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
  // The count decides whether the row for creating an account appears: it is left out once
  // `MAX_ACCOUNTS` is reached. The row for signing in does not depend on it.
  const { allAccounts } = useActiveAccount();
  return (
    <div className="-mx-3 grid grid-cols-1 gap-1">
      <AccountRows onSelect={(account) => switchTo(switcher, host, account)}>
        {({ username, name, category }) => (
          <>
            <span className="block truncate font-bold text-white">{username}</span>
            <span className="block truncate text-sm text-muted">{[name, category].filter(Boolean).join(' · ')}</span>
          </>
        )}
      </AccountRows>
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
