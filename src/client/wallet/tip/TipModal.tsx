/*
 * Hosts the tip sheet: a fixed header with creator and balance, one step at a time in the body,
 * and a footer for the amount step only. useTip owns the step, amount, note and result, and the
 * step components receive that one flow object and move between steps through it. When a sent tip
 * appears, the receipt is rendered from it.
 */
import { useState } from 'react';
import { MetallicNairaCoin } from '#/client/common/MetallicNairaCoin.tsx';
import { Avatar, Sheet, useOwnClicks, VerifiedBadge } from '#/client/kit/index.ts';
import { formatNaira, useStore } from '#/services/lib/index.ts';
import { closeTip, type TipTarget } from '#/services/state/tip.ts';
import { wallet } from '#/services/state/wallet.ts';
import { AmountStep, AuthorizeFooter } from './AmountStep.tsx';
import { creatorNames } from './creatorNames.ts';
import { PinRecoveryStep } from './PinRecoveryStep.tsx';
import { PinSetupStep } from './PinSetupStep.tsx';
import { PinStep } from './PinStep.tsx';
import { Receipt } from './Receipt.tsx';
import { useTip } from './useTip.ts';

function AvailableBalance() {
  const { balance, isLoading, isKnown } = useStore(wallet, (state) => state);
  // During a reload a balance other than zero stays visible, while zero may just be the starting
  // value and shows as an ellipsis. Once loading ends, isKnown decides, so a confirmed balance of
  // zero is shown as a figure.
  const isUnknown = isLoading ? balance === 0 : !isKnown;
  return (
    <p className="shrink-0 rounded-card bg-black/30 px-3 py-1.5 text-right">
      <span className="block text-xs text-muted">Available</span>{' '}
      <span className="flex items-center justify-end gap-1 text-sm font-extrabold text-white tabular-nums">
        <MetallicNairaCoin id="tip-balance" size={16} />
        {isUnknown ? '…' : formatNaira(balance)}
      </span>
    </p>
  );
}

/** The sheet that sends a tip. Mount it for each opening. */
export default function TipModal({ target }: { target: TipTarget }) {
  const { creator } = target;
  const { name, handle } = creatorNames(creator);
  // Starts open and only ever turns false. Closing happens in two stages: this flag closes the
  // sheet, and closeTip runs from onClosed, so the target stays in place until then.
  const [isOpen, setOpen] = useState(true);
  const flow = useTip(target);
  const { step, sent } = flow;
  useOwnClicks(step);
  const close = () => setOpen(false);

  const header = (
    <div className="flex items-center gap-x-3 gap-y-2 border-b border-hairline pt-2 pr-8 pb-4 large-text:flex-wrap">
      <Avatar src={creator.avatar} person={name} size={52} ring />
      <div className="min-w-0 flex-1 large-text:min-w-18">
        <p className="text-xs font-semibold text-amber">Tip to</p>
        <p className="flex items-center gap-1 font-extrabold text-white">
          <span dir="auto" className="line-clamp-2">
            {name}
          </span>
          {creator.isVerified && <VerifiedBadge size={14} />}
        </p>
        <p className="truncate text-xs text-muted">{handle}</p>
      </div>
      <AvailableBalance />
    </div>
  );

  // The sheet cannot be dismissed while the flow holds a recovery code, which would otherwise be
  // lost unseen. Keying the body by step remounts it on each change, which replays the entry
  // transition and discards the old step's local state, such as typed PINs. The note is trimmed
  // for the receipt, so one made of spaces counts as empty and gets no row.
  return (
    <Sheet
      open={isOpen}
      onClose={close}
      onClosed={closeTip}
      dismissible={!flow.holdsRecoveryCode}
      title={`Tip to ${name}`}
      titleHidden
      closeLabel="Close"
      glow
      header={header}
      footer={step === 'amount_and_info' && <AuthorizeFooter flow={flow} target={target} />}
    >
      <div key={step} className="transition duration-200 ease-out starting:translate-y-[15px] starting:opacity-0">
        {step === 'amount_and_info' && <AmountStep flow={flow} name={name} />}
        {step === 'pin_setup' && <PinSetupStep flow={flow} />}
        {step === 'pin' && <PinStep flow={flow} />}
        {step === 'pin_recovery' && <PinRecoveryStep flow={flow} />}
        {sent && <Receipt tip={sent} name={name} handle={handle} note={flow.note.trim()} onDone={close} />}
      </div>
    </Sheet>
  );
}
