/*
 * Resets a forgotten wallet PIN with a saved recovery code and then shows the replacement code.
 * The form is validated locally and sent through the flow's busy state, and a successful reply
 * swaps the form for the new code. A reply that gets lost is remembered through the PIN it tried
 * to set, which gives the next attempt a second way to obtain a code.
 */
import { type SubmitEvent, useState } from 'react';
import { Button, CodeField, ErrorBox, Field, useBackGesture } from '#/client/kit/index.ts';
import { ApiFailure } from '#/services/api/readData.ts';
import { failureText, notify } from '#/services/lib/index.ts';
import { isOutcomeUnknown } from '#/services/state/unconfirmedPayments.ts';
import { walletService } from '#/services/walletService.ts';
import { RecoveryCodeBox } from './RecoveryCodeBox.tsx';
import { StepHeading } from './StepHeading.tsx';
import type { TipFlow } from './useTip.ts';

const PIN_LENGTH = 6;

/**
 * Defined outside the step so that its identity is stable; created during render, it would remount
 * on each keystroke and the input would lose focus.
 */
const NewPinField = (props: { label: string; value: string; onChange(value: string): void }) => (
  <CodeField {...props} type="password" autoComplete="off" placeholder="******" className="min-w-0" />
);

export function PinRecoveryStep({ flow }: { flow: TipFlow }) {
  const [code, setCode] = useState('');
  const [pin, setPin] = useState('');
  const [confirmation, setConfirmation] = useState('');
  const [error, setError] = useState<string | null>(null);
  const [newCode, setNewCode] = useState('');
  // A reset whose response was lost may have used up the code. As the current PIN, the one it set gets a new code issued.
  const [unconfirmedPin, setUnconfirmedPin] = useState<string>();

  const goBack = () => flow.setStep('pin');
  // Going back is blocked during a request and while the new code is on screen, where a stray
  // gesture would discard it.
  useBackGesture(!flow.isBusy && !newCode, goBack);

  // Resolves to the replacement code by one of two routes. The normal one spends the recovery
  // code. If an earlier reset went unconfirmed and the server now calls the code invalid, that
  // reset may have succeeded, so setupPin is tried with the earlier PIN as the current one.
  const requestNewCode = (): Promise<string> =>
    walletService.recoverWithInAppCode(code.trim(), pin, confirmation).then(
      ({ newRecoveryCode }) => newRecoveryCode,
      (refusal) => {
        // Any other refusal is passed on unchanged, as is an invalid code without an unconfirmed
        // reset before it.
        if (!unconfirmedPin || !(refusal instanceof ApiFailure) || refusal.code !== 'INVALID_RECOVERY_CODE') throw refusal;
        return walletService.setupPin(pin, confirmation, unconfirmedPin).then(
          ({ recoveryCode }) => recoveryCode,
          (failure) => {
            // Still undecided, so this failure goes on to reset, which tells the user that the
            // outcome is unknown.
            if (isOutcomeUnknown(failure)) throw failure;
            // A definite refusal means the remembered PIN is of no use. The first refusal is
            // thrown instead of this one, because the user entered a recovery code and no current
            // PIN.
            setUnconfirmedPin(undefined);
            throw refusal;
          },
        );
      },
    );

  function reset(event: SubmitEvent) {
    event.preventDefault();
    // Submitting with the Enter key can reach this handler during a request, and a second reset
    // must not start.
    if (flow.isBusy) return;
    if (!code.trim()) return setError('Enter your single-use recovery code.');
    if (pin.length !== PIN_LENGTH || confirmation.length !== PIN_LENGTH) return setError('New PIN must be exactly 6 digits.');
    if (pin !== confirmation) return setError('New PINs do not match.');
    setError(null);
    flow.whileBusy(
      requestNewCode().then(
        (newRecoveryCode) => {
          setNewCode(newRecoveryCode);
          flow.pinChanged('pin_recovery');
          notify('Wallet PIN reset successfully', 'gold');
        },
        (failure) => {
          // Only a definite failure is reported as a failed reset; an unknown outcome invites
          // another try.
          if (!isOutcomeUnknown(failure)) return setError(failureText(failure, 'PIN reset failed. Verify recovery code.'));
          setUnconfirmedPin(pin);
          setError('We could not confirm the reset. Try again to get your new recovery code.');
        },
      ),
    );
  }

  // The code is held only in this component's state, and leaving the step unmounts it, so the user
  // moves on with an explicit button.
  if (newCode) {
    return (
      <div className="flex flex-col gap-5">
        <StepHeading title="NEW RECOVERY CODE ISSUED">
          Your previous recovery code was used and invalidated. Save your new replacement code safely.
        </StepHeading>
        <RecoveryCodeBox title="New Single-Use Recovery Code" code={newCode} />
        <Button variant="accent" size="large" fullWidth onClick={() => flow.setStep('pin')}>
          Continue to Authorize Tip
        </Button>
      </div>
    );
  }

  return (
    <form noValidate onSubmit={reset} className="flex flex-col gap-4">
      <StepHeading title="IN-APP PIN RECOVERY">Enter your saved recovery code and choose a new 6-digit Wallet PIN.</StepHeading>
      <ErrorBox>{error}</ErrorBox>
      <Field
        label="Recovery Code"
        placeholder="KELUMI-XXXX-XXXX-XXXX"
        autoComplete="off"
        autoCapitalize="characters"
        spellCheck={false}
        value={code}
        onChange={(text) => setCode(text.toUpperCase())}
        className="[&_input]:text-center [&_input]:font-mono [&_input]:tracking-wider"
      />
      <div className="grid grid-cols-2 gap-3 large-text:grid-cols-1">
        <NewPinField label="New 6-Digit PIN" value={pin} onChange={setPin} />
        <NewPinField label="Confirm New PIN" value={confirmation} onChange={setConfirmation} />
      </div>
      <Button type="submit" variant="accent" size="large" fullWidth loading={flow.isBusy} className="mt-1">
        Reset PIN with Recovery Code
      </Button>
      <Button variant="quiet" disabled={flow.isBusy} onClick={goBack} className="-mt-1 self-center">
        Back to PIN authorization
      </Button>
    </form>
  );
}
