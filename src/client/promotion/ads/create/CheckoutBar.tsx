/*
 * Keeps the draft's total in view and leads to the next steps without paying anything itself.
 * Preview and Pay both write the draft's overlay field, and Pay sets it to 'terms'. The total is a
 * button too: it scrolls to the price details, which it finds through the DOM id that PriceSection
 * exports.
 */
import { ChevronUp } from 'lucide-react';
import { BottomStack, Button, cx } from '#/client/kit/index.ts';
import { formatNaira, useStore } from '#/services/lib/index.ts';
import type { Draft } from '../draft.ts';
import { priceOf } from '../pricing.ts';
import { PRICE_ID } from './PriceSection.tsx';

/**
 * Centring keeps the price details away from the bottom edge, where this bar floats. When no
 * element has the id, the tap does nothing.
 */
const showPrice = () => document.getElementById(PRICE_ID)?.scrollIntoView({ block: 'center' });

/** The total and the way to pay, floating above the bottom bar and below the banners that share its place. */
export function CheckoutBar({ draft }: { draft: Draft }) {
  // Selects the bare number, as the bar needs no other part of the price. The VAT rate in the text
  // below is a literal and must be kept in step with the pricing by hand.
  const total = useStore(draft, (state) => priceOf(state).total);
  return (
    <BottomStack>
      <section
        aria-label="Checkout"
        className={cx(
          'floating relative order-first flex items-center gap-2 rounded-media py-2 pr-2 pl-4 max-[21rem]:flex-wrap',
          // The form fades out behind the bar.
          'before:pointer-events-none before:absolute before:-inset-x-4 before:-top-8 before:-bottom-3 before:-z-1 before:bg-linear-to-t before:from-ground before:from-60% before:to-transparent',
        )}
      >
        <button type="button" onClick={showPrice} className="min-h-11 flex-1 rounded-card text-left max-[21rem]:basis-full">
          <span className="flex items-center gap-1 font-extrabold text-white tabular-nums">
            <span>Total {formatNaira(total, { exact: true })}</span>
            <ChevronUp aria-hidden size={16} className="shrink-0 text-muted" />
          </span>
          <span className="block text-xs text-muted">Includes 7.5% Nigerian VAT</span>
        </button>
        <Button variant="quiet" onClick={() => draft.set({ overlay: 'preview' })} className="pr-3 pl-3 max-[21rem]:grow">
          Preview
        </Button>
        <Button variant="accent" onClick={() => draft.set({ overlay: 'terms' })} className="max-[21rem]:grow">
          Pay
        </Button>
      </section>
    </BottomStack>
  );
}
