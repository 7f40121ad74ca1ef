/*
 * Renders the steps of the demonstration payment: tip form, tier list, PIN entry, success screen
 * and receipt. The two forms keep no state of their own; they show the values they are given and
 * report changes to the parent. The keypad does keep state, namely the digits and whether the last
 * attempt was refused. It leaves the decision to `onComplete` and only shows the outcome.
 */
import { Check, Crown, Gem, LockKeyhole, Star } from 'lucide-react';
import { useEffect, useEffectEvent, useState } from 'react';
import { Chips, DemoNote, Field, Figure, Figures, NO_MONEY_MOVES, PinPad } from '#/client/kit/index.ts';
import type { ChatDialogue } from '#/services/chatDialogue.ts';
import { formatNaira } from '#/services/lib/index.ts';
import { PartnerAvatar } from '../PartnerAvatar.tsx';
import { monthlyPrice, PAYMENT_KINDS, type Payment, PRESET_TIPS, type Receipt, TIERS, type Tier } from './payments.ts';

/**
 * Both the number of places in the pad and the count at which `Keypad` starts the confirmation.
 */
const PIN_LENGTH = 4;
/**
 * The wait between the fourth digit and the attempt. Changing the digits within it cancels the
 * attempt.
 */
const CONFIRM_AFTER_MS = 300;

export interface TipDraft {
  /**
   * Kept while a custom amount is typed, so emptying that field brings it back: with 2500 here and
   * "300" typed the tip is 300, and once the field is cleared it is 2500 again.
   */
  preset: number;
  /** Takes precedence over the preset unless it is empty. */
  custom: string;
  /**
   * Kept as typed; `confirmTip` trims it before it goes into the payment.
   */
  note: string;
}

/**
 * Choosing a preset empties the custom amount, which would otherwise still take precedence. While
 * a custom amount is present no chip is marked, although the preset is remembered. The chips work
 * with strings, so preset amounts are converted on the way in and out.
 */
export function TipForm({
  chat,
  balance,
  tip,
  onChange,
}: {
  chat: ChatDialogue;
  balance: number;
  tip: TipDraft;
  /**
   * Receives a whole new draft, not just the changed field, so each handler spreads the current
   * one first.
   */
  onChange(tip: TipDraft): void;
}) {
  return (
    <div className="grid grid-cols-1 gap-5 pt-3">
      <div className="surface flex items-center gap-3.5 p-4">
        <PartnerAvatar chat={chat} size={56} ring />
        <div className="min-w-0">
          <p dir="auto" className="text-left text-lg font-extrabold text-white">
            {chat.name}
          </p>
          <p className="text-sm text-muted tabular-nums">Wallet Balance: {formatNaira(balance)}</p>
        </div>
      </div>
      <div>
        <h3 className="mb-2 text-sm font-semibold">Select Preset Tip Amount</h3>
        <Chips
          label="Preset tip amounts"
          variant="accent"
          options={PRESET_TIPS.map((amount) => ({ value: String(amount), label: formatNaira(amount) }))}
          value={tip.custom ? undefined : String(tip.preset)}
          onChange={(preset) => onChange({ ...tip, preset: Number(preset), custom: '' })}
          className="gap-1.5! *:grow *:justify-center *:px-2"
        />
      </div>
      <Field
        label="Or Enter Custom Amount (₦)"
        type="number"
        inputMode="numeric"
        min={1}
        placeholder="e.g. 15,000"
        value={tip.custom}
        onChange={(custom) => onChange({ ...tip, custom })}
      />
      <Field
        label="Attach Message (Optional)"
        placeholder="e.g. Keep up the amazing work! 🔥"
        value={tip.note}
        onChange={(note) => onChange({ ...tip, note })}
      />
    </div>
  );
}

/**
 * Keyed by tier id. A tier added to `TIERS` needs an entry here, or `TierList` has no icon
 * component to render.
 */
const TIER_ICONS = { vip: Star, gold: Crown, diamond: Gem };

/**
 * `selected` is compared by identity, so it has to be one of the objects in `TIERS`. An equal copy
 * would leave all buttons unpressed.
 */
