/*
 * Creates the first wallet PIN in three screens: choose, repeat, and save the recovery code. One
 * pad serves the first two, with isConfirming selecting which value it edits and what a complete
 * entry does. A complete first entry moves on after a short delay, and a matching repeat is sent
 * to the server. Once a recovery code arrives, it takes over the screen until the user continues,
 * which sends the tip.
 */
import { useRef, useState } from 'react';
import { Button, PinPad, useBackGesture } from '#/client/kit/index.ts';
import { ApiFailure } from '#/services/api/readData.ts';
import { failureText, notify } from '#/services/lib/index.ts';
import { isOutcomeUnknown } from '#/services/state/unconfirmedPayments.ts';
import { walletService } from '#/services/walletService.ts';
import { RecoveryCodeBox } from './RecoveryCodeBox.tsx';
import { StepHeading } from './StepHeading.tsx';
import type { TipFlow } from './useTip.ts';

/** Long enough to see the sixth dot fill. */
const CONFIRM_DELAY_MS = 180;

/**
 * Refusals that show the wallet already has a PIN, so this step has nothing left to create.
 */
const PIN_EXISTS = ['CURRENT_PIN_REQUIRED', 'INVALID_CURRENT_PIN'];

export function PinSetupStep({ flow }: { flow: TipFlow }) {
  const [isConfirming, setConfirming] = useState(false);
  const [firstPin, setFirstPin] = useState('');
  const [confirmation, setConfirmation] = useState('');
  const [error, setError] = useState<string | null>(null);
  const [recoveryCode, setRecoveryCode] = useState('');
  // A PIN whose response was lost may be set, with its recovery code unseen. As the current PIN it gets a new code issued.
  const [unconfirmedPin, setUnconfirmedPin] = useState<string>();

  // Kept in a ref so that change can cancel the pending switch without causing a render.
  const advance = useRef<ReturnType<typeof setTimeout>>(undefined);

  const confirmSoon = () => {
    advance.current = setTimeout(() => setConfirming(true), CONFIRM_DELAY_MS);
  };

  const change = (next: string) => {
    // Deleting a digit during the delay must not confirm an incomplete PIN.
    clearTimeout(advance.current);
    setError(null);
    (isConfirming ? setConfirmation : setFirstPin)(next);
  };

  // Leaves firstPin as entered; the failure path in create clears it separately.
  const enterAgain = () => {
    setConfirming(false);
    setConfirmation('');
    setError(null);
  };
  const goBack = isConfirming ? enterAgain : () => flow.setStep('amount_and_info');
  // The gesture does the same as the button below the pad. It is off during a request and while
  // the recovery code is shown, so that the code cannot be left by accident.
  useBackGesture(!flow.isBusy && !recoveryCode, goBack);

  function create(repeated: string) {
    // The pad hands over the completed value. On a mismatch only the repeat is cleared, so the
    // user stays on the second screen and the first entry stands.
    if (repeated !== firstPin) {
      setConfirmation('');
      return setError('PINs do not match. Please re-enter.');
    }
    flow.whileBusy(
      walletService.setupPin(firstPin, repeated, unconfirmedPin).then(
        (result) => {
          setRecoveryCode(result.recoveryCode);
          flow.pinChanged('pin_setup');
          notify('Wallet PIN created', 'gold');
        },
        (failure) => {
          // The PIN was created on another device meanwhile.
          if (failure instanceof ApiFailure && PIN_EXISTS.includes(failure.code ?? '')) return flow.pinChanged('pin');
          // The earliest unconfirmed PIN is kept. If A is lost and then B is lost too, the third
          // attempt still sends A as the current PIN.
          if (isOutcomeUnknown(failure)) setUnconfirmedPin((earlier) => earlier ?? firstPin);
          // Must run before setError below, because enterAgain clears the error and would wipe the
          // message.
          enterAgain();
          setFirstPin('');
          setError(failureText(failure, 'Failed to configure PIN.'));
        },
      ),
    );
  }

  // Continuing sends the tip at once and passes no PIN, unlike the PIN step, which hands over the
  // entered digits.
  if (recoveryCode) {
    return (
      <div className="flex flex-col gap-5">
        <StepHeading title="SAVE YOUR RECOVERY CODE">
          This is your single-use recovery code. If you ever forget your Wallet PIN, you will need this code to reset it.
        </StepHeading>
        <RecoveryCodeBox title="Single-Use In-App Recovery Code" code={recoveryCode} />
        <p className="text-center text-sm text-balance text-soft">
          Write this code down or store it in a password manager. It will not be shown again.
        </p>
        <Button variant="accent" size="large" fullWidth loading={flow.isBusy} onClick={() => flow.send('Authorization required.')}>
          I Have Saved My Code • Continue
        </Button>
      </div>
    );
  }

  return (
    <>
      <StepHeading title={isConfirming ? 'CONFIRM YOUR WALLET PIN' : 'CREATE 6-DIGIT WALLET PIN'} />
      <PinPad
        label={
          isConfirming
            ? 'Enter your 6-digit PIN again to confirm.'
            : 'Choose a 6-digit numeric PIN to protect your wallet and authorize transfers.'
        }
        value={isConfirming ? confirmation : firstPin}
        onChange={change}
        onClear={() => change('')}
        onComplete={isConfirming ? create : confirmSoon}
        error={error}
        disabled={flow.isBusy}
        className="mt-1 [&>legend]:min-h-9"
      />
      <div className="mt-3 flex justify-center">
        <Button variant="quiet" disabled={flow.isBusy} onClick={goBack}>
          {isConfirming ? 'Back to enter PIN' : 'Cancel & Return'}
        </Button>
      </div>
    </>
  );
}
