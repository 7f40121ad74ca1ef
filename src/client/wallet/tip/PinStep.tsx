/*
 * Asks for the wallet PIN and sends the tip as soon as the last digit is entered, with no separate
 * submit button. The digits live here, while errors and the lock come from the flow.
 */
import { useState } from 'react';
import { Button, PinPad, useBackGesture } from '#/client/kit/index.ts';
import { formatNaira } from '#/services/lib/index.ts';
import { StepHeading } from './StepHeading.tsx';
import type { TipFlow } from './useTip.ts';

export function PinStep({ flow }: { flow: TipFlow }) {
  // A pinError is shown ahead of the lockMessage, but a lock disables the pad whichever text is
  // visible.
  const { amount, isBusy, pinError, lockMessage } = flow;
  const [pin, setPin] = useState('');
  const change = (next: string) => {
    setPin(next);
    flow.clearPinError();
  };
  const submit = async (entered: string) => {
    // The digits stay until the request settles and are then cleared, so another try starts empty.
    await flow.send('Invalid Wallet PIN.', entered);
    setPin('');
  };
  const changeAmount = () => flow.setStep('amount_and_info');
  // Stays registered during a request but does nothing then, so a back gesture cannot leave the
  // step midway.
  useBackGesture(true, () => !isBusy && changeAmount());
  return (
    <>
      <StepHeading title="WALLET PIN AUTHORIZATION" />
      <PinPad
        label={`Enter your 6-digit Wallet PIN to authorize ${formatNaira(amount)} transfer.`}
        value={pin}
        onChange={change}
        onClear={() => change('')}
        onComplete={submit}
        error={pinError ?? lockMessage}
        disabled={isBusy || lockMessage !== undefined}
        className="mt-1"
      />
      <div className="mx-auto mt-3 flex max-w-80 justify-between">
        <Button variant="quiet" disabled={isBusy} onClick={() => flow.setStep('pin_recovery')}>
          Forgot PIN?
        </Button>
        <Button variant="quiet" disabled={isBusy} onClick={changeAmount}>
          Change Amount
        </Button>
      </div>
    </>
  );
}
