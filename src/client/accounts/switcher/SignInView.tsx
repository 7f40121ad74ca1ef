/*
 * Renders the sign-in form and the password reset of the account switcher. Both take their input
 * from the switcher store and write edits straight back to it, so the identifier typed in one view
 * carries over to the other. Submitting passes the store to signIn, which reads the input from
 * there and not from the form event. Moving between views means setting `view`; closing the host
 * is left to the sign-in functions.
 */
import { FingerprintPattern } from 'lucide-react';
import { Button, Field, PasswordField } from '#/client/kit/index.ts';
import { phoneHint } from '../phoneHint.ts';
import { PasswordReset } from './PasswordReset.tsx';
import { signIn, signInWithPasskey } from './switcher.ts';
import { ViewHeader } from './ViewHeader.tsx';
import { useSwitcher, type ViewProps } from './view.ts';

export function SignInView({ switcher, host }: ViewProps) {
  const { identifier, password, isBusy, isPasskeyBusy } = useSwitcher(switcher);
  // Goes back to the account list and changes nothing but the view, so the host stays open.
  const close = () => switcher.set({ view: 'accounts' });
  return (
    <>
      <ViewHeader heading="Sign In to Kelumi" text="Use your @handle, email, or phone number" onClose={close} />
      <form
        onSubmit={(event) => {
          // Without this the browser would submit the form itself and load a new page before the
          // request of signIn could finish.
          event.preventDefault();
          signIn(switcher, host);
        }}
        className="grid gap-4"
      >
        <Field
          label="Username, Email, or Phone"
          placeholder="@username, me@mail.com, or +234..."
          hint={phoneHint(identifier)}
          autoComplete="username"
          autoCapitalize="none"
          spellCheck={false}
          required
          value={identifier}
          onChange={(text) => switcher.set({ identifier: text })}
        />
        <PasswordField
          label="Password"
          placeholder="Enter your password"
          required
          value={password}
          onChange={(text) => switcher.set({ password: text })}
        />
        <button
          type="button"
          onClick={() => switcher.set({ view: 'reset' })}
          className="touch-target justify-self-end text-sm font-bold text-amber hover:underline"
        >
          Forgot password?
        </button>
        <div className="flex flex-wrap gap-3 *:flex-1">
          <Button size="large" onClick={close}>
            Cancel
          </Button>
          <Button type="submit" variant="accent" size="large" loading={isBusy}>
            Sign In
          </Button>
        </div>
        <Button icon={FingerprintPattern} loading={isPasskeyBusy} onClick={() => signInWithPasskey(switcher, host)}>
          {isPasskeyBusy ? 'Checking passkey...' : 'Sign in with passkey'}
        </Button>
      </form>
    </>
  );
}

/**
 * The reset starts with the identifier typed for signing in and hands back the address it used,
 * which becomes the new identifier. The password is emptied so that the forgotten one is not left
 * in the form.
 */
export function ResetView({ switcher }: ViewProps) {
  const { identifier } = useSwitcher(switcher);
  return (
    <>
      <ViewHeader
        heading="Forgot your password?"
        text="We mail you a code for a new one."
        onClose={() => switcher.set({ view: 'signIn' })}
      />
      <PasswordReset email={identifier} onDone={(email) => switcher.set({ view: 'signIn', identifier: email, password: '' })} />
    </>
  );
}
