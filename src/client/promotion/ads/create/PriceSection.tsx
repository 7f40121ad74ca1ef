import { Info } from 'lucide-react';
import { useStore } from '#/services/lib/index.ts';
import { ConsentBox } from '../ConsentBox.tsx';
import type { Draft } from '../draft.ts';
import { formatPrice } from '../money.ts';
import { priceOf } from '../pricing.ts';
import { Section } from './Section.tsx';

export const PRICE_ID = 'promote-price';

export function PriceSection({ draft }: { draft: Draft }) {
  const { subtotal, tax } = useStore(draft, priceOf);
  const hasAgreed = useStore(draft, (state) => state.hasAgreed);
  return (
    <div id={PRICE_ID}>
      <Section title="Price details">
        <dl className="flex flex-col gap-2.5 rounded-media bg-card px-4 py-3.5 ring-1 ring-hairline ring-inset">
          <div className="flex justify-between gap-4">
            <dt>Subtotal</dt>
            <dd className="font-bold text-white tabular-nums">{formatPrice(subtotal)}</dd>
          </div>
          <div className="flex justify-between gap-4">
            <dt className="flex items-center gap-1.5">
              Tax
              <Info aria-hidden size={15} className="text-muted" />
            </dt>
            <dd className="font-bold text-white tabular-nums">{formatPrice(tax)}</dd>
          </div>
        </dl>
        <ConsentBox checked={hasAgreed} onChange={(checked) => draft.set({ hasAgreed: checked })} className="mt-2">
          I agree to the Kelumi Promote Program and the Payment Terms, Advertising Policy and Music Usage Confirmation.
        </ConsentBox>
      </Section>
    </div>
  );
}