export function TierList({ selected, onSelect }: { selected: Tier; onSelect(tier: Tier): void }) {
  return (
    <div className="grid grid-cols-1 gap-3 pt-3">
      {TIERS.map((tier) => {
        const TierIcon = TIER_ICONS[tier.id];
        return (
          <button
            key={tier.id}
            type="button"
            aria-pressed={tier === selected}
            onClick={() => onSelect(tier)}
            className="selectable grid gap-1.5 p-4 text-left"
          >
            <span className="mb-1 flex items-center gap-2 font-extrabold text-white">
              <TierIcon aria-hidden size={18} className="shrink-0 text-amber" />
              {tier.name}
              <span className="ml-auto shrink-0 text-sm text-amber tabular-nums">{monthlyPrice(tier)}</span>
            </span>
            {tier.perks.map((perk) => (
              <span key={perk} className="flex items-center gap-2 text-sm">
                <Check aria-hidden size={16} className="mx-px text-green" />
                {perk}
              </span>
            ))}
          </button>
        );
      })}
    </div>
  );
}

/** Accepts any four digits. `onComplete` returns whether the payment was accepted. */
export function Keypad({ onComplete }: { onComplete(): boolean }) {
  const [digits, setDigits] = useState('');
  const [isRefused, setRefused] = useState(false);
  // An effect event sees the latest `onComplete` without being a dependency of the effect. The
  // parent passes a new function on each render; as a dependency it would restart the timer, and
  // could repeat a refused attempt without any input.
  const complete = useEffectEvent(() => setRefused(!onComplete()));
  useEffect(() => {
    // A refusal leaves the digits in place, and no new attempt starts until they have changed and
    // number four again.
    if (digits.length < PIN_LENGTH) return;
    const timer = setTimeout(() => complete(), CONFIRM_AFTER_MS);
    // Also runs on unmount, so leaving the PIN page within the delay does not pay.
    return () => clearTimeout(timer);
  }, [digits]);

  // Used by the pad and by the CLR key. The error belongs to the last complete attempt, so it goes
  // with the first change.
  const change = (next: string) => {
    setDigits(next);
    setRefused(false);
  };
  return (
    <div className="pt-6 text-center">
      <LockKeyhole aria-hidden className="mx-auto size-16 rounded-full bg-amber/16 p-4.5 text-amber" />
      <h3 className="mt-4 mb-1 text-xl font-extrabold text-white">Enter 4-Digit Wallet PIN</h3>
      <PinPad
        label="Confirm payment using your Kelumi security PIN"
        length={PIN_LENGTH}
        value={digits}
        onChange={change}
        error={isRefused ? 'Incorrect PIN or insufficient balance. Try again.' : null}
        extraKey={
          <button type="button" onClick={() => change('')} className="size-full rounded-full text-sm font-bold text-amber hover:bg-white/7">
            CLR
          </button>
        }
      />
    </div>
  );
}

/**
 * The badge comes from the payment's kind and the sentence from its prepared `summary`. The status
 * role lets screen readers announce the result without moving the focus.
 */
export function PaymentSuccess({ payment: { kind, summary } }: { payment: Payment }) {
  return (
    <div role="status" className="flex h-full flex-col items-center justify-center text-center">
      <span className="grid size-28 place-items-center rounded-full bg-card text-5xl ring-2 ring-amber transition duration-300 ease-spring starting:scale-50">
        {PAYMENT_KINDS[kind].badge}
      </span>
      <h3 className="mt-6 text-2xl font-extrabold text-white">Payment Successful!</h3>
      <p className="mt-1">{summary}</p>
      <DemoNote className="mt-4">{NO_MONEY_MOVES}</DemoNote>
    </div>
  );
}

/**
 * All values arrive as display text. For a subscription `amount` already ends in "/mo", so it must
 * not be formatted again.
 */
export function ReceiptDetails({ receipt: { type, amount, recipient, refId, date } }: { receipt: Receipt }) {
  return (
    <div className="surface mt-3 px-5 pt-7 pb-2 text-center">
      <Check aria-hidden strokeWidth={3} className="mx-auto size-14 rounded-full bg-green/16 p-4 text-green" />
      <p className="mt-3 text-sm text-muted">{type}</p>
      <p className="text-3xl font-extrabold text-white tabular-nums">{amount}</p>
      <Figures className="mt-6 mb-3">
        <Figure label="Recipient">{recipient}</Figure>
        <Figure label="Reference ID">{refId}</Figure>
        <Figure label="Payment Method">Kelumi Wallet</Figure>
        <Figure label="Date">{date}</Figure>
      </Figures>
    </div>
  );
}
