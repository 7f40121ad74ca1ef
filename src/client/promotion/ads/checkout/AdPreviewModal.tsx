/*
 * Shows a creative as a mock ad, either as a feed card or as a reel, above a summary of the
 * campaign. `toMockAd` derives the contents from the creative and the goal, and both views draw
 * the same result. Likes, saves and sound are local toggles that reach no service. The parent
 * decides whether the dialog is open and what follows when the user proceeds.
 */
import { useState } from 'react';
import { Button, Dialog, Figure, Figures, Segments } from '#/client/kit/index.ts';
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
  // The creative's type sets only the first view. The state outlives closing, so a creative picked
  // later does not switch it.
  const [view, setView] = useState<'feed' | 'reels'>(creative.type === 'reel' ? 'reels' : 'feed');
  // Held here and not in the views, so that a like given in the feed card still shows after
  // switching to the reel.
  const [isLiked, setLiked] = useState(false);
  const [isSaved, setSaved] = useState(false);
  const [isMuted, setMuted] = useState(true);

  const ad = toMockAd(creative, goal);
  // The user's own like is added on top of the ad's count: 216 becomes 217 when liked, and 216
  // again when undone.
  const like = { isLiked, likes: ad.likes + (isLiked ? 1 : 0), onLike: () => setLiked(!isLiked) };
  // The order matters, because the parent's two callbacks write the same `overlay` field. Closing
  // last would overwrite the step to the terms and leave no dialog open.
  const proceed = () => {
    onClose();
    onProceedToPay();
  };
  return (
    <Dialog
      open={isOpen}
      onClose={onClose}
      disablePointerDismissal
      title="Ad Preview"
      closeLabel="Close Preview"
      size="wide"
      header={<Segments label="Show as" options={VIEWS} value={view} onChange={setView} />}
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
      <Figures className="mt-4">
        <Figure label="Campaign Target">
          <span className="block w-0 min-w-full truncate">{audienceDescription}</span>
        </Figure>
        <Figure label="AD GOAL" highlight>
          {ad.callToAction.label}
        </Figure>
        <Figure label="Duration & Pace">{durationDays} Days</Figure>
        <Figure label="Total Investment">{totalAmountFormatted}</Figure>
      </Figures>
    </Dialog>
  );
}
