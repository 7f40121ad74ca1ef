import { ShieldCheck } from 'lucide-react';
import { type SubmitEvent, useEffect, useState } from 'react';
import { Button, Dialog, ErrorBox, Field, RadioList } from '#/client/kit/index.ts';
import { StaleResponse, whileCurrent } from '#/services/accountScope.ts';
import { ApiFailure } from '#/services/api/readData.ts';
import { useAuthState } from '#/services/auth/index.ts';
import { failureText, storedText } from '#/services/lib/index.ts';
import { showContactPrompt } from '#/services/state/onboarding.ts';
import type { TipTarget } from '#/services/state/tip.ts';
import type { PaymentProvider } from '#/shared/wire/wallet.ts';
import { updateWallet } from '../deposits.ts';
import { NairaSign } from '../NairaSign.tsx';
import { forgetPayment, leaveForPayment } from '../openPayment.ts';
import { MINIMUM_NAIRA, PROVIDERS, requestCheckout } from './checkout.ts';

const NOTES = Object.values(PROVIDERS).flatMap(({ note }) => note ?? []);

/** The provider of the last payment. An installation may have set up only one. */
const lastProvider = storedText('kelumi_payment_provider');

interface FundingDialogProps {
  open: boolean;
  onClose(): void;
  /** The tip that needs the money. The user comes back to it. */
  tip?: TipTarget;
  neededNaira?: number;
}

/** Stays mounted while closed, so that the form keeps its values. */
export function FundingDialog({ open, onClose, tip, neededNaira = 0 }: FundingDialogProps) {
  const [provider, setProvider] = useState<PaymentProvider>(() => (lastProvider.read() === 'flutterwave' ? 'flutterwave' : 'paystack'));
  const [amount, setAmount] = useState(() => String(Math.max(1000, neededNaira)));
  const [error, setError] = useState<string | null>(null);
  const [isStarting, setStarting] = useState(false);
  const { name } = PROVIDERS[provider];
  const email = useAuthState().user?.email;

  // The user has added the address that was missing.
  useEffect(() => {
    if (email) setError(null);
  }, [email]);

  // Going back from the payment page can restore this page as it was left, with the form disabled and the old balance.
  useEffect(() => {
    const unlock = ({ persisted }: PageTransitionEvent) => {
      if (!persisted) return;
      setStarting(false);
      forgetPayment();
      updateWallet();
    };
    window.addEventListener('pageshow', unlock);
    return () => window.removeEventListener('pageshow', unlock);
  }, []);

  function submit(event: SubmitEvent) {
    event.preventDefault();
    if (isStarting) return;
    setError(null);
    setStarting(true);
    whileCurrent(requestCheckout(provider, amount))
      .then((url) => {
        lastProvider.write(provider);
        leaveForPayment(url, tip);
      })
      .catch((failure) => {
        setStarting(false);
        if (failure instanceof StaleResponse) return;
        const code = failure instanceof ApiFailure && failure.code;
        if (code === 'EMAIL_REQUIRED') showContactPrompt('email');
        if (code === 'FUNDING_UNAVAILABLE') setProvider(provider === 'paystack' ? 'flutterwave' : 'paystack');
        setError(failureText(failure, 'Could not start wallet funding. Your balance has not been changed.'));
      });
  }

  const close = () => {
    setError(null);
    onClose();
  };

  return (
    <Dialog
      open={open}
      onClose={close}
      dismissible={!isStarting}
      closeDisabled={isStarting}
      closeLabel="Close funding dialog"
      title="Fund Kelumi Wallet"
      size="wide"
    >
      <p className="-mt-1 text-sm text-muted">Choose a secure payment provider</p>
      <form noValidate onSubmit={submit} className="mt-5 flex flex-col gap-4">
        <ErrorBox>{error}</ErrorBox>
        <RadioList
          label="Payment provider"
          showLabel
          options={(Object.keys(PROVIDERS) as PaymentProvider[]).map((id) => ({
            value: id,
            label: PROVIDERS[id].label,
            disabled: isStarting,
          }))}
          value={provider}
          onChange={setProvider}
        />
        <Field
          label="Amount (NGN)"
          type="number"
          inputMode="numeric"
          min={MINIMUM_NAIRA}
          step={1}
          required
          disabled={isStarting}
          value={amount}
          onChange={setAmount}
          start={<NairaSign />}
        />
        <p className="flex gap-2.5 text-xs text-muted">
          <ShieldCheck aria-hidden size={16} className="shrink-0 text-green" />
          <span>
            You will complete payment with {name}. {NOTES.join(' ')} Kelumi credits your wallet only after the server verifies the provider
            transaction. Starting checkout does not add money to your balance.
          </span>
        </p>
        <Button type="submit" variant="accent" size="large" fullWidth loading={isStarting}>
          {isStarting ? 'Opening secure checkout…' : `Continue to ${name}`}
        </Button>
      </form>
    </Dialog>
  );
}
