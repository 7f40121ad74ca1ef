/*
 * Connects the draft to the two checkout dialogs. The draft's single `overlay` value says which
 * one is open, so they can never be open together, and proceeding from the preview sets it to the
 * terms. Both show the same total, computed from the draft's current state. Accepting the terms
 * ends in a notice and charges nothing.
 */
import { formatNaira, notify, useStore } from '#/services/lib/index.ts';
import { useAdvertiser } from '../advertiser.ts';
import { describeAudience } from '../create/audience.ts';
import { creditTo } from '../creatives.ts';
import { type Draft, selectedCreative } from '../draft.ts';
import { priceOf } from '../pricing.ts';
import { AdPreviewModal } from './AdPreviewModal.tsx';
import { AdTermsModal } from './AdTermsModal.tsx';

const UNAVAILABLE =
  'Ad payments and campaign delivery are temporarily unavailable until secure advert accounting is deployed. No funds were deducted.';

/** The preview and the terms. They stay mounted while closed, so that they keep their state. */
export function CheckoutDialogs({ draft }: { draft: Draft }) {
  const advertiser = useAdvertiser();
  const { overlay, goal, audience, days, total } = useStore(draft, (state) => ({
    overlay: state.overlay,
    goal: state.goal,
    audience: describeAudience(state),
    days: state.mode === 'pack' ? 1 : state.days,
    total: formatNaira(priceOf(state).total, { exact: true }),
  }));
  const creative = useStore(draft, selectedCreative);
  // Both dialogs share this, so closing either one leaves none open.
  const close = () => draft.set({ overlay: null });
  return (
    <>
      <AdPreviewModal
        isOpen={overlay === 'preview'}
        onClose={close}
        creative={creditTo(creative, advertiser)}
        goal={goal}
        audienceDescription={audience}
        durationDays={days}
        totalAmountFormatted={total}
        onProceedToPay={() => draft.set({ overlay: 'terms' })}
      />
      <AdTermsModal
        isOpen={overlay === 'terms'}
        onClose={close}
        campaignAmountFormatted={total}
        onAccept={() => notify(UNAVAILABLE, 'gold')}
      />
    </>
  );
}
