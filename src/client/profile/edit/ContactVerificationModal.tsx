/*
 * Shows a two-step dialog: the first step takes an e-mail address or phone number and requests a
 * code, the second takes that code and confirms it. The step follows from `destination` alone,
 * which is filled once a code was sent and emptied again by `enter`. One form serves both steps,
 * so `submit` picks the matching request, and the busy flag and error box are shared. A successful
 * confirmation announces itself and closes the dialog through `onClose`.
 */
import { BadgeCheck, KeyRound, ShieldCheck } from 'lucide-react';
import { type FormEvent, useState } from 'react';
import { PhoneField } from '#/client/common/PhoneField.tsx';
import { Button, CodeField, Dialog, ErrorBox, Field, IconDisc, PasswordField, Segments, useBackGesture } from '#/client/kit/index.ts';
import { composeAfricanPhoneNumber, splitPhoneNumber } from '#/services/auth/callingCodes.ts';
import { authService } from '#/services/auth/index.ts';
import { failureText, notify } from '#/services/lib/index.ts';
import type { AuthUser } from '#/shared/wire/auth.ts';
import { type ContactChannel, needsCurrentPassword, sendContactCode } from '../contactCodes.ts';

const TEXTS = {
  email: { missing: 'Please enter a valid email address.', verified: 'Email verified and linked to your Kelumi account' },
  phone: { missing: 'Please enter a valid phone number.', verified: 'Phone number verified and linked to your Kelumi account' },
};

/**
 * Both the submit button and `verifyContactOtp` compare against this. The visible texts spell out
 * the 6 themselves, so they have to change along with it.
 */
const CODE_LENGTH = 6;

/** Starts on the phone only if that is the one contact left to verify. */
const firstChannel = ({ hasPhone, phoneVerified, hasEmail, emailVerified }: AuthUser): ContactChannel =>
  hasPhone && !phoneVerified && (!hasEmail || emailVerified) ? 'phone' : 'email';

const withCheck = (label: string, isVerified: boolean) => (
  <span className="inline-flex items-center gap-1">
    {label}
    {isVerified && <BadgeCheck role="img" aria-label="verified" size={16} />}
  </span>
);

const status = (isVerified: boolean) => (
  <>
    Status:{' '}
    <span className={isVerified ? 'font-bold text-green' : 'font-bold text-amber'}>
      {isVerified ? 'Verified' : 'Pending OTP Verification'}
    </span>
  </>
);

