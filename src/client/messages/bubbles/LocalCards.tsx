// Bubbles of messages that exist only on this device.
import { Eye, ShoppingBag } from 'lucide-react';
import { Button, cx, DemoNote, MediaThumb, NO_MONEY_MOVES, useAudioPlayer } from '#/client/kit/index.ts';
import { formatNaira, notify } from '#/services/lib/index.ts';
import { PAYMENT_KINDS } from '../payments/payments.ts';
import { markViewed } from '../thread/actions.ts';
import { openTool } from '../thread/thread.ts';
import { type BubbleProps, Meta, surfaceOf, Tappable } from './parts.tsx';

const CARD = 'w-64 max-w-full rounded-media bg-card p-3 ring-1 ring-amber/30 ring-inset';
const MEDIA_LABELS = { image: 'Photo', video: 'Video', audio: 'Voice note' };

export function ViewOnceBubble(props: BubbleProps) {
  const { thread, message } = props;
  const { mediaType = 'image', audioUrl } = message;
  const isSpent = message.opened || message.expired;
  const voice = useAudioPlayer(audioUrl);
  const open = () => {
    if (isSpent) return notify('This View Once media has expired.', 'info');
    if (mediaType !== 'audio') return openTool(thread, { kind: 'viewOnce', message });
    voice.toggle();
    markViewed(thread, message);
  };
  const label = isSpent ? 'Opened' : MEDIA_LABELS[mediaType];

  if (thread.variant.hasCreatorTools) {
    return (
      <Tappable {...props} onTap={open} className={cx(surfaceOf(message), 'flex items-center gap-2.5 py-2 pr-3.5 pl-2.5 font-bold')}>
        <span className="grid size-7 place-items-center rounded-full border-2 border-dashed text-xs font-extrabold">1</span>
        <span className={cx(isSpent && 'line-through')}>{label}</span>
        <Meta {...props} className="mt-1.5" />
      </Tappable>
    );
  }
  return (
    <div className={cx(CARD, 'grid gap-2.5')}>
      <p className="flex items-center gap-2.5">
        <Eye aria-hidden className="size-10 rounded-full bg-amber/16 p-2.5 text-amber" />
        <span className="grid">
          <span className="font-bold text-white">{label}</span>
          <span className="text-xs text-muted">{isSpent ? 'Opened' : 'View once'}</span>
        </span>
      </p>
      <Button size="small" variant={isSpent ? 'soft' : 'accent'} onClick={open}>
        {isSpent ? 'Opened' : { image: 'View photo', video: 'View video', audio: 'Play voice note' }[mediaType]}
      </Button>
      <Meta {...props} className="justify-end text-soft" />
    </div>
  );
}

export function OfferCard({ message: { title, description, previewUrl, previewType, time } }: BubbleProps) {
  return (
    <div className={CARD}>
      <p className="flex items-center gap-1.5 text-2xs font-extrabold text-amber">
        <ShoppingBag aria-hidden size={13} />
        IN-CHAT STORE DROP
        <span className="ml-auto rounded-full bg-green/16 px-2 py-0.5 text-green">UNLOCKED 🔓</span>
      </p>
      <MediaThumb
        src={previewUrl || '/demo/lagoon.jpg'}
        kind={previewUrl && previewType === 'video' ? undefined : 'image'}
        className="mt-2.5 h-32 rounded-card"
      />
      <p className="mt-2.5 font-bold text-white">{title}</p>
      <p className="mt-0.5 line-clamp-2 text-sm text-muted">{description}</p>
      <div className="mt-3 flex items-center justify-between">
        <span className="text-2xs font-semibold text-muted">{time}</span>
        <Button size="small" variant="accent" onClick={() => notify('Opening unlocked media asset... 🔓', 'gold')}>
          Access Content
        </Button>
      </div>
    </div>
  );
}

export function PaymentCard({ thread, message: { type, text, amount = 0, refId = '' } }: BubbleProps) {
  const { badge, cardTitle, receiptType } = PAYMENT_KINDS[type === 'tip' ? 'tip' : 'subscription'];
  const receipt = { type: receiptType, recipient: thread.chat.name, amount: formatNaira(amount), refId, date: 'Today' };
  return (
    <div className={cx(CARD, 'glow px-3.5')}>
      <p className="flex items-center gap-2 text-sm font-extrabold text-amber">
        <span className="text-xl">{badge}</span>
        {cardTitle}
      </p>
      <p className="mt-1.5 font-semibold text-white">{text}</p>
      <DemoNote className="mt-2">{NO_MONEY_MOVES}</DemoNote>
      <Button size="small" fullWidth onClick={() => thread.store.set({ paymentView: { name: 'receipt', receipt } })} className="mt-3">
        View Transaction Receipt
      </Button>
    </div>
  );
}
