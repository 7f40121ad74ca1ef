/*
 * Renders the support card with fixed sample data, so that its variants can be looked at without a
 * real opportunity. The selected segment picks a scenario, from which a complete opportunity is
 * assembled on each render. Dismissing the card closes the whole screen, and its support action
 * does nothing.
 */
import { X } from 'lucide-react';
import { useState } from 'react';
import { SupportOpportunityCard } from '#/client/common/SupportOpportunityCard.tsx';
import { DemoNote, FullScreen, IconButton, Segments } from '#/client/kit/index.ts';
import { LOGO_URL } from '#/shared/logo.ts';

const CREATOR = {
  id: 'qa_creator',
  displayName: 'Kelumi Creator',
  username: 'kelumicreator',
  avatarUrl: LOGO_URL,
  isVerified: false,
};

/**
 * The keys double as the `suggestedSupport` value and as the type of the selected state. `as
 * const` keeps the reasons as literal types instead of plain strings.
 */
const SCENARIOS = {
  tip: { reason: 'deep_engagement', decisionReason: 'default', suggestedAmountNaira: 50 },
  subscribe: { reason: 'high_affinity', decisionReason: 'relationship', suggestedAmountNaira: 200 },
  paid_content: { reason: 'repeat_engagement', decisionReason: 'high_engagement', suggestedAmountNaira: 100 },
} as const;

/**
 * Each value must be a key of `SCENARIOS`, because the selected one is used to look up the
 * scenario.
 */
const CHIPS = [
  { value: 'tip', label: 'Tip' },
  { value: 'subscribe', label: 'Subscription' },
  { value: 'paid_content', label: 'Paid content' },
] as const;

/** Previews the support card in its three scenarios. Opened with `?founder_qa=support`. */
export default function FounderQALab({ open, onClose }: { open: boolean; onClose(): void }) {
  const [scenario, setScenario] = useState<keyof typeof SCENARIOS>('tip');
  // Choosing "subscribe", for example, gives an amount of 200, the reason "high_affinity" and
  // `suggestedSupport` "subscribe". The creator and the score stay the same in all three.
  const opportunity = { ...SCENARIOS[scenario], creatorId: CREATOR.id, creator: CREATOR, score: 14, suggestedSupport: scenario };
  return (
    <FullScreen open={open} onClose={onClose} title="Founder QA Lab" bare>
      <div className="mx-auto flex max-w-md flex-col gap-5 px-4 pt-[calc(env(safe-area-inset-top)+1.5rem)] pb-8">
        <header className="flex items-center justify-between gap-3">
          <div>
            <p className="text-xs font-extrabold tracking-widest text-amber uppercase">Founder QA Lab</p>
            <h2 className="mt-1 text-xl font-extrabold text-white">Creator Support Experience</h2>
          </div>
          <IconButton label="Close" icon={X} variant="soft" onClick={onClose} />
        </header>
        <Segments label="Scenario" options={CHIPS} value={scenario} onChange={setScenario} />
        <div className="rounded-sheet bg-black p-3 ring-1 ring-hairline">
          <SupportOpportunityCard opportunity={opportunity} onSupport={() => {}} onDismiss={onClose} />
        </div>
        <DemoNote className="justify-center">Preview only. No real support event or payment is triggered.</DemoNote>
      </div>
    </FullScreen>
  );
}