/** Links an e-mail address or phone number to the account and confirms it with a code. */
export default function ContactVerificationModal({ open, onClose, user }: { open: boolean; onClose(): void; user: AuthUser }) {
  // This state and the next two take their initial values from `user` at mount. A later change of
  // `user` neither switches the tab nor overwrites what was typed.
  const [channel, setChannel] = useState(firstChannel(user));
  const [email, setEmail] = useState(user.email ?? '');
  const [phone, setPhone] = useState(splitPhoneNumber(user.phoneNumber));
  /** Where the code went. Empty until one was sent. */
  const [destination, setDestination] = useState('');
  const [code, setCode] = useState('');
  /** Undefined until the server asks for it. */
  const [currentPassword, setCurrentPassword] = useState<string>();
  const [isBusy, setBusy] = useState(false);
  const [error, setError] = useState('');

  // Recomputed on each render from the two parts of the phone field. The same value is sent to the
  // server and compared with `user.phoneNumber` to decide whether the status hint applies.
  const phoneNumber = composeAfricanPhoneNumber(phone.number, phone.callingCode);

  // The step changes after the request has succeeded. If `sendContactCode` rejects, `submit`
  // handles it and the user stays on the first step with the input intact.
  const saveContactAndSendOtp = async () => {
    const value = channel === 'email' ? email.trim() : phoneNumber;
    if (!value) return setError(TEXTS[channel].missing);
    // The password is undefined on a first attempt. Once its field is shown, the typed text goes
    // along, even when it is empty.
    const sent = await sendContactCode(channel, value, currentPassword);
    // Takes the destination from the reply and not the typed value, because `verifyContactOtp` has
    // to send back the one that the code was issued for.
    setDestination(sent.destination);
    // `enter` leaves the code alone, so without this a code typed for an earlier destination would
    // show up again.
    setCode('');
    notify(sent.message, 'success', { subject: 'contact' });
  };
  const verifyContactOtp = async () => {
    // Ends without a request. This path resolves instead of rejecting, so the message set here is
    // not replaced by the fallback in `submit`.
    if (code.length < CODE_LENGTH) return setError('Please enter the 6-digit verification code.');
    await authService.verifyOtp({ channel, destination, code });
    notify(TEXTS[channel].verified, 'success', { subject: 'contact' });
    onClose();
  };
  const submit = async (event: FormEvent) => {
    event.preventDefault();
    // A second submit while a request is running is dropped, so one code is not requested or
    // checked twice.
    if (isBusy) return;
    setBusy(true);
    setError('');
    // `destination` is the value of this render. When `saveContactAndSendOtp` sets a new one
    // midway, neither the chosen step nor its fallback changes.
    const fallback = destination ? 'Invalid or expired verification code.' : 'Could not send verification code. Please check your input.';
    await (destination ? verifyContactOtp() : saveContactAndSendOtp()).catch((failure: unknown) => {
      // The first time the server asks for the password, the empty string makes the field appear
      // and no error is shown. If it asks again, the value is no longer undefined, so the failure
      // is shown as text.
      if (needsCurrentPassword(failure) && currentPassword === undefined) setCurrentPassword('');
      else setError(failureText(failure, fallback));
    });
    // Reached after success and failure alike, because the `catch` above turns a rejection into a
    // normal result.
    setBusy(false);
  };
  // Goes to the first step for the given channel; the tabs, the "Change" button and the back
  // gesture all use it. It does nothing during a request: otherwise the reply could set a
  // `destination` for a channel that is no longer selected, and `verifyOtp` sends the two
  // together. The typed address, number and password are kept.
  const enter = (next: ContactChannel) => {
    if (isBusy) return;
    setChannel(next);
    setDestination('');
    setError('');
  };

  // In the code step, going back returns to the contact form of the same channel instead of
  // leaving the dialog.
  useBackGesture(open && destination !== '', () => enter(channel));

  const Mark = destination ? KeyRound : ShieldCheck;
  return (
    <Dialog
      open={open}
      onClose={onClose}
      title={destination ? 'Verify 6-Digit OTP' : 'Secure Your Account'}
      closeLabel="Close"
      // A stray tap would cost the code: a new one can be requested only after a wait.
      dismissible={destination ? 'back' : true}
      size="wide"
      eyebrow={<IconDisc icon={Mark} className="mb-4" />}
    >
      <form onSubmit={submit} noValidate className="grid grid-cols-1 gap-4">
        {destination ? (
          <>
            <p className="text-muted">
              Enter the 6-digit verification code sent to <strong className="font-bold text-white">{destination}</strong>.
            </p>
            <CodeField
              label="6-Digit OTP Code"
              autoFocus
              placeholder="000000"
              value={code}
              onChange={setCode}
              className="[&_input]:text-center [&_input]:text-2xl [&_input]:font-extrabold [&_input]:tracking-[0.4em] [&_input]:tabular-nums"
            />
          </>
        ) : (
          <>
            <p className="text-muted">
              Link an email address or phone number so you can log in from any device, recover your account, and receive payout alerts.
            </p>
            <Segments
              label="Contact to link"
              options={[
                { value: 'email', label: withCheck('Email', user.emailVerified) },
                { value: 'phone', label: withCheck('Phone', user.phoneVerified) },
              ]}
              value={channel}
              onChange={enter}
            />
            {channel === 'email' ? (
              <Field
                label="Email Address"
                type="email"
                autoComplete="email"
                placeholder="you@example.com"
                value={email}
                onChange={setEmail}
                hint={email.trim().toLowerCase() === user.email && status(user.emailVerified)}
              />
            ) : (
              <PhoneField
                label="Phone Number"
                placeholder="800 000 0000"
                value={phone}
                onChange={setPhone}
                hint={phoneNumber === user.phoneNumber && status(user.phoneVerified)}
              />
            )}
            {currentPassword !== undefined && (
              <PasswordField label="Current password" autoFocus value={currentPassword} onChange={setCurrentPassword} />
            )}
          </>
        )}
        <ErrorBox>{error}</ErrorBox>
        <div className="mt-1 flex flex-wrap gap-2 *:grow *:px-4">
          {destination ? <Button onClick={() => enter(channel)}>← Change {channel}</Button> : <Button onClick={onClose}>Later</Button>}
          <Button type="submit" variant="accent" loading={isBusy} disabled={destination !== '' && code.length < CODE_LENGTH}>
            {destination ? 'Verify & Link' : 'Send OTP Code'}
          </Button>
        </div>
      </form>
    </Dialog>
  );
}
