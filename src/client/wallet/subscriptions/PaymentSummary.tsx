/*
 * Shows what a pass costs and carries out the purchase, or activates a test pass without payment.
 * `describe` picks the title and the action of the main button from the current state. Both
 * requests go through `run`, which marks the dialog as busy, shows failures and reloads the
 * subscriptions after a success. Plan prices are in naira and balances in kobo, so a price is
 * multiplied by 100 before the two are compared.
 */
import { CircleCheck, Lock } from 'lucide-react';
import { useState } from 'react';
import { Banner, Button, Dialog, ErrorBox, Figure, Figures, IconDisc } from '#/client/kit/index.ts';
import { StaleResponse, whileCurrent } from '#/services/accountScope.ts';
import { isNoEndpoint } from '#/services/api/lookUp.ts';
import { failureText, formatDate, formatNaira, notAvailable, notify } from '#/services/lib/index.ts';
import { openTab } from '#/services/state/navigation.ts';
import { useUnconfirmedPayment } from '#/services/state/unconfirmedPayments.ts';
import { loadWallet } from '#/services/state/wallet.ts';
import { buyPass, type PassOrder, passSubject } from './buyPass.ts';
import { type Hub, loadSubscriptions, setBalance } from './hubData.ts';
import { NotOnSaleNote } from './planSections.tsx';
import { type BillingOption, customLikePlanId, PASS_DAYS } from './plans.ts';
import { activateTestAccess } from './testActivation.ts';
import { findTheme } from './themes.ts';

const DAY_MS = 86_400_000;

const exactNaira = (kobo: number): string => formatNaira(kobo / 100, { exact: true });

/**
 * A remaining balance of exactly 0 still counts as enough. For example, a price of 2,500 naira
 * against 200,000 kobo leaves -50,000 kobo: the balance after purchase is omitted and a shortfall
 * of 500 naira is shown instead. That box is also omitted when the pass is not on sale.
 */
function PassFigures({ option, balanceKobo, isOnSale }: { option: BillingOption; balanceKobo: number; isOnSale: boolean }) {
  // React calls `Date.now` as the initialiser on mount and keeps the result, so the estimated
  // expiry does not shift when the dialog renders again.
  const [now] = useState(Date.now);
  const days = PASS_DAYS[option.cycle];
  const remainingKobo = balanceKobo - option.price * 100;
  return (
    <>
      <Figures>
        <Figure label="Access Duration">{days} Days (Prepaid)</Figure>
        <Figure label="Estimated Expiry">{formatDate(now + days * DAY_MS)}</Figure>
        <Figure label="Purchase Amount" highlight>
          {formatNaira(option.price)}
        </Figure>
        <Figure label="Current Verified Balance">{exactNaira(balanceKobo)}</Figure>
        {remainingKobo >= 0 && <Figure label="Balance After Purchase">{exactNaira(remainingKobo)}</Figure>}
      </Figures>
      {remainingKobo < 0 && isOnSale && (
        <div className="rounded-card bg-amber/10 px-4 py-3">
          <p className="flex justify-between gap-4 text-sm font-bold text-amber">
            Amount Needed (Shortfall) <span className="tabular-nums">{exactNaira(-remainingKobo)}</span>
          </p>
          <p className="mt-1 text-xs">Your available Kelumi Wallet balance is below the plan fee. Fund your wallet to complete purchase.</p>
        </div>
      )}
    </>
  );
}

/**
 * A theme id that `findTheme` does not know is shown as it is, so the line is not left blank.
 */
function TestAccess({ themeId }: { themeId: string }) {
  return (
    <div className="rounded-card bg-amber/10 px-4 py-3 text-sm">
      <p className="font-bold text-amber">Dedicated test access</p>
      <p className="mt-1">
        This activates the selected Custom Like pass for testing. No wallet funds will be deducted and no real payment will be created.
      </p>
      <p className="mt-2 font-bold text-white">Selected theme: {findTheme(themeId)?.label ?? themeId}</p>
    </div>
  );
}

interface PaymentSummaryProps {
  open: boolean;
  onClose(): void;
  order: PassOrder;
  hub: Hub;
}

