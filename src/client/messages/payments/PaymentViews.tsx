/*
 * Drives the payment screens from one field of the thread's store, `paymentView`: a value opens
 * the matching page and null closes it. The path leads from the tip or subscription page to the
 * PIN, then to success and, after a delay, the receipt. Each view carries the payment or receipt
 * that its page needs. The tip draft, the tier and the balance are component state, so they
 * survive a step back from the PIN.
 */
import { Download } from 'lucide-react';
import { type ReactNode, useEffect, useState } from 'react';
import { Button, DemoNote, FullScreen, NO_MONEY_MOVES, useBackGesture, useLast } from '#/client/kit/index.ts';
import type { ChatDialogue } from '#/services/chatDialogue.ts';
import { notify, useStore } from '#/services/lib/index.ts';
import { getWalletMe } from '#/services/walletSummary.ts';
import { addLocalMessage } from '../thread/sending.ts';
import type { Thread } from '../thread/thread.ts';
import { Keypad, PaymentSuccess, ReceiptDetails, TierList, type TipDraft, TipForm } from './PaymentSteps.tsx';
import {
  createReceipt,
  monthlyPrice,
  type Payment,
  type PaymentView,
  subscriptionPayment,
  TIERS,
  type Tier,
  tipPayment,
} from './payments.ts';

const SUCCESS_MS = 2000;

interface Page {
  title: string;
  body: ReactNode;
  actions?: ReactNode;
}

/** The demonstration tip and subscription flows of a local chat. They only lower the balance that is shown here. */
export function PaymentViews({ thread, chat }: { thread: Thread; chat: ChatDialogue }) {
  const { store } = thread;
  const current = useStore(store, (state) => state.paymentView);
  // Still holds a view when `current` has become null, so the screen has content to draw while
  // `open` is already false.
  const view = useLast(current);
  // Stays 0 until the wallet has answered, and also if that request fails. Payments are then
  // refused, since the smallest tip is ₦1.
  const [balance, setBalance] = useState(0);
  const [tip, setTip] = useState<TipDraft>({ preset: 2500, custom: '', note: '' });
  const [tier, setTier] = useState<Tier>(TIERS[1]);
  const show = (paymentView: PaymentView | null) => store.set({ paymentView });

  useEffect(() => {
    getWalletMe().then(
      ({ availableNaira }) => setBalance(availableNaira || 0),
      () => undefined,
    );
  }, []);
  useEffect(() => {
    if (current?.name !== 'success') return;
    // Closing the screen changes `current`, and the cleanup then clears the timer. Without that
    // the receipt would reopen a screen the user has left.
    const timer = setTimeout(() => store.set({ paymentView: { name: 'receipt', receipt: current.receipt } }), SUCCESS_MS);
    return () => clearTimeout(timer);
  }, [current, store]);

  const confirmTip = () => {
    // `parseInt` drops a fraction: "1500.75" gives 1500, while "0.5" gives 0 and is refused. Text
    // that is no number gives NaN, which fails the comparison below too.
    const amount = tip.custom ? Number.parseInt(tip.custom, 10) : tip.preset;
    if (amount >= 1) show({ name: 'pin', payment: tipPayment(chat.name, amount, tip.note.trim()) });
    else notify('Enter an amount of at least ₦1.', 'error');
  };

  const pay = (payment: Payment): boolean => {
    const { kind, amount, messageText, toast } = payment;
    // Nothing has changed yet at this point, and the returned false makes the keypad show its
    // error. An amount equal to the balance is accepted.
    if (amount > balance) {
      notify('Insufficient wallet balance', 'error');
      return false;
    }
    // Created once per payment because the reference id is random. The chat message and the
    // receipt page thereby show the same id.
    const receipt = createReceipt(payment);
    setBalance(balance - amount);
    addLocalMessage(thread, { type: kind, text: messageText, amount, refId: receipt.refId, status: 'read' });
    notify(toast, 'gold');
    show({ name: 'success', payment, receipt });
    return true;
  };

  const mainButton = (label: string, onClick: () => void) => (
    <Button variant="accent" size="large" fullWidth onClick={onClick} className="text-base!">
      {label}
    </Button>
  );

  const pageOf = (shown: PaymentView): Page => {
    switch (shown.name) {
      case 'tip':
        return {
          title: `Send Tip to ${chat.name}`,
          body: <TipForm chat={chat} balance={balance} tip={tip} onChange={setTip} />,
          actions: mainButton('Proceed to PIN Auth', confirmTip),
        };
      case 'subscription':
        return {
          title: `Subscribe to ${chat.name}`,
          body: <TierList selected={tier} onSelect={setTier} />,
          actions: mainButton(`Confirm Subscription (${monthlyPrice(tier)})`, () =>
            show({ name: 'pin', payment: subscriptionPayment(chat.name, tier) }),
          ),
        };
      case 'pin':
        return { title: 'Enter Transaction PIN', body: <Keypad onComplete={() => pay(shown.payment)} /> };
      case 'success':
        return { title: chat.name, body: <PaymentSuccess payment={shown.payment} /> };
      case 'receipt':
        return {
          title: 'Digital Receipt',
          body: <ReceiptDetails receipt={shown.receipt} />,
          actions: (
            <>
              <Button icon={Download} onClick={() => notify('Receipt image saved to gallery! 📄')}>
                Download Official PDF Receipt
              </Button>
              {mainButton('Return to Chat Thread', () => show(null))}
            </>
          ),
        };
    }
  };

  // A payment's `kind` is also the name of the page it started from, so going back from the PIN of
  // a tip reopens the tip form. From the other pages it closes the flow.
  const goBack = () => show(view?.name === 'pin' ? { name: view.payment.kind } : null);
  useBackGesture(current?.name === 'pin', goBack);
  // Has to stay below the hooks, which React requires in the same order on each render.
  if (!view) return null;
  const { title, body, actions } = pageOf(view);
  // The success page gets no footer, as it moves on to the receipt by itself.
  const footer = view.name !== 'success' && (
    <div className="grid gap-3">
      <DemoNote className="justify-center">{view.name === 'pin' ? `${NO_MONEY_MOVES} Any four digits work.` : NO_MONEY_MOVES}</DemoNote>
      {actions}
    </div>
  );
  return (
    <FullScreen open={current !== null} onClose={goBack} title={title} footer={footer} back glow>
      {body}
    </FullScreen>
  );
}
