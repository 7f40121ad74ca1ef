/*
 * Renders the steps in which a guest signs up, logs in, resets a password or claims an existing
 * account. They share one flow store: fields write their text into it, and buttons move on by
 * setting `step`. Most changes also set `error` to null, so that an old message does not stay
 * beside new input or show up on the next step. Submitting calls register or signIn with the flow,
 * which holds the input. OwnAccount passes the chosen handle to OwnPassword through `identifier`,
 * so that step can use the same signIn as Login.
 */
import { useEffect } from 'react';
import { handleHint } from '#/client/common/handleHint.ts';
import { Button, ErrorBox, Field, PasswordField } from '#/client/kit/index.ts';
import { formatHandle } from '#/services/lib/index.ts';
import { cleanHandle } from '#/shared/handle.ts';
import { phoneHint } from '../phoneHint.ts';
import { RegistrationDetailsFields } from '../RegistrationDetailsFields.tsx';
import { PasswordReset } from '../switcher/PasswordReset.tsx';
import { fieldOfError, register, signIn } from './entry.ts';
import { PolicyLinks } from './PolicyLinks.tsx';
import { ProviderChips } from './ProviderChips.tsx';
import { StepLayout, type StepProps, useFlow } from './parts.tsx';

/**
 * Keeps browsers and phones from capitalising or correcting a handle, which would change what the
 * user typed. Shared by the sign-up and login fields.
 */
const HANDLE_INPUT = { autoComplete: 'username', autoCapitalize: 'none', autoCorrect: 'off', spellCheck: false };

/**
 * The first choice for a guest. It shows an error too, so a message that is in the flow when this
 * step opens is not lost; either button clears it before moving on.
 */
export function GuestChoice({ flow }: StepProps) {
  const { error } = useFlow(flow);
  return (
    <StepLayout heading="Hey, I’m Wumble." text="Lagos to Nairobi, your people are already here. Let’s get you in.">
      <div className="grid gap-3">
        <ErrorBox>{error}</ErrorBox>
        <Button variant="accent" size="large" fullWidth onClick={() => flow.set({ step: 'register_entry', error: null })}>
          Sign up
        </Button>
        <Button size="large" fullWidth onClick={() => flow.set({ step: 'login', error: null })}>
          Log in
        </Button>
        <PolicyLinks tabs={['faq', 'terms', 'privacy']} />
      </div>
    </StepLayout>
  );
}

/**
 * Collects the credentials, birth date and gender for a new account. The button waits for a
 * username and both passwords, while a missing birth date or gender does not disable it and is
 * left to register. The username passes through cleanHandle on each keystroke, so the flow holds
 * the cleaned form and not the raw text.
 */
export function RegisterEntry({ flow, host }: StepProps) {
  const { username, password, confirmPassword, birthDate, gender, busy, error } = useFlow(flow);
  // The flow has one error for the whole form. If it belongs to a field it is shown there, and
  // otherwise in the box at the top, but not in both places.
  const invalidField = fieldOfError(error);
  // An error about the username becomes { username: error }, which leaves the other fields without
  // a message.
  const errors = invalidField ? { [invalidField]: error } : {};
  // Takes the user to the field that was refused. It runs after rendering, when the field has
  // already been marked as invalid in the page. Editing clears the error and with it
  // `invalidField`, so the effect runs again if the same field is refused a second time.
  useEffect(() => {
    if (!invalidField) return;
    // Finds the first match in page order. The second half of the selector is for controls marked
    // with data-invalid, where a button inside has to take the focus.
    const field = document.querySelector<HTMLElement>('[data-wumble] :is([aria-invalid], [data-invalid] button)');
    // Focusing would scroll by itself, so that is turned off and the next line can centre the
    // field instead.
    field?.focus({ preventScroll: true });
    field?.scrollIntoView({ block: 'center' });
  }, [invalidField]);
  return (
    <StepLayout
      compact
      eyebrow="Create your Kelumi"
      heading="Your account starts here"
      text="Choose your username and password. You can add your email and phone later."
      onSubmit={() => register(flow)}
    >
      <ErrorBox>{invalidField ? null : error}</ErrorBox>
      <Field
        {...HANDLE_INPUT}
        label="Username"
        error={errors.username}
        hint={handleHint(username)}
        placeholder="yourusername"
        value={username}
        onChange={(text) => flow.set({ username: cleanHandle(text), error: null })}
      />
      <RegistrationDetailsFields
        birthDate={birthDate}
        onBirthDateChange={(text) => flow.set({ birthDate: text, error: null })}
        gender={gender}
        onGenderChange={(chosen) => flow.set({ gender: chosen, error: null })}
        errors={errors}
        showCredentials
        password={password}
        onPasswordChange={(text) => flow.set({ password: text, error: null })}
        confirmPassword={confirmPassword}
        onConfirmPasswordChange={(text) => flow.set({ confirmPassword: text, error: null })}
      />
      <ProviderChips flow={flow} host={host} />
      <PolicyLinks tabs={['terms', 'privacy']} />
      <div className="wumble-foot mt-auto! grid gap-3">
        <Button
          type="submit"
          variant="accent"
          size="large"
          fullWidth
          loading={busy === 'register'}
          disabled={!username || !password || !confirmPassword}
        >
          {busy === 'register' ? 'Setting things up...' : 'Next'}
        </Button>
        <p className="-mb-2 text-center text-sm text-muted">
          {'Already have a Kelumi account? '}
          <button
            type="button"
            onClick={() => flow.set({ step: 'login', error: null })}
            className="touch-target font-bold text-amber hover:underline"
          >
            Sign in
          </button>
        </p>
      </div>
    </StepLayout>
  );
}