/** Confirms the purchase of a pass, or its activation for a test account. Mount it for each claim. */
export function PaymentSummary({ open, onClose, order, hub }: PaymentSummaryProps) {
  const { plan, option, themeId } = order;
  // A balance that is not known counts as 0. For a priced pass that leads to the funding button,
  // unless the payment is unconfirmed or the hub is unavailable.
  const { balanceKobo = 0, update } = hub;
  const [isRunning, setRunning] = useState(false);
  const [error, setError] = useState<string | null>(null);
  // The message of a successful test activation. Once set, it turns the main button into "Done",
  // and nothing here clears it, which is why a new claim needs a new mount.
  const [activation, setActivation] = useState<string | null>(null);
  // Both conditions are needed: in test mode, any other plan still goes through the normal
  // payment.
  const isTest = hub.isTestMode && plan.id === 'custom_like';
  // An unconfirmed purchase may itself be why the balance is too low.
  const isUnconfirmed = useUnconfirmedPayment(passSubject(plan)) !== undefined;
  // Nobody is sent to fund the wallet for a pass that is not on sale.
  const canPay = isUnconfirmed || hub.isUnavailable || balanceKobo >= option.price * 100;

  // Shared by payment and activation. The failure handler is passed to the same `then` as the
  // success handler, so it deals with a rejected request and not with an error thrown by
  // `onSuccess`.
  async function run<Result>(request: Promise<Result>, onSuccess: (result: Result) => void, fallback: string) {
    setRunning(true);
    setError(null);
    await whileCurrent(request).then(
      (result) => {
        // The caller's step comes first, so a balance it stores is in place before the
        // subscriptions are reloaded.
        onSuccess(result);
        loadSubscriptions(update);
      },
      (failure) => {
        // A missing endpoint is no failed payment, so the dialog closes and a general notice
        // appears instead of `fallback`. A `StaleResponse` is dropped without a message, and what
        // remains becomes the error text.
        if (isNoEndpoint(failure)) {
          onClose();
          notAvailable();
        } else if (!(failure instanceof StaleResponse)) setError(failureText(failure, fallback));
      },
    );
    // Reached after a failed request too, because the handler above turns the rejection into a
    // normal completion. Otherwise the buttons would stay disabled after an error.
    setRunning(false);
  }

  const pay = () =>
    run(
      buyPass(order),
      (availableKobo) => {
        // The purchase itself returns the available balance, so the hub can show it without
        // waiting for `loadWallet`, which refreshes the separate wallet state.
        setBalance(update, availableKobo);
        loadWallet();
        onClose();
        notify(`${plan.name} (${option.label}) is now active on your account.`);
      },
      'Subscription purchase could not be completed. Please check your wallet balance and try again.',
    );

  const activate = () =>
    run(
      activateTestAccess(themeId, customLikePlanId(option)),
      (message) => {
        // Unlike `pay`, this leaves the dialog open, so that the returned message can be read in
        // the banner.
        setActivation(message);
        notify('Custom Like activation verified successfully.');
      },
      'Could not activate Custom Like test access.',
    );

  const fund = () => {
    onClose();
    openTab('wallet');
  };

  // The order of the checks matters. A finished activation comes first, or the test branch would
  // offer to activate again. The test branch precedes the balance check, because a test pass needs
  // no funds.
  function describe() {
    if (activation) return { title: 'Custom Like Activated', label: 'Done', onClick: onClose };
    if (isTest) {
      return {
        title: 'Custom Like Test Activation',
        label: isRunning ? 'Verifying activation...' : 'Activate Test Access',
        onClick: activate,
      };
    }
    const title = 'Subscription Payment Summary';
    if (!canPay) return { title, label: 'Fund Wallet', onClick: fund };
    return { title, label: isRunning ? 'Processing...' : `Confirm & Pay ${formatNaira(option.price)}`, onClick: pay };
  }
  const { title, label, onClick } = describe();

  // While a request runs, the dialog cannot be dismissed and its close and cancel buttons are
  // disabled, so the user is still there to see the outcome.
  return (
    <Dialog
      open={open}
      onClose={onClose}
      dismissible={!isRunning}
      closeDisabled={isRunning}
      closeLabel="Close"
      title={title}
      size="wide"
      eyebrow={<IconDisc icon={Lock} className="mb-4" />}
    >
      <div className="mt-4 flex flex-col gap-3">
        <div>
          <p className="flex flex-wrap items-center justify-between gap-x-3 gap-y-1 font-extrabold text-white">
            {plan.name}
            <span className="rounded-full bg-amber/15 px-2.5 py-1 text-2xs tracking-wider text-amber uppercase">{option.label} Pass</span>
          </p>
          <p className="mt-1 text-sm text-muted">{plan.tagline}</p>
        </div>
        {isTest ? (
          <TestAccess themeId={themeId} />
        ) : (
          <PassFigures option={option} balanceKobo={balanceKobo} isOnSale={!hub.isUnavailable} />
        )}
        <p className="text-xs text-muted">
          <strong className="text-soft">Manual Renewal:</strong> All Kelumi subscriptions are prepaid passes and require manual renewal. You
          will never be charged automatically.
        </p>
        <p className="text-xs text-muted">
          <strong className="text-soft">Kelumi Subscription Policy:</strong> Access and creator privileges unlock immediately upon
          verification and are non-refundable.
        </p>
        {hub.isUnavailable && <NotOnSaleNote />}
        <ErrorBox>{error}</ErrorBox>
        {activation && (
          <Banner icon={CircleCheck} variant="success" title="Activation verified">
            {activation}
          </Banner>
        )}
        <div className="mt-2 flex flex-wrap-reverse gap-2 *:grow">
          <Button disabled={isRunning} onClick={onClose}>
            Cancel
          </Button>
          <Button variant="accent" loading={isRunning} onClick={onClick}>
            {label}
          </Button>
        </div>
      </div>
    </Dialog>
  );
}
