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
  phone?: ReturnType<typeof splitPhoneNumber>;
  /** Where the last code went. */
  awaited?: { channel: ContactChannel; destination: string };
  code: string;
  /** The form whose request the server refused for want of the account's password. */
  passwordFor?: ContactChannel | 'code';
  password: string;
}

const contact = panelStore<ContactState>({ code: '', password: '' });

/** Runs a request with the password, if its form has asked for one. Returns undefined if the form has to ask first. */
async function withPassword<Result>(form: ContactState['passwordFor'], send: (password?: string) => Promise<Result>) {
  try {
    const result = await whileCurrent(send(contact.get().password || undefined));
    contact.set({ passwordFor: undefined });
    return result;
  } catch (error) {
    if (!needsCurrentPassword(error) || contact.get().passwordFor === form) throw error;
    contact.set({ passwordFor: form });
    return undefined;
  }
}

const sendCode = (channel: ContactChannel, destination: string) =>
  submitTask(channel, `Failed to send ${channel} OTP.`, async () => {
    const sent = await withPassword(channel, (password) => sendContactCode(channel, destination, password));
    if (!sent) return;
    contact.set({ awaited: { channel, destination }, code: '' });
    announce(sent.message || `Verification OTP sent to your ${channel}!`);
  });

const verifyCode = submitTask('code', 'Invalid OTP code.', async () => {
  const { awaited, code } = contact.get();
  if (!awaited) return;
  if (!(await withPassword('code', (currentPassword) => authService.verifyOtp({ ...awaited, code, currentPassword })))) return;
  contact.reset();
  announce(`${awaited.channel === 'email' ? 'Email' : 'Phone'} verified successfully! 🛡️`);
});

function PasswordPrompt({ form }: { form: ContactState['passwordFor'] }) {
  const { passwordFor, password } = useStore(contact, (state) => state);
  if (passwordFor !== form) return null;
  return (
    <PasswordField label="Confirm with your password" autoFocus value={password} onChange={(text) => contact.set({ password: text })} />
  );
}

interface ContactFormProps {
  channel: ContactChannel;
  destination: string;
  /** The account's address or number, if it has one. */
  stored?: string | null;
  isVerified?: boolean;
  children: ReactNode;
}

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
      <PasswordPrompt form={channel} />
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
  useEffect(() => () => contact.set({ password: '' }), []);
  const email = state.email ?? user?.email ?? '';
  const phone = state.phone ?? splitPhoneNumber(user?.phoneNumber);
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
          <PasswordPrompt form="code" />
          <Button variant="accent" {...taskButton('code', state.code.length === 6)}>
            Verify OTP
          </Button>
        </form>
      )}
    </PanelBlock>
  );
}
