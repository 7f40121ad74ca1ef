import { useState } from 'react';
import { throwConfetti } from '#/client/common/confetti.ts';
import { StaleResponse, whileCurrent } from '#/services/accountScope.ts';
import { ApiFailure } from '#/services/api/readData.ts';
import { failureText, formatNaira, notify, type ToastKind, usePoll, useStore } from '#/services/lib/index.ts';
import { newTipReference } from '#/services/paymentReference.ts';
import type { TipTarget } from '#/services/state/tip.ts';
import { tipSucceeded } from '#/services/state/tipSucceeded.ts';
import { isOutcomeUnknown, useUnconfirmedPayment } from '#/services/state/unconfirmedPayments.ts';
import { loadWallet, wallet } from '#/services/state/wallet.ts';
import { walletService } from '#/services/walletService.ts';
import { lockedText, PIN_NOW_LOCKED, TIPS_LOCKED } from '#/shared/transferErrors.ts';
import { useAwaitedDeposit, useFreshWallet } from '../deposits.ts';
import { creatorNames } from './creatorNames.ts';
import { EarlierTipCharged, type SentTip, sendTipOnce, tipSubject } from './sendTipOnce.ts';
import { wholeNaira } from './wholeNaira.ts';

export const PRESET_AMOUNTS = [50, 100, 150, 200, 500];

type TipStep = 'amount_and_info' | 'pin_setup' | 'pin' | 'pin_recovery' | 'success';

interface PinState {
  hasPin: boolean;
  /** Why the keypad is disabled, while the wallet is locked. */
  lockMessage?: string;
}

/** How soon the keypad notices that a lock has ended. */
const PIN_CHECK_MS = 10_000;

const CONFETTI_COLOURS = ['#FFAE00', '#FF5E00', '#FF8800', '#FFFFFF', '#71717A', '#D4D4D8'];

const UNCONFIRMED = 'We could not confirm this tip. Enter your PIN to try again: you will not be charged twice.';

/** Each toast replaces the last, so that they do not pile up over the sheet. */
const announce = (text: string, kind: ToastKind) => notify(text, kind, { subject: 'tip' });

export type TipFlow = ReturnType<typeof useTip>;

