import { useState } from 'react';
import { AccountSwitcherSheet } from '#/client/accounts/index.ts';
import { Button, NotHereYet, Opening, useLast } from '#/client/kit/index.ts';
import { authService, useAuth } from '#/services/auth/index.ts';
import { notify, useStore } from '#/services/lib/index.ts';
import { closeProfile, navigation } from '#/services/state/navigation.ts';

async function logOut() {
  await authService.logout();
  notify('Securely logged out from Kelumi network. See you soon! 👋');
}

/** The profile page is not built yet. Its ways to the other accounts of this device and out of this one are here already. */
export function ProfileTab() {
  const { isAuthenticated } = useAuth();
  const isOwn = useStore(navigation, ({ profileTarget }) => profileTarget === null);
  const [isSwitching, setSwitching] = useState(false);
  // Kept with what was typed in it.
  const wasOpened = useLast(isSwitching, { keep: true });
  return (
    <>
      <NotHereYet
        area="The profile"
        action={
          isOwn ? (
            isAuthenticated && (
              <div className="flex flex-col items-center gap-2">
                <Button onClick={() => setSwitching(true)}>Switch or add account</Button>
                <Button variant="quiet" onClick={logOut}>
                  Log Out
                </Button>
              </div>
            )
          ) : (
            <Button onClick={closeProfile}>Go back</Button>
          )
        }
      />
      {wasOpened && (
        <Opening isOpen={isSwitching} onGiveUp={() => setSwitching(false)}>
          {(isHere) => <AccountSwitcherSheet isOpen={isHere && isSwitching} onClose={() => setSwitching(false)} onAddToast={notify} />}
        </Opening>
      )}
    </>
  );
}
