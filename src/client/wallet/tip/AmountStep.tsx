/*
 * Renders the first step of the tip sheet in two pieces: the body, where amount and note are
 * chosen, and the footer, which authorizes the tip or opens funding. Both read the same flow
 * object and keep no amount of their own, so a preset, a typed figure or the maximum shows up in
 * the figures and on the button together. The only local state is whether the funding dialog is
 * open.
 */
import { CircleHelp, Clock, Plus, ShieldCheck } from 'lucide-react';
import { useState } from 'react';
import { MetallicNairaCoin } from '#/client/common/MetallicNairaCoin.tsx';
import { Banner, Button, Field, Figure, Figures, OverlaySlot } from '#/client/kit/index.ts';
import { formatNaira } from '#/services/lib/index.ts';
import type { TipTarget } from '#/services/state/tip.ts';
import { tipFee } from '#/shared/tipFee.ts';
import { FundingDialog } from '../dashboard/FundingDialog.tsx';
import { NairaSign } from '../NairaSign.tsx';
import { PRESET_AMOUNTS, type TipFlow } from './useTip.ts';

/**
 * The counter uses note.length, which counts UTF-16 units just as maxLength does, so a character
 * such as 😀 takes two of the 60.
 */
const NOTE_LENGTH = 60;
/**
 * Ten digits reach at most 9,999,999,999, well within the range in which whole numbers are exact.
 */
const AMOUNT_DIGITS = 10;

export function AmountStep({ flow, name }: { flow: TipFlow; name: string }) {
  const { amount, customText, note, isBusy, unconfirmedAmount } = flow;
  // The creator's share is shown as the amount less this fee, so the two rows add up to the tip.
  // With a fee of 100 on 1,000, they read 900 and 100.
  const fee = tipFee(amount);
  // The disabled fieldset switches off the form controls inside it while a request runs; the
  // footer lies outside and handles isBusy itself. A preset is marked as pressed only while the
  // custom field is empty, so typing the same figure by hand does not light it up. The figures are
  // left out at an amount of zero.
  return (
    <fieldset disabled={isBusy} className="flex min-w-0 flex-col gap-4">
      {unconfirmedAmount === undefined ? (
        <header>
          <h3 className="text-xl font-extrabold text-white">Support the creator</h3>
          <p className="mt-0.5 text-sm text-muted">Your tip helps {name} create more amazing content you love</p>
        </header>
      ) : (
        <Banner icon={CircleHelp} title={`Your ${formatNaira(unconfirmedAmount)} tip is not confirmed yet`}>
          Authorize again. If it went through, you get its receipt and are not charged twice.
        </Banner>
      )}
      <div className="grid grid-cols-5 gap-2">
        {PRESET_AMOUNTS.map((preset) => (
          <button
            key={preset}
            type="button"
            aria-pressed={preset === amount && !customText}
            onClick={() => flow.choosePreset(preset)}
            className="selectable flex flex-col items-center gap-1 py-2.5 text-sm font-extrabold text-soft tabular-nums active:scale-95 aria-pressed:text-amber"
          >
            <MetallicNairaCoin id={`tip-preset-${preset}`} size={26} />
            {formatNaira(preset)}
          </button>
        ))}
      </div>
      <Field
        label="Custom amount"
        placeholder="Enter amount"
        inputMode="numeric"
        autoComplete="off"
        maxLength={AMOUNT_DIGITS}
        value={customText}
        onChange={flow.typeAmount}
        onBlur={flow.settleAmount}
        start={<NairaSign />}
        end={
          <Button variant="quiet" size="small" onClick={flow.chooseMax} className="-mr-2">
            Use Max
          </Button>
        }
      />
      <div className="relative">
        <Field
          label="Add a note (optional)"
          placeholder="Send a supportive message..."
          autoComplete="off"
          maxLength={NOTE_LENGTH}
          value={note}
          onChange={flow.setNote}
        />
        <span className="absolute top-0 right-0 text-sm text-muted tabular-nums">
          {note.length}/{NOTE_LENGTH}
        </span>
      </div>
      {amount > 0 && (
        <Figures>
          <Figure label="Tip Amount">{formatNaira(amount)}</Figure>
          <Figure label="Creator receives (90%)" highlight>
            {formatNaira(amount - fee)}
          </Figure>
          <Figure label="Kelumi platform commission (10%)">{formatNaira(fee)}</Figure>
        </Figures>
      )}
    </fieldset>
  );
}

/** Pinned below the amount step, so that it stays visible on short screens and above the keyboard. */
export function AuthorizeFooter({ flow, target }: { flow: TipFlow; target: TipTarget }) {
  const { amount, note, missingNaira, awaitedNaira } = flow;
  // Money still on its way does not count as available: with 0 missing and 500 awaited this is
  // false. It only decides whether the button gets the accent look; a click calls authorize in
  // either case.
  const canPay = missingNaira + awaitedNaira === 0;
  const [isFunding, setFunding] = useState(false);
  const closeFunding = () => setFunding(false);
  // The banner and the funding button are independent, so both appear when part of the money is
  // awaited and part is missing. The dialog gets the shortfall rounded up to whole naira, 250.40
  // becoming 251, so that funding that sum covers the tip. It also receives the target, amount and
  // note of the tip being prepared.
  return (
    <>
      {awaitedNaira > 0 && (
        <Banner icon={Clock} title={`Your ${formatNaira(awaitedNaira)} payment is being confirmed`} className="mb-2">
          It shows here as soon as it arrives.
        </Banner>
      )}
      {missingNaira > 0 && (
        <Button variant="accent" size="large" icon={Plus} fullWidth onClick={() => setFunding(true)} className="mb-2">
          Fund Wallet
        </Button>
      )}
      <Button variant={canPay ? 'accent' : undefined} size="large" fullWidth loading={flow.isBusy} onClick={flow.authorize}>
        Authorize Tip • {formatNaira(amount)}
      </Button>
      <p className="mt-2.5 flex items-center justify-center gap-1.5 text-xs text-muted">
        <ShieldCheck aria-hidden size={14} />
        10% platform fee • Session authorized transfer
      </p>
      <OverlaySlot open={isFunding} onClose={closeFunding}>
        {(isOpen) => (
          <FundingDialog open={isOpen} onClose={closeFunding} tip={{ ...target, amount, note }} neededNaira={Math.ceil(missingNaira)} />
        )}
      </OverlaySlot>
    </>
  );
}