/** The state and actions of one opening of the tip sheet. */
export function useTip(target: TipTarget) {
  const { creator } = target;
  const subject = tipSubject(target);
  const unconfirmed = useUnconfirmedPayment(subject);
  const [step, setStep] = useState<TipStep>('amount_and_info');
  const [amount, setAmount] = useState(unconfirmed?.amounts.at(-1) ?? target.amount ?? 50);
  const [customText, setCustomText] = useState(PRESET_AMOUNTS.includes(amount) ? '' : String(amount));
  const [note, setNote] = useState(target.note ?? '');
  const [reference, setReference] = useState(() => unconfirmed?.reference ?? newTipReference(creator.id));
  const [pinState, setPinState] = useState<PinState>();
  const [pinError, setPinError] = useState<string | null>(null);
  const [isBusy, setBusy] = useState(false);
  const [sent, setSent] = useState<SentTip>();
  const { balance, isLoading, error } = useStore(wallet, (state) => state);
  // The server decides when the balance may be stale, or may already be lower by this very tip.
  const shortfall = isLoading || error || unconfirmed ? 0 : Math.max(0, amount - balance);
  const deposit = useAwaitedDeposit();
  const awaitedNaira = shortfall > 0 && deposit ? deposit.amount : 0;
  const missingNaira = Math.max(0, shortfall - awaitedNaira);

  useFreshWallet();

  async function checkPin() {
    // Once known, only a lock ends by itself.
    if (pinState && !pinState.lockMessage) return;
    // Without a status the PIN is asked for, and the server says if there is none.
    const status = await walletService.getPinStatus().catch(() => undefined);
    if (!status) return;
    const lockMessage = status.isLocked ? lockedText(TIPS_LOCKED, status.remainingLockSeconds) : undefined;
    // A late status must not undo what a set-up or a send has shown since.
    setPinState((current) => (current === pinState ? { hasPin: status.hasPin, lockMessage } : current));
  }
  usePoll(checkPin, PIN_CHECK_MS, { whenVisible: true });

  function finish(tip: SentTip) {
    setSent(tip);
    setStep('success');
    throwConfetti({ colors: CONFETTI_COLOURS, particleCount: 50, spread: 360, startVelocity: 30, origin: { x: 0.5, y: 0.6 } });
    if (tip.wasReported) return;
    tipSucceeded(tip.result, { ...target, creator: { ...creator, name: creatorNames(creator).name } });
    announce(`${formatNaira(tip.result.grossAmountNaira)} Support Dispatched!`, 'gold');
  }

  function fail(error: unknown, fallback: string) {
    if (error instanceof StaleResponse) return;
    const isUnknown = isOutcomeUnknown(error) && !(error instanceof EarlierTipCharged);
    const message = isUnknown ? UNCONFIRMED : failureText(error, fallback);
    const code = error instanceof ApiFailure ? error.code : undefined;
    walletService.clearSessionAuth();
    // The balance may have been spent elsewhere. The amount step then offers to add money.
    loadWallet({ quiet: true });
    const isLocked = code === 'PIN_LOCKED' || message === PIN_NOW_LOCKED;
    setPinError(isLocked ? null : message);
    setStep('pin');
    if (isLocked) setPinState({ hasPin: true, lockMessage: message });
    if (code === 'PIN_SETUP_REQUIRED') setPinState({ hasPin: false });
    if (error instanceof EarlierTipCharged) setReference(newTipReference(creator.id));
  }

  function whileBusy(request: Promise<void>) {
    setBusy(true);
    return request.finally(() => setBusy(false));
  }

  /** Without `pin`, the wallet token authorizes the tip. */
  function send(fallback: string, pin?: string) {
    // The server ignores the PIN when a token comes with it, so any six digits would pass.
    if (pin) walletService.clearSessionAuth();
    const request = whileCurrent(sendTipOnce(target, { amount, note, newReference: reference, pin }));
    return whileBusy(request.then(finish, (error) => fail(error, fallback)));
  }

  function authorize() {
    if (amount <= 0) return announce('Please specify an amount greater than zero', 'error');
    if (missingNaira > 0) return announce('Insufficient wallet balance. Top up your wallet first.', 'error');
    if (awaitedNaira > 0) return announce('Your payment is still being confirmed.', 'info');
    setPinError(null);
    if (pinState?.hasPin === false) setStep('pin_setup');
    else if (walletService.hasActiveSessionAuth()) send('Session authorization expired. Please enter PIN.');
    else setStep('pin');
  }

  // The status can arrive after the keypad has opened.
  const shownStep = step === 'pin' && pinState?.hasPin === false ? 'pin_setup' : step;

  return {
    step: shownStep,
    /** A recovery code is on screen or about to be, and a stray swipe would lose its only copy. */
    holdsRecoveryCode: shownStep === 'pin_recovery' || (shownStep === 'pin_setup' && (isBusy || pinState?.hasPin === true)),
    setStep,
    amount,
    customText,
    note,
    setNote,
    isBusy,
    pinError,
    lockMessage: pinState?.lockMessage,
    /** What the balance lacks, apart from `awaitedNaira`. */
    missingNaira,
    /** A payment that the balance needs and that is still being confirmed. */
    awaitedNaira,
    unconfirmedAmount: isBusy ? undefined : unconfirmed?.amounts.at(-1),
    sent,
    authorize,
    send,
    whileBusy,
    clearPinError: () => setPinError(null),
    /** The wallet now has a usable PIN. */
    pinChanged(nextStep: TipStep) {
      setStep(nextStep);
      setPinState({ hasPin: true });
      setPinError(null);
    },
    choosePreset(preset: number) {
      setAmount(preset);
      setCustomText('');
    },
    typeAmount(text: string) {
      const typed = text.replace(/[^\d.,]/g, '');
      setCustomText(typed);
      setAmount(wholeNaira(typed));
      setReference(newTipReference(creator.id));
    },
    /** Shows what will be sent instead of what was typed. */
    settleAmount: () => customText && setCustomText(String(amount)),
    chooseMax() {
      setAmount(balance);
      setCustomText(String(balance));
      announce('Set custom tip to maximum wallet balance', 'gold');
    },
  };
}
