/*
 * Offers the fixed packs as an alternative to a custom audience and budget. A tap on a card stores
 * the pack's id in the draft, and the card whose id matches is shown as selected. Customize sets
 * the draft's mode to 'custom', upon which CreateTab swaps this section for the custom controls.
 */
import { SlidersHorizontal, Star } from 'lucide-react';
import { Button, cx } from '#/client/kit/index.ts';
import { formatNaira, useStore } from '#/services/lib/index.ts';
import type { Draft } from '../draft.ts';
import { PACKS, type PromotionPack, packLabel } from '../pricing.ts';
import { Section } from './Section.tsx';

/**
 * The label comes from outside because it depends on the chosen goal, not on the pack; all cards
 * show the same one.
 */
interface PackCardProps {
  pack: PromotionPack;
  label: string;
  isSelected: boolean;
  onSelect(): void;
}

/**
 * The star count drives both the icons and their spoken label: 3 draws three icons and reads "3
 * stars", while 1 reads "1 star". The icons themselves are hidden, so the rating is announced
 * once. The amount is the pack's subtotal, not the checkout total.
 */
function PackCard({ pack, label, isSelected, onSelect }: PackCardProps) {
  const { stars, formattedRange, subtotal, isRecommended } = pack;
  return (
    <button
      type="button"
      aria-pressed={isSelected}
      onClick={onSelect}
      className="selectable flex items-center gap-3 rounded-media px-4 py-3.5 text-left active:scale-[0.98]"
    >
      <span className="min-w-0 flex-1">
        <span className="flex h-4 items-center gap-2">
          <span role="img" aria-label={stars === 1 ? '1 star' : `${stars} stars`} className="flex gap-0.5 text-amber">
            {Array.from({ length: stars }, (_, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: the stars are identical
              <Star key={index} aria-hidden size={13} className="fill-current" />
            ))}
          </span>
          {isRecommended && <span className="accent rounded-full px-2 text-2xs leading-4 font-extrabold">Recommended</span>}
        </span>
        <span className="mt-1 block text-xl font-extrabold text-white tabular-nums">{formattedRange}</span>
        <span className="block text-sm text-muted">{label}</span>
      </span>
      <span className={cx('font-extrabold tabular-nums', isSelected ? 'text-amber' : 'text-white')}>
        {formatNaira(subtotal, { exact: true })}
      </span>
    </button>
  );
}

/**
 * Customize changes only the mode and leaves packId in the draft, so the same card is marked when
 * the user comes back to the packs. An id that matches no pack leaves all cards unpressed.
 */
export function PackSection({ draft }: { draft: Draft }) {
  const { packId, goal } = useStore(draft, (state) => ({ packId: state.packId, goal: state.goal }));
  return (
    <Section
      title="Choose a promotion pack"
      info="Packs bundle optimized impressions and algorithmic distribution over a standard 12-hour surge window."
    >
      <p className="-mt-2.5 mb-3 text-sm text-muted">Results shown are estimates</p>
      <div className="flex flex-col gap-2 rounded-media bg-ground">
        {PACKS.map((pack) => (
          <PackCard
            key={pack.id}
            pack={pack}
            label={packLabel(goal)}
            isSelected={pack.id === packId}
            onSelect={() => draft.set({ packId: pack.id })}
          />
        ))}
      </div>
      <Button icon={SlidersHorizontal} fullWidth onClick={() => draft.set({ mode: 'custom' })} className="mt-3">
        Customize
      </Button>
    </Section>
  );
}
