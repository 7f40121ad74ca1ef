/*
 * Shows the devices signed in to the account and lets the user sign out all but this one. The
 * current session is a fixed first row, while the others are fetched when the user id is known or
 * changes, and again after a sign-out. One state value covers loading, failure and the list, and
 * the markup follows from it.
 */
import { MonitorSmartphone } from 'lucide-react';
import { useEffect, useState } from 'react';
import { PanelBlock } from '#/client/common/PanelBlock.tsx';
import { announce } from '#/client/common/settingsPanel.ts';
import { Button, Skeleton, Switch } from '#/client/kit/index.ts';
import { type AuthSessionItem, useAuthState } from '#/services/auth/index.ts';
import { formatAge, notAvailable } from '#/services/lib/index.ts';
import { submitTask, useTaskButton } from './security.ts';
import { deviceName, listOtherSessions, terminateOtherSessions } from './sessions.ts';

function Device({ name, detail, isCurrent }: { name: string; detail: string; isCurrent?: boolean }) {
  return (
    <li className="flex items-center gap-3 py-3">
      <MonitorSmartphone aria-hidden size={20} className="shrink-0" />
      <div className="min-w-0">
        <p className="text-sm font-bold text-white">{name}</p>
        <p className="text-xs text-muted">{detail}</p>
        {isCurrent && <p className="mt-0.5 text-xs font-bold text-green">Active Now</p>}
      </div>
    </li>
  );
}

/**
 * The 'now' age needs its own wording, as the general form would read 'Last active now ago'.
 */
function lastActive(time: number): string {
  const age = formatAge(time);
  return age === 'now' ? 'Last active just now' : `Last active ${age} ago`;
}

/**
 * Turns a failure into a value, so callers can pass the result straight to the state and need no
 * catch. The const assertion keeps the literal type that the state expects.
 */
const loadOthers = () => listOtherSessions().catch(() => 'failed' as const);

export function LoginDevices() {
  const { user } = useAuthState();
  const taskButton = useTaskButton();
  // Undefined while the first load runs, which shows the skeleton; an empty list means there are
  // no other devices.
  const [others, setOthers] = useState<AuthSessionItem[] | 'failed'>();
  useEffect(() => {
    // Without a user there is nothing to fetch, and the empty list ends the skeleton.
    if (user?.id) loadOthers().then(setOthers);
    else setOthers([]);
  }, [user?.id]);

  const terminate = submitTask('sessions', 'Could not sign out the other devices.', async () => {
    // Reloads after a failure too, since some sessions may have ended. The reload cannot reject,
    // so an error from the sign-out still passes through and skips the success message below.
    await terminateOtherSessions().finally(() => loadOthers().then(setOthers));
    announce('Terminated all secondary devices securely!');
  });

  return (
    <PanelBlock title="Device Auth Security">
      <ul aria-label="Signed-in devices" className="row-group px-4">
        <Device name="Current Kelumi Session" detail={['Kelumi Web / PWA', user?.location].filter(Boolean).join(' • ')} isCurrent />
        {Array.isArray(others) &&
          others.map(({ id, userAgent, lastSeenAt }) => <Device key={id} name={deviceName(userAgent)} detail={lastActive(lastSeenAt)} />)}
      </ul>
      {!others && <Skeleton className="h-14 rounded-card" />}
      {others === 'failed' && (
        <p role="alert" className="text-sm text-red-soft">
          Could not load your other devices.
        </p>
      )}
      <form onSubmit={terminate}>
        <Button variant="danger" fullWidth {...taskButton('sessions')}>
          Terminate All Others
        </Button>
      </form>
      <Switch
        label="Two-Factor Authentication (2FA)"
        hint="Secure logins via SMS or Authenticator TOTP App"
        checked={false}
        onChange={() => notAvailable()}
      />
    </PanelBlock>
  );
}
