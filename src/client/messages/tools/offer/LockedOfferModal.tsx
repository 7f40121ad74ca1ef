/*
 * Lets the user put together a locked offer and drop it into the chat. The form lives in local
 * state, and the price comes from either a preset chip or a custom amount. `drop` checks the price
 * and then the title, builds the offer and passes it to `onDropOffer`, whose result decides
 * whether success is announced. The earnings line is worked out from the same price on each
 * render.
 */
import { Lock } from 'lucide-react';
import { useState } from 'react';
import { Button, Chips, type Choice, DemoNote, Field, NO_MONEY_MOVES, Segments, Sheet } from '#/client/kit/index.ts';
import { formatNaira, notify } from '#/services/lib/index.ts';
import { triggerHaptic } from '../../chatMessage.ts';
import { OFFER_PREVIEWS } from '../settings.ts';
import type { ChatToolsProps, LockedOffer } from '../types.ts';

const CONTENT_TYPES: Choice<LockedOffer['previewType']>[] = [
  { value: 'audio', label: 'Voice / Audio' },
  { value: 'video', label: 'Video Reel' },
  { value: 'image', label: 'Photo / Art' },
];
/**
 * The values are strings so that a preset and the typed amount go through the same parsing.
 */
const PRICES = [500, 1000, 1500, 2500, 5000].map((price) => ({ value: String(price), label: formatNaira(price) }));
/**
 * A price of 1500 shows earnings of 1425. The label beside the sum spells out the percentage as
 * plain text, so change both together.
 */
const PAYOUT_PERCENT = 95;

type LockedOfferModalProps = Pick<ChatToolsProps, 'onClose' | 'onDropOffer'> & { isOpen: boolean };

export default function LockedOfferModal({ isOpen, onClose, onDropOffer }: LockedOfferModalProps) {
  // The form starts filled in, and nothing here resets it on closing: what was typed stays for as
  // long as the component is mounted.
  const [previewType, setPreviewType] = useState<LockedOffer['previewType']>('audio');
  const [title, setTitle] = useState('Exclusive Studio Preset & Stems 🎧');
  const [description, setDescription] = useState('Full unreleased 24-bit audio stems, custom voice EQ presets & bonus reel project files.');
  const [preset, setPreset] = useState('1500');
  const [custom, setCustom] = useState('');
  // A custom amount wins over the preset whenever it is not empty. `parseInt` keeps just the
  // leading whole number, so "3500.75" gives 3500, and text without a leading number gives NaN.
  const price = Number.parseInt(custom || preset, 10);

  const drop = () => {
    // Written as a negation because NaN fails every comparison; `price <= 0` would let it through.
    // A failed check returns early and leaves the sheet open, so the entries can be corrected.
    if (!(price > 0)) return notify('Please enter a valid price', 'error');
    if (!title.trim()) return notify('Please enter an offer title', 'error');
    triggerHaptic('send_msg');
    // The preview picture is not chosen by the user but follows from the content type. The
    // description may be empty, unlike the title.
    const offer = { title: title.trim(), description: description.trim(), price, previewType, previewUrl: OFFER_PREVIEWS[previewType] };
    // The notice depends on a truthy result, but the sheet closes in either case.
    if (onDropOffer(offer)) notify(`Dropped locked offer for ${formatNaira(price)}! 🛍️🔒`, 'gold');
    onClose();
  };

  return (
    <Sheet
      open={isOpen}
      onClose={onClose}
      dismissible="back"
      glow
      title="In-Chat Store Drop"
      closeLabel="Close"
      header={<p className="-mt-2 text-sm text-muted">Lock exclusive content directly in DM thread</p>}
      footer={
        <div className="flex gap-3 large-text:flex-wrap large-text:*:grow">
          <Button onClick={onClose}>Cancel</Button>
          <Button variant="accent" icon={Lock} onClick={drop} className="flex-1 large-text:basis-44">
            Drop Locked DM Offer
          </Button>
        </div>
      }
    >
      <div className="flex flex-col gap-4">
        <Segments label="Content Type" showLabel options={CONTENT_TYPES} value={previewType} onChange={setPreviewType} />
        <Field label="Offer Title" placeholder="e.g. Early-Access Reel & Voice Note" value={title} onChange={setTitle} />
        <Field
          label="Short Description"
          placeholder="Explain what the fan gets upon unlocking..."
          rows={2}
          value={description}
          onChange={setDescription}
        />
        <div className="flex flex-col gap-2">
          <p className="flex justify-between text-sm font-semibold">
            Set Unlock Price (₦) <span className="text-muted">Instant Settlement</span>
          </p>
          <Chips
            label="Set Unlock Price (₦)"
            variant="accent"
            options={PRICES}
            value={custom ? undefined : preset}
            onChange={(value) => {
              // The custom amount has to be cleared along with this, or it would still decide the
              // price and no chip would show as selected.
              setPreset(value);
              setCustom('');
            }}
            className="gap-1.5! *:flex-1 *:justify-center *:px-1"
          />
          <Field
            label="Custom amount"
            labelHidden
            type="number"
            inputMode="numeric"
            placeholder="Or enter custom ₦ amount (e.g. 3500)"
            value={custom}
            onChange={setCustom}
          />
        </div>
        <p className="flex items-center justify-between rounded-card bg-card px-4 py-3 text-sm">
          Your Earnings (95% Payout):
          <b className="text-lg text-green tabular-nums">{formatNaira(price > 0 ? Math.round((price * PAYOUT_PERCENT) / 100) : 0)}</b>
        </p>
        <DemoNote>{NO_MONEY_MOVES}</DemoNote>
      </div>
    </Sheet>
  );
}
