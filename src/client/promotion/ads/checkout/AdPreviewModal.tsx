import { useState } from 'react';
import { Button, Chips, Dialog } from '#/client/kit/index.ts';
import type { PromoteCreative } from '../creatives.ts';
import { FeedAd } from './FeedAd.tsx';
import { toMockAd } from './mockAd.ts';
import { ReelAd } from './ReelAd.tsx';

interface AdPreviewModalProps {
  isOpen: boolean;
  onClose(): void;
  creative: PromoteCreative;
  goal: string;
  audienceDescription: string;
  durationDays: number;
  /** With VAT. */
  totalAmountFormatted: string;
  /** Called after `onClose`. */
  onProceedToPay(): void;
}

const VIEWS = [
  { value: 'feed', label: 'Feed Card' },
  { value: 'reels', label: 'Reels' },
] as const;

/** Shows the creative as it would look once promoted. */
export function AdPreviewModal(props: AdPreviewModalProps) {
  const { isOpen, onClose, creative, goal, audienceDescription, durationDays, totalAmountFormatted, onProceedToPay } = props;
  const [view, setView] = useState<'feed' | 'reels'>(creative.type === 'reel' ? 'reels' : 'feed');
  const [isLiked, setLiked] = useState(false);
  const [isSaved, setSaved] = useState(false);
  const [isMuted, setMuted] = useState(true);

  const ad = toMockAd(creative, goal);
  const like = { isLiked, likes: ad.likes + (isLiked ? 1 : 0), onLike: () => setLiked(!isLiked) };
  const proceed = () => {
    onClose();
    onProceedToPay();
  };
  const summary = {
    'Campaign Target': <span className="block max-w-50 truncate">{audienceDescription}</span>,
    'AD GOAL': <span className="text-amber">{ad.callToAction.label}</span>,
    'Duration & Pace': `${durationDays} Days`,
    'Total Investment': totalAmountFormatted,
  };
  return (
    <Dialog
      open={isOpen}
      onClose={onClose}
      disablePointerDismissal
      title="Ad Preview"
      closeLabel="Close Preview"
      size="wide"
      header={
        <Chips
          label="Show as"
          options={VIEWS}
          value={view}
          onChange={(next) => setView(next)}
          className="rounded-full bg-ground p-0.5 *:h-10 *:flex-1 *:justify-center"
        />
      }
      footer={
        <div className="flex flex-wrap-reverse justify-center gap-1 *:px-3 *:text-sm">
          <Button variant="quiet" onClick={onClose} className="text-soft">
            Back to Editing
          </Button>
          <Button variant="accent" onClick={proceed} className="grow">
            Proceed to Pay · {totalAmountFormatted}
          </Button>
        </div>
      }
    >
      {view === 'feed' ? (
        <FeedAd ad={ad} {...like} />
      ) : (
        <ReelAd ad={ad} {...like} isSaved={isSaved} onSave={() => setSaved(!isSaved)} isMuted={isMuted} onMute={() => setMuted(!isMuted)} />
      )}
      <dl className="mt-4 flex flex-col gap-2.5 rounded-card bg-white/4 px-4 py-3.5 text-sm">
        {Object.entries(summary).map(([label, value]) => (
          <div key={label} className="flex items-center justify-between gap-4">
            <dt className="shrink-0 text-xs font-semibold tracking-wide text-muted uppercase">{label}</dt>
            <dd className="min-w-0 text-right font-bold text-white tabular-nums">{value}</dd>
          </div>
        ))}
      </dl>
    </Dialog>
  );
}
