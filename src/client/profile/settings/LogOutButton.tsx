/*
 * Logs the user out, with a question in between if messages are still unsent. The count doubles as
 * the dialog's open state: above 0 it is open, and setting it to 0 closes it.
 */
import { LogOut } from 'lucide-react';
import { useState } from 'react';
import { announce } from '#/client/common/settingsPanel.ts';
import { Button, Dialog, useLast } from '#/client/kit/index.ts';
import { currentUserId } from '#/services/accountScope.ts';
import { logout } from '#/services/auth/authSession.ts';
import { countUnsent } from '#/services/unsentMessages.ts';

async function logOut(): Promise<void> {
  await logout();
  announce('Securely logged out from Kelumi network. See you soon! 👋');
}

const questionFor = (count: number): string =>
  count === 1 ? '1 message has not been sent. Log out and discard it?' : `${count} messages have not been sent. Log out and discard them?`;

/** Asks first if messages are waiting for the network. */
export function LogOutButton({ onLeave }: { onLeave(): void }) {
  const [unsentCount, setUnsentCount] = useState(0);
  // The title uses this instead of `unsentCount`, which `cancel` sets to 0. Read directly, the
  // count would turn the title into "0 messages have not been sent" as the dialog closes.
  const lastCount = useLast(unsentCount > 0 && unsentCount);
  const cancel = () => setUnsentCount(0);
  // Closes the question and the drawer at once, without waiting for `logOut`, whose farewell is
  // announced after the session has ended.
  const leave = () => {
    cancel();
    onLeave();
    logOut();
  };
  // Counts at the moment of the tap, for the current user. With 0 unsent the logout starts
  // directly.
  const start = () => {
    const count = countUnsent(currentUserId());
    if (count > 0) setUnsentCount(count);
    else leave();
  };
  return (
    <>
      <Button variant="danger" icon={LogOut} fullWidth onClick={start}>
        Log Out
      </Button>
      <Dialog
        alert
        open={unsentCount > 0}
        onClose={cancel}
        title={questionFor(lastCount ?? 0)}
        actions={
          <>
            <Button onClick={cancel}>Cancel</Button>
            <Button variant="danger" onClick={leave}>
              Log Out
            </Button>
          </>
        }
      />
    </>
  );
}
