import { useState } from 'react';
import { AccountSwitcherSheet } from '#/client/accounts/index.ts';
import { Button, LazyOverlay, NotHereYet, useLast } from '#/client/kit/index.ts';
import { authService, useAuth } from '#/services/auth/index.ts';
import { notify, useStore } from '#/services/lib/index.ts';
import { closeProfile, navigation } from '#/services/state/navigation.ts';

async function logOut() {
  await authService.logout();
  notify('Securely logged out from Kelumi network. See you soon! 👋');
}

/** A placeholder for the profile page, with the account switcher and sign-out. */
export default function ProfilePage() {
  const { isAuthenticated } = useAuth();
  const isOwn = useStore(navigation, ({ profileTarget }) => profileTarget === null);
  const [isSwitching, setSwitching] = useState(false);
  // Stays mounted while closed, so that typed input is kept.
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
        <LazyOverlay isOpen={isSwitching} onCancel={() => setSwitching(false)}>
          {(isLoaded) => <AccountSwitcherSheet isOpen={isLoaded && isSwitching} onClose={() => setSwitching(false)} />}
        </LazyOverlay>
      )}
    </>
  );
}
