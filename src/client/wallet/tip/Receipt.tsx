/*
 * Shows the outcome of a tip from the server's result, both for one just sent and for an earlier
 * one that turned out to have gone through. The isEarlierTip flag changes the explanation and
 * hides the note; the figures and the reference come from the result in both cases.
 */
import { Check } from 'lucide-react';
import { Button, Figure, Figures } from '#/client/kit/index.ts';
import { focusStep, formatNaira } from '#/services/lib/index.ts';
import type { SentTip } from './sendTipOnce.ts';

interface ReceiptProps {
  /**
   * Carries the server's result together with the flag that says whether it belongs to an earlier
   * attempt.
   */
  tip: SentTip;
  name: string;
  handle: string;
  /**
   * What the user typed this time, not part of the result. It is left out for an earlier tip,
   * which may have been sent with another note, and when empty.
   */
  note: string;
  onDone(): void;
}

/** Every figure is the server's. */
export function Receipt({ tip: { result, isEarlierTip }, name, handle, note, onDone }: ReceiptProps) {
  // Taken from the result and not from the amount field, since an earlier tip may have had a
  // different amount.
  const amount = formatNaira(result.grossAmountNaira);
  return (
    <div className="flex flex-col items-center text-center">
      <span className="accent grid size-16 place-items-center rounded-full shadow-[0_8px_36px_rgb(255_106_0/0.45)] transition duration-300 ease-spring starting:scale-50">
        <Check aria-hidden size={32} strokeWidth={3} />
      </span>
      <p className="mt-4 text-xs font-extrabold tracking-widest text-green">AUTHORIZATION GRANTED</p>
      <h3 ref={focusStep} className="mt-1 text-3xl font-extrabold text-white">
        {amount} Dispatched!
      </h3>
      <p className="mt-1 text-sm text-balance text-muted">
        {isEarlierTip
          ? 'Your earlier tip had already gone through. Nothing more was charged.'
          : `Your direct creator support flows to ${name} with instant settlement.`}
      </p>
      <Figures className="mt-5 w-full">
        <Figure label="Merchant Hub:">KELUMI Autonomous Network</Figure>
        <Figure label="Creator Node:">
          {name} ({handle})
        </Figure>
        <Figure label="Total Tip Amount:">{amount}</Figure>
        <Figure label="Creator Credit (90%):" highlight>
          {formatNaira(result.netCreatorNaira)}
        </Figure>
        <Figure label="Kelumi Commission (10%):">{formatNaira(result.platformCommissionNaira)}</Figure>
        {note && !isEarlierTip && <Figure label="Support Note:">"{note}"</Figure>}
        <Figure label="Reference:">
          <span className="font-mono text-xs font-medium text-soft select-all">{result.reference}</span>
        </Figure>
      </Figures>
      <Button variant="accent" size="large" fullWidth onClick={onDone} className="mt-5">
        Done
      </Button>
    </div>
  );
}