/**
 * Accepts a handle, email or phone number in one field. The button stays disabled while the
 * identifier is blank or the password empty; spaces count in the password but not in the
 * identifier. The label changes for `busy === 'login'` alone, so another kind of request does not
 * make this button look busy.
 */
export function Login({ flow, host }: StepProps) {
  const { identifier, loginPassword, busy, error } = useFlow(flow);
  return (
    <StepLayout
      heading="Welcome back! 👋"
      text="Sign in with your @username, email address, or phone number."
      onSubmit={() => signIn(flow, host)}
    >
      <ErrorBox>{error}</ErrorBox>
      <Field
        {...HANDLE_INPUT}
        label="Username, Email, or Phone"
        placeholder="@handle, email, or +234..."
        hint={phoneHint(identifier)}
        value={identifier}
        onChange={(text) => flow.set({ identifier: text, error: null })}
      />
      <PasswordField
        label="Password"
        placeholder="Enter your password"
        value={loginPassword}
        onChange={(text) => flow.set({ loginPassword: text, error: null })}
      />
      <button
        type="button"
        onClick={() => flow.set({ step: 'password_reset', error: null })}
        className="touch-target self-end text-sm font-bold text-amber hover:underline"
      >
        Forgot password?
      </button>
      <Button
        type="submit"
        variant="accent"
        size="large"
        fullWidth
        loading={busy === 'login'}
        disabled={!identifier.trim() || !loginPassword}
      >
        {busy === 'login' ? 'Signing in...' : 'Sign In to Kelumi'}
      </Button>
      <ProviderChips flow={flow} host={host} />
    </StepLayout>
  );
}

/**
 * The identifier from the login step is passed on as the email to start with. Afterwards the
 * address that was used becomes the identifier and the old password is emptied, so the user
 * returns to Login with just the new password to type.
 */
export function ForgottenPassword({ flow }: StepProps) {
  const { identifier } = useFlow(flow);
  return (
    <StepLayout heading="Forgot your password?" text="It happens to the best of us. Wumble mails you a code for a new one.">
      <PasswordReset email={identifier} onDone={(email) => flow.set({ step: 'login', identifier: email, loginPassword: '' })} />
    </StepLayout>
  );
}

/** Asks a user who is new to a provider whether an account with the same, unconfirmed address is theirs. */
export function OwnAccount({ flow }: StepProps) {
  // `accounts` holds plain handles, which also serve as keys and so must be distinct. The chosen
  // one is stored formatted, because the next step both shows it and signs in with it. The
  // password is emptied at the same time, so text typed for another account is not carried over.
  // Declining goes on to the mood step and a new account.
  const { accounts, email } = useFlow(flow);
  // A single account gets the accent button and the singular wording. With several, the buttons
  // look alike, so that none is suggested over the others.
  const isOne = accounts.length === 1;
  return (
    <StepLayout
      heading={isOne ? 'Is this account yours?' : 'Is one of these yours?'}
      text={`${email} was added to ${isOne ? 'this account' : 'these accounts'}, but never confirmed.`}
    >
      <div className="grid grid-cols-1 gap-3 *:px-4! *:wrap-anywhere *:whitespace-normal!">
        {accounts.map((handle) => (
          <Button
            key={handle}
            variant={isOne ? 'accent' : 'soft'}
            size="large"
            fullWidth
            onClick={() => flow.set({ step: 'own_password', identifier: formatHandle(handle), loginPassword: '', error: null })}
          >
            Yes, {formatHandle(handle)}
          </Button>
        ))}
        <Button size="large" fullWidth onClick={() => flow.set({ step: 'mood', error: null })}>
          No, create a new account
        </Button>
      </div>
    </StepLayout>
  );
}

/**
 * Has no identifier field: the account was picked in OwnAccount, and signIn reads it from the
 * flow. The password alone therefore decides whether the button is enabled.
 */
export function OwnPassword({ flow, host }: StepProps) {
  const { identifier, loginPassword, busy, error } = useFlow(flow);
  return (
    <StepLayout
      heading="Welcome back! 👋"
      text={`Enter the password of ${identifier}. That also confirms your email address.`}
      onSubmit={() => signIn(flow, host)}
    >
      <ErrorBox>{error}</ErrorBox>
      <PasswordField
        label="Password"
        placeholder="Enter your password"
        autoFocus
        value={loginPassword}
        onChange={(text) => flow.set({ loginPassword: text, error: null })}
      />
      <Button type="submit" variant="accent" size="large" fullWidth loading={busy === 'login'} disabled={!loginPassword}>
        {busy === 'login' ? 'Signing in...' : 'Sign In to Kelumi'}
      </Button>
    </StepLayout>
  );
}
