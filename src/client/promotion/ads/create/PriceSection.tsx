/*
 * Breaks the draft's price into subtotal and tax and takes the user's consent, which it stores in
 * the draft as hasAgreed.
 */
import { Info } from 'lucide-react';
import { Figure, Figures } from '#/client/kit/index.ts';
import { formatNaira, useStore } from '#/services/lib/index.ts';
import { ConsentBox } from '../ConsentBox.tsx';
import type { Draft } from '../draft.ts';
import { priceOf } from '../pricing.ts';
import { Section } from './Section.tsx';

/**
 * CheckoutBar looks this id up in the document to scroll here, so it must stay on a mounted
 * element and be unique on the page.
 */
export const PRICE_ID = 'promote-price';

export function PriceSection({ draft }: { draft: Draft }) {
  // CheckoutBar takes its total from the same function and the same draft, so the figures in both
  // places change together.
  const { subtotal, tax } = useStore(draft, priceOf);
  const hasAgreed = useStore(draft, (state) => state.hasAgreed);
  return (
    <div id={PRICE_ID}>
      <Section title="Price details">
        <Figures>
          <Figure label="Subtotal">{formatNaira(subtotal, { exact: true })}</Figure>
          <Figure
            label={
              <span className="flex items-center gap-1.5">
                Tax
                <Info aria-hidden size={15} />
              </span>
            }
          >
            {formatNaira(tax, { exact: true })}
          </Figure>
        </Figures>
        <ConsentBox checked={hasAgreed} onChange={(checked) => draft.set({ hasAgreed: checked })} className="mt-2">
          I agree to the Kelumi Promote Program and the Payment Terms, Advertising Policy and Music Usage Confirmation.
        </ConsentBox>
      </Section>
    </div>
  );
}
