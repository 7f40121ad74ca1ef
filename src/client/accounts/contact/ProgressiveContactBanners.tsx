/*
 * Asks for one missing contact detail in a sheet and saves it through `authService.updateContact`.
 * `EmailForm` and `PhoneForm` hold the typed value and supply the save call, while `ContactForm`
 * runs the submission for both and hands the error text back to the field through its render
 * function. A successful save travels up through `onSaved` and becomes `onClose(true)`; dismissing
 * the sheet becomes `onClose(false)`.
 */
import { type FormEvent, type ReactNode, useState } from 'react';
import { PhoneField } from '#/client/common/PhoneField.tsx';
import { Button, Field, Sheet } from '#/client/kit/index.ts';
import type { AccountResult } from '#/services/auth/accountCalls.ts';
import { authService } from '#/services/auth/authService.ts';
import { composeAfricanPhoneNumber } from '#/services/auth/callingCodes.ts';
import { failureText } from '#/services/lib/index.ts';

interface ContactFormProps {
  text: string;
  isFilled: boolean;
  save(): Promise<AccountResult>;
  /**
   * Shown when a failed result carries no error text, and handed to `failureText` when `save`
   * throws.
   */
  failure: string;
  /** Called on success, even if the sheet was closed before the response arrived. */
  onSaved(): void;
  /** Renders the field, given the error of the last attempt. */
  children(error: string): ReactNode;
}

function ContactForm({ text, isFilled, save, failure, onSaved, children }: ContactFormProps) {
  const [isBusy, setIsBusy] = useState(false);
  const [error, setError] = useState('');
  // A save can fail in two ways, by resolving with `success: false` or by rejecting, and both end
  // up in `error`. The typed value lives in the parent form, so it is still there for another
  // attempt.
  const send = async (event: FormEvent) => {
    event.preventDefault();
    // Pressing Enter can submit while a save is running, so the guard is repeated here and does
    // not rest on the button's state alone.
    if (isBusy || !isFilled) return;
    setIsBusy(true);
    setError('');
    try {
      const result = await save();
      if (result.success) onSaved();
      else setError(result.error || failure);
    } catch (problem) {
      setError(failureText(problem, failure));
    }
    // Reached after success and after both kinds of failure, because the catch block does not
    // rethrow. Without it the form would stay locked by the `isBusy` guard.
    setIsBusy(false);
  };
  return (
    <form onSubmit={send} className="flex flex-col gap-5">
      <p className="text-pretty text-soft">{text}</p>
      {children(error)}
      <Button type="submit" variant="accent" size="large" fullWidth loading={isBusy} disabled={!isFilled}>
        Let's go!
      </Button>
    </form>
  );
}

function EmailForm({ onSaved }: Pick<ContactFormProps, 'onSaved'>) {
  const [email, setEmail] = useState('');
  return (
    <ContactForm
      text="Enter your email to complete your account setup"
      isFilled={email.trim() !== ''}
      save={() => authService.updateContact({ email: email.trim() })}
      failure="Could not save your email. Please try again."
      onSaved={onSaved}
    >
      {(error) => (
        <Field
          label="Email"
          labelHidden
          type="email"
          inputMode="email"
          autoComplete="email"
          required
          placeholder="you@example.com"
          value={email}
          onChange={setEmail}
          error={error}
        />
      )}
    </ContactForm>
  );
}

function PhoneForm({ onSaved }: Pick<ContactFormProps, 'onSaved'>) {
  // The calling code and the number are kept apart while typing and joined only on save. Only
  // `number` decides whether the form is filled, since the code starts out as '+234'.
  const [phone, setPhone] = useState({ callingCode: '+234', number: '' });
  return (
    <ContactForm
      text="Enter your phone number to complete your account setup"
      isFilled={phone.number.trim() !== ''}
      save={() => authService.updateContact({ phoneNumber: composeAfricanPhoneNumber(phone.number, phone.callingCode) })}
      failure="Could not save your phone number. Please try again."
      onSaved={onSaved}
    >
      {(error) => <PhoneField label="Phone number" labelHidden required value={phone} onChange={setPhone} error={error} />}
    </ContactForm>
  );
}

interface ProgressiveContactBannersProps {
  activeType?: 'email' | 'phone' | null;
  /**
   * `completed` is true after a successful save and false when the sheet is dismissed.
   */
  onClose(completed: boolean): void;
}

/** Asks for an e-mail address or phone number that was left out at sign-up. It is saved without verification. */
export default function ProgressiveContactBanners({ activeType, onClose }: ProgressiveContactBannersProps) {
  // Shared by both sheets. They stay in the tree and differ in `open`, so a null or missing
  // `activeType` closes both.
  const sheet = { title: 'Hey there!', closeLabel: 'Close banner', glow: true, onClose: () => onClose(false) };
  return (
    <>
      <Sheet {...sheet} open={activeType === 'email'}>
        <EmailForm onSaved={() => onClose(true)} />
      </Sheet>
      <Sheet {...sheet} open={activeType === 'phone'}>
        <PhoneForm onSaved={() => onClose(true)} />
      </Sheet>
    </>
  );
}
