import { type FormEvent, useState } from 'react';
import { Button, CodeField, Field, PasswordField } from '#/client/kit/index.ts';
import { authService } from '#/services/auth/authService.ts';
import { notify } from '#/services/lib/index.ts';

interface PasswordResetProps {
  /** The identifier typed on the sign-in form. Prefills the field if it is an e-mail address. */
  email: string;
  /** Called after the password has been changed. */
  onDone(email: string): void;
}

/** Resets a password in two steps: request a code by e-mail, then enter it with a new password. */
export function PasswordReset({ email: typed, onDone }: PasswordResetProps) {
  const [email, setEmail] = useState(typed.includes('@', 1) ? typed.trim() : '');
  const [code, setCode] = useState('');
  const [password, setPassword] = useState('');
  const [sent, setSent] = useState('');
  const [error, setError] = useState('');
  const [isBusy, setIsBusy] = useState(false);

  const attempt = async (work: ReturnType<typeof authService.requestPasswordReset>, done: (message?: string) => void) => {
    setIsBusy(true);
    setError('');
    const result = await work;
    setIsBusy(false);
    if (result.success) done(result.message);
    else setError(result.error);
  };
  const askForCode = () => attempt(authService.requestPasswordReset(email), (message) => setSent(message || 'The code is on its way.'));
  /** A code is valid only for the e-mail address that it was sent to. */
  const changeEmail = (text: string) => {
    setEmail(text);
    setSent('');
    setCode('');
    setError('');
  };
  const send = (event: FormEvent) => {
    event.preventDefault();
    if (!sent) return askForCode();
    return attempt(authService.confirmPasswordReset(email, code, password), (message) => {
      notify(message || 'Your password has been changed.');
      onDone(email.trim());
    });
  };

  return (
    <form onSubmit={send} className="flex grow flex-col gap-4">
      <Field
        label="Email"
        type="email"
        inputMode="email"
        autoComplete="email"
        required
        placeholder="you@example.com"
        value={email}
        onChange={changeEmail}
        hint={sent}
        error={sent ? null : error}
      />
      {sent && (
        <>
          <CodeField label="Code from the email" autoFocus required minLength={6} value={code} onChange={setCode} error={error} />
          <PasswordField
            newPassword
            label="New password"
            placeholder="At least 8 characters"
            required
            minLength={8}
            value={password}
            onChange={setPassword}
          />
        </>
      )}
      <Button type="submit" variant="accent" size="large" fullWidth loading={isBusy} disabled={!email.trim()}>
        {sent ? 'Save new password' : 'Send me a code'}
      </Button>
      {sent && (
        <Button variant="quiet" disabled={isBusy} onClick={askForCode}>
          Send another code
        </Button>
      )}
    </form>
  );
}
