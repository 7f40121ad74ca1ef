/*
 * Lays out the whole ad form, with each section reading and writing the one draft passed down to
 * it. The draft's mode decides whether the middle part offers packs or the custom reach, audience
 * and budget controls. The checkout bar and the creative picker sit outside the padded column.
 */
import { Gift } from 'lucide-react';
import { useEffect, useRef } from 'react';
import { DemoNote, IconDisc } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import type { Draft } from '../draft.ts';
import { AudienceSection } from './AudienceSection.tsx';
import { BudgetSection } from './BudgetSection.tsx';
import { CheckoutBar } from './CheckoutBar.tsx';
import { CreativePicker } from './CreativePicker.tsx';
import { CreativeSection } from './CreativeSection.tsx';
import { GoalSection } from './GoalSection.tsx';
import { PackSection } from './PackSection.tsx';
import { PaymentSection } from './PaymentSection.tsx';
import { PriceSection } from './PriceSection.tsx';
import { ReachCard } from './ReachCard.tsx';

const RewardBanner = () => (
  <div className="flex items-center gap-3 rounded-media bg-ground bg-linear-to-r from-amber/18 to-orange/8 p-3 ring-1 ring-amber/20 ring-inset">
    <IconDisc icon={Gift} variant="accent" />
    <div className="min-w-0">
      <p className="text-xs text-soft">Place an order to unlock a reward</p>
      <p className="text-sm font-bold text-white">Get ₦5,000 ad credit completion reward</p>
    </div>
  </div>
);

/** Packs, or a custom audience and budget. */
function OfferSection({ draft }: { draft: Draft }) {
  const isCustom = useStore(draft, ({ mode }) => mode === 'custom');
  // The button that switches the mode is unmounted together with the old content, so focus would
  // be lost. The container outlives the switch and takes the focus instead; tabIndex -1 allows
  // that from code without adding a tab stop.
  const container = useRef<HTMLDivElement>(null);
  // Holds the mode that the effect last handled. It starts with the current one, so opening the
  // tab neither moves focus nor scrolls; only a real change gets past the check below.
  const shown = useRef(isCustom);
  useEffect(() => {
    if (shown.current === isCustom) return;
    shown.current = isCustom;
    // The switch sits below what it replaces, so the new content can start above the viewport.
    container.current?.focus({ preventScroll: true });
    // A top of -240 means the start is above the viewport, so it scrolls; at 120 the page stays
    // put. A missing element gives Number(undefined), which is NaN, and NaN < 0 is false.
    if (Number(container.current?.getBoundingClientRect().top) < 0) container.current?.scrollIntoView();
  }, [isCustom]);
  return (
    <div ref={container} tabIndex={-1} className="flex flex-col gap-5 outline-none">
      {isCustom ? (
        <>
          <ReachCard draft={draft} />
          <AudienceSection draft={draft} />
          <BudgetSection draft={draft} />
        </>
      ) : (
        <PackSection draft={draft} />
      )}
    </div>
  );
}

export function CreateTab({ draft }: { draft: Draft }) {
  return (
    <>
      <div className="flex flex-1 flex-col gap-5 px-4 pb-7">
        <div>
          <RewardBanner />
          <DemoNote className="mt-2 px-1">Demonstration: sample figures, and no money moves.</DemoNote>
        </div>
        <GoalSection draft={draft} />
        <CreativeSection draft={draft} />
        <OfferSection draft={draft} />
        <PaymentSection draft={draft} />
        <PriceSection draft={draft} />
      </div>
      <CheckoutBar draft={draft} />
      <CreativePicker draft={draft} />
    </>
  );
}
