/*
 * Switches between the sections of the Promote screen through the draft's tab, which the header
 * and the empty campaign list also set.
 */
import { useEffect, useRef } from 'react';
import { Chips, type Choice } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import type { Draft, PromoteTab } from '../draft.ts';

const TABS: Choice<PromoteTab>[] = [
  { value: 'promote', label: 'Create Promotion' },
  { value: 'campaigns', label: 'My Promotions' },
  { value: 'wallet', label: 'Advert Wallet' },
  { value: 'coach', label: 'AI Coach' },
  { value: 'rewards', label: 'Milestones' },
];

export function TabBar({ draft }: { draft: Draft }) {
  // Lets the effect bring the bar back into view when the tab changes, whoever changed it. With
  // 'nearest', nothing scrolls if the bar is already in view.
  const bar = useRef<HTMLElement>(null);
  const tab = useStore(draft, (state) => state.tab);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new tab starts at its top
  useEffect(() => void bar.current?.scrollIntoView({ block: 'nearest' }), [tab]);
  return (
    <nav ref={bar} aria-label="Promote">
      <Chips label="Sections" options={TABS} value={tab} onChange={(next) => draft.set({ tab: next })} className="mb-2 px-4 py-1" />
    </nav>
  );
}
