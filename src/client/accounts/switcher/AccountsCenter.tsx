/*
 * Shows the signed-in user's Kelumi ID and account figures, and lets them add a passkey. Passkey
 * progress and the password confirmation live in the shared switcher state, where `addPasskey`
 * works with them, while the ID and username come from the auth state. Leaving the view clears the
 * password.
 */
import { Copy, FingerprintPattern } from 'lucide-react';
import { useEffect } from 'react';
import { Button, Figure, Figures, IconButton, PasswordField } from '#/client/kit/index.ts';
import { useAuth } from '#/services/auth/authService.ts';
import { useActiveAccount } from '#/services/auth/storedAccounts.ts';
import { copyText, formatHandle, notify } from '#/services/lib/index.ts';
import { addPasskey } from './switcher.ts';
import { ViewHeader } from './ViewHeader.tsx';
import { useSwitcher, type ViewProps } from './view.ts';

export function AccountsCenter({ switcher }: ViewProps) {
  // `passkeyPassword` has two roles. Undefined means that no confirmation is asked for and the
  // field is hidden; a string, even an empty one, shows the field. Testing it for truthiness would
  // make the field vanish as soon as the user deletes the last character.
  const { isPasskeyBusy, passkeyPassword } = useSwitcher(switcher);
  const { allAccounts } = useActiveAccount();
  const { user } = useAuth();
  const kelumiId = user?.kelumiId;
  // The password must not wait here for the device's next user.
  useEffect(() => () => switcher.set({ passkeyPassword: undefined }), [switcher]);
  const close = () => switcher.set({ view: 'accounts' });
  const copy = async () => {
    // Without an ID the card shows the placeholder 'KLU-ID', which must not end up on the
    // clipboard.
    if (!kelumiId) return;
    // Both outcomes become a boolean, so a refused clipboard does not turn into an unhandled
    // rejection in the click handler.
    const isCopied = await copyText(kelumiId).then(
      () => true,
      () => false,
    );
    // If copying fails, the message contains the ID itself, so the user can still read it and
    // write it down.
    notify(isCopied ? 'Kelumi ID copied.' : `Kelumi ID: ${kelumiId}`, 'success', { subject: 'accounts' });
  };
  return (
    <>
      <ViewHeader heading="Accounts Center" onClose={close} />
      <div className="grid gap-4">
        <section className="surface p-4">
          <div className="flex items-center justify-between">
            <div>
              <p className="text-sm text-muted">Kelumi ID</p>
              <p className="text-lg font-extrabold text-white tabular-nums">{kelumiId || 'KLU-ID'}</p>
            </div>
            <IconButton label="Copy Kelumi ID" icon={Copy} iconSize={20} variant="faint" onClick={copy} />
          </div>
          <hr className="my-4 border-hairline" />
          <p className="mb-4 text-sm text-soft">Use your phone's fingerprint, face, PIN, or device lock as your Kelumi passkey.</p>
          <form
            onSubmit={(event) => {
              // Keeps the browser from submitting the form by loading a page, which would discard
              // the state in memory.
              event.preventDefault();
              // Gets only the switcher, so the typed password has to be in its state by now. The
              // same button serves the first press and the one that confirms with a password.
              addPasskey(switcher);
            }}
            className="grid gap-3"
          >
            {passkeyPassword !== undefined && (
              <PasswordField
                label="Confirm with your password"
                autoFocus
                value={passkeyPassword}
                onChange={(text) => switcher.set({ passkeyPassword: text })}
              />
            )}
            <Button type="submit" icon={FingerprintPattern} variant="accent" fullWidth loading={isPasskeyBusy}>
              {isPasskeyBusy ? 'Setting up...' : 'Add a passkey'}
            </Button>
          </form>
        </section>
        <p className="text-sm text-muted">
          Manage your linked Kelumi accounts. Each profile manages its own posts, followers, and creator settings.
        </p>
        <Figures>
          <Figure label="Total Linked Accounts">{allAccounts.length}</Figure>
          <Figure label="Active Profile">{formatHandle(user?.username) || '—'}</Figure>
        </Figures>
        <Button size="large" onClick={close}>
          Back to Accounts
        </Button>
      </div>
    </>
  );
}
