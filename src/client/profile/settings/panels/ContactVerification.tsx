/*
 * Lets the user confirm an email address or phone number with a one-time code. Each channel has a
 * form that sends a code to what is typed; once one is sent, a third form appears to check it. All
 * of them share one store, which records where the last code went, so a new send on either channel
 * replaces the earlier one. If the server wants the current password first, the send stops, a
 * password input appears and the user submits again.
 */
import { type ReactNode, useEffect } from 'react';
import { PanelBlock } from '#/client/common/PanelBlock.tsx';
import { PhoneField } from '#/client/common/PhoneField.tsx';
import { announce, panelStore } from '#/client/common/settingsPanel.ts';
import { Button, CodeField, cx, Field, PasswordField, Tag } from '#/client/kit/index.ts';
import { whileCurrent } from '#/services/accountScope.ts';
import { splitPhoneNumber } from '#/services/auth/callingCodes.ts';
import { authService, composeAfricanPhoneNumber, useAuthState } from '#/services/auth/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { type ContactChannel, needsCurrentPassword, sendContactCode } from '../../contactCodes.ts';
import { submitTask, useTaskButton } from './security.ts';

interface ContactState {
  /** Undefined until edited, so that the inputs follow the account. */
  email?: string;
  /**
   * Holds the number and its calling code apart, as the phone input edits them; they are joined
   * when the destination is built.
   */
  phone?: ReturnType<typeof splitPhoneNumber>;
  /** Where the last code went. */
  awaited?: { channel: ContactChannel; destination: string };
  code: string;
  /** Undefined until the server asks for it before it replaces a verified address. */
  password?: string;
}

const contact = panelStore<ContactState>({ code: '' });

const sendCode = (channel: ContactChannel, destination: string) =>
  submitTask(channel, `Failed to send ${channel} OTP.`, async () => {
    // Read at submit time, so a retry picks up what was typed after the password input appeared.
    const { password } = contact.get();
    try {
      const sent = await whileCurrent(sendContactCode(channel, destination, password));
      // Empties the code input, because digits typed for an earlier message do not belong to this
      // one, and removes the password input.
      contact.set({ awaited: { channel, destination }, code: '', password: undefined });
      announce(sent.message || `Verification OTP sent to your ${channel}!`);
    } catch (error) {
      // Undefined means the user has not been asked yet, so the first such error opens the input
      // instead of being reported. On a retry the password is a string, even if empty, and the
      // same error is thrown on as a failure.
      if (!needsCurrentPassword(error) || password !== undefined) throw error;
      contact.set({ password: '' });
    }
  });

/**
 * Needs no arguments since it reads everything from the store, so one handler serves every render.
 */
const verifyCode = submitTask('code', 'Invalid OTP code.', async () => {
  const { awaited, code } = contact.get();
  if (!awaited) return;
  // Checks the destination the code was sent to, not the current input, which the user may have
  // edited since.
  await whileCurrent(authService.verifyOtp({ ...awaited, code }));
  // Drops the typed address and number as well, so both inputs follow the account again.
  contact.reset();
  announce(`${awaited.channel === 'email' ? 'Email' : 'Phone'} verified successfully! 🛡️`);
});

interface ContactFormProps {
  channel: ContactChannel;
  destination: string;
  /** The account's address or number, if it has one. */
  stored?: string | null;
  isVerified?: boolean;
  children: ReactNode;
}

/**
 * The channel doubles as the task name for both the submit and the button, which keeps the email
 * and phone buttons apart. An empty destination is passed to the button as not ready.
 */
function ContactForm({ channel, destination, stored, isVerified, children }: ContactFormProps) {
  const taskButton = useTaskButton();
  return (
    <form noValidate onSubmit={sendCode(channel, destination)} className="relative grid grid-cols-1 gap-2">
      {children}
      {stored && (
        <span className={cx('absolute top-0 right-0 text-sm font-semibold', isVerified ? 'text-green' : 'text-amber')}>
          {isVerified ? '✓ Verified' : 'Unverified'}
        </span>
      )}
      <Button size="small" className="justify-self-end" {...taskButton(channel, destination !== '')}>
        {isVerified && destination === stored ? 'Updated' : 'Send OTP'}
      </Button>
    </form>
  );
}

export function ContactVerification() {
  const { user } = useAuthState();
  const state = useStore(contact, (current) => current);
  const taskButton = useTaskButton();
  // The code survives leaving the panel, but the password must not wait there for the device's next user.
  useEffect(() => () => contact.set({ password: undefined }), []);
  // Uses ?? rather than ||, so an input the user has emptied stays empty instead of jumping back
  // to the account's address.
  const email = state.email ?? user?.email ?? '';
  const phone = state.phone ?? splitPhoneNumber(user?.phoneNumber);
  // Shown as soon as one of the two channels is verified, not both.
  const badge = <Tag variant="success">Verified</Tag>;
  return (
    <PanelBlock title="Email & Phone Verification" aside={(user?.emailVerified || user?.phoneVerified) && badge}>
      <ContactForm channel="email" destination={email.trim()} stored={user?.email} isVerified={user?.emailVerified}>
        <Field
          label="Email Address"
          type="email"
          autoComplete="email"
          placeholder="Add recovery email..."
          value={email}
          onChange={(text) => contact.set({ email: text })}
        />
        {state.password !== undefined && (
          <PasswordField
            label="Confirm with your password"
            autoFocus
            value={state.password}
            onChange={(text) => contact.set({ password: text })}
          />
        )}
      </ContactForm>
      <ContactForm
        channel="phone"
        destination={composeAfricanPhoneNumber(phone.number, phone.callingCode)}
        stored={user?.phoneNumber}
        isVerified={user?.phoneVerified}
      >
        <PhoneField label="Phone Number" placeholder="800 000 0000" value={phone} onChange={(next) => contact.set({ phone: next })} />
      </ContactForm>
      {state.awaited && (
        <form onSubmit={verifyCode} className="grid grid-cols-1 gap-3 rounded-media bg-amber/10 p-3">
          <CodeField
            label="Verification code"
            hint={`Sent to ${state.awaited.destination}`}
            placeholder="Enter 6-digit OTP"
            autoFocus
            value={state.code}
            onChange={(code) => contact.set({ code })}
          />
          <Button variant="accent" {...taskButton('code', state.code.length === 6)}>
            Verify OTP
          </Button>
        </form>
      )}
    </PanelBlock>
  );
}
