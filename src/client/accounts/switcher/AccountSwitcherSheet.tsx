/*
 * Hosts the account switcher in a sheet and picks the view to show from the switcher state. The
 * views receive the same switcher and host, so they navigate by setting `view` and do not call
 * each other. A change of account or a sign-out resets the forms here.
 */
import { type ComponentType, useEffect, useEffectEvent, useState } from 'react';
import { Sheet, useBackGesture } from '#/client/kit/index.ts';
import { onAccountChange } from '#/services/accountScope.ts';
import { getAuthenticatedUser, useAuthState } from '#/services/auth/authState.ts';
import { AccountList } from './AccountList.tsx';
import { AccountsCenter } from './AccountsCenter.tsx';
import { CreateAccountView } from './CreateAccountView.tsx';
import { DetailsView } from './DetailsView.tsx';
import { ResetView, SignInView } from './SignInView.tsx';
import { createSwitcher, resetForms, type SwitcherHost, type SwitcherState } from './switcher.ts';
import { useSwitcher, type ViewProps } from './view.ts';

/**
 * The `Record` type demands a component for each view name, so a new name in `SwitcherState` does
 * not compile until it is added here.
 */
const VIEWS: Record<SwitcherState['view'], ComponentType<ViewProps>> = {
  accounts: AccountList,
  signIn: SignInView,
  reset: ResetView,
  details: DetailsView,
  create: CreateAccountView,
  center: AccountsCenter,
};

interface AccountSwitcherSheetProps extends SwitcherHost {
  isOpen: boolean;
}

/** Lists the accounts stored on this device, to switch between them, sign in to another or create one. */
export default function AccountSwitcherSheet({ isOpen, ...host }: AccountSwitcherSheetProps) {
  // `createSwitcher` is passed uncalled, so React runs it once per mounted sheet and the state
  // object stays the same across renders.
  const [switcher] = useState(createSwitcher);
  const { view } = useSwitcher(switcher);
  const { isAuthenticated } = useAuthState();
  const reset = useEffectEvent(() => {
    resetForms(switcher);
    // Reads the user at the moment of the event, since the value from the last render could be out
    // of date.
    if (!getAuthenticatedUser()) host.onClose();
  });
  useEffect(() => onAccountChange(() => reset()), []);
  useEffect(() => {
    if (!isAuthenticated) reset();
  }, [isAuthenticated]);
  // Back goes one level up: from `reset` to `signIn`, and from the other views to `accounts`. On
  // `accounts` itself the handler is inactive.
  useBackGesture(isOpen && view !== 'accounts', () => switcher.set({ view: view === 'reset' ? 'signIn' : 'accounts' }));
  const View = VIEWS[view];
  return (
    <Sheet open={isOpen} onClose={host.onClose} title="Accounts" titleHidden={view !== 'accounts'}>
      <div id="account-switcher-sheet" className={view === 'accounts' ? undefined : 'pt-4'}>
        <View switcher={switcher} host={host} />
      </div>
    </Sheet>
  );
}
