/*
 * Lists the sample products, narrowed by creator and category, and opens a sheet for the one the
 * user wants to buy. The creator filter comes from the shared navigation state, so other screens
 * can open a single creator's store, while the category and the chosen product are local. Buying
 * goes from a card to the section's state and from there to the sheet. The sheet's payment button
 * shows a notice and goes no further.
 */
import { ListFilter, SearchX, ShieldCheck, Star } from 'lucide-react';
import { useDeferredValue, useState } from 'react';
import { Button, Chips, DemoNote, EmptyState, Figure, Figures, Sheet, useLast } from '#/client/kit/index.ts';
import { STORE_PRODUCTS, type StoreProduct } from '#/services/demo/products.ts';
import { formatNaira, notify, useStore } from '#/services/lib/index.ts';
import { navigation } from '#/services/state/navigation.ts';

/**
 * The label is also the filter value and is compared with `product.category` character by
 * character. A product whose category is not listed here appears only under "All".
 */
const CATEGORIES = ['All', '3D Asset', 'Masterclass', 'LUTs & Presets'].map((value) => ({ value, label: value }));

/**
 * Shown by the payment button in place of a checkout. The sheet stays open afterwards, and the
 * user leaves it by closing or cancelling.
 */
const CHECKOUT_UNAVAILABLE =
  'Creator Store checkout is temporarily unavailable while verified server-side purchases are completed. Your wallet has not been charged.';

/**
 * Shared by the card and the sheet. It prints the creator's id, not a display name.
 */
const Maker = ({ product }: { product: StoreProduct }) => <p className="truncate text-xs font-bold text-amber">BY @{product.creatorId}</p>;

/**
 * `onBuy` only selects the product for the sheet. In the card, the automatic top margin pushes the
 * price row down, so prices and buttons line up between cards of one row even when their
 * descriptions differ in length.
 */
function ProductCard({ product, onBuy }: { product: StoreProduct; onBuy(): void }) {
  return (
    <li className="group flex min-w-0 flex-col overflow-hidden rounded-media bg-panel ring-1 ring-hairline">
      <div className="relative aspect-video overflow-hidden bg-card">
        <img
          src={product.image}
          alt=""
          loading="lazy"
          referrerPolicy="no-referrer"
          className="absolute size-full object-cover object-[50%_35%] transition-transform duration-300 group-hover:scale-105"
        />
        <span className="glass absolute top-3 left-3 rounded-full px-3 py-1 text-xs font-bold text-white">{product.category}</span>
      </div>
      <div className="flex flex-1 flex-col p-4">
        <Maker product={product} />
        <h2 className="mt-1 text-lg font-extrabold text-white">{product.title}</h2>
        <p className="mt-1 line-clamp-2 text-sm text-muted">{product.description}</p>
        <div className="mt-auto flex items-end justify-between gap-2 pt-4 sm:flex-col sm:items-start sm:gap-1">
          <p className="text-xs text-muted">
            One-time payment
            <span className="block text-xl font-extrabold text-white tabular-nums">{formatNaira(product.price)}</span>
          </p>
          <p className="flex items-center gap-1 pb-0.5 text-sm text-soft tabular-nums">
            <Star role="img" aria-label="Rating" size={14} className="fill-amber text-amber" />
            {product.rating.toFixed(1)} ({product.salesCount} sold)
          </p>
        </div>
        <Button variant="accent" fullWidth onClick={onBuy} className="mt-3">
          Buy Asset
        </Button>
      </div>
    </li>
  );
}

function PurchaseSheet({ product: current, onClose }: { product: StoreProduct | null; onClose(): void }) {
  // The sheet's content comes from `product`, but whether it is open depends on `current`. When
  // the parent sets the purchase to null, the sheet can therefore close with its last product
  // still in view instead of vanishing at once.
  const product = useLast(current);
  // Nothing to draw until a product has been chosen for the first time.
  if (!product) return null;
  return (
    <Sheet open={current !== null} onClose={onClose} title="KELUMI COMMERCE CHANNEL" closeLabel="Close">
      <div className="mt-1 flex items-center gap-4">
        <img src={product.image} alt="" referrerPolicy="no-referrer" className="size-20 shrink-0 rounded-card object-cover" />
        <div className="min-w-0">
          <p className="text-xs text-muted">Acquiring digital license</p>
          <h3 className="my-0.5 font-extrabold text-white">{product.title}</h3>
          <Maker product={product} />
        </div>
      </div>
      <p className="mt-4 text-sm">{product.description}</p>
      <Figures className="mt-4">
        <Figure label="Total price deduction:" highlight>
          <span className="text-lg">{formatNaira(product.price)}</span>
        </Figure>
      </Figures>
      <p className="mt-4 flex gap-2.5 text-xs text-muted">
        <ShieldCheck aria-hidden size={16} className="shrink-0 text-green" />
        Protected by KELUMI Smart Escrow. Download link is generated instantly on authorization.
      </p>
      <div className="mt-6 flex flex-wrap-reverse gap-2 *:flex-1">
        <Button onClick={onClose}>Cancel acquisition</Button>
        <Button variant="accent" onClick={() => notify(CHECKOUT_UNAVAILABLE, 'gold')}>
          Pay & Download
        </Button>
      </div>
    </Sheet>
  );
}

export default function StoreSection() {
  // Deferred like the tab itself, so that going back does not show another store in between.
  const creator = useDeferredValue(useStore(navigation, (state) => state.storeCreator));
  // Kept when the creator filter changes: a user who picked "Masterclass" in one store still sees
  // that category after "Show All Stores".
  const [category, setCategory] = useState('All');
  // Holds the product itself, not its id. Null means that the sheet is closed.
  const [purchase, setPurchase] = useState<StoreProduct | null>(null);
  // Both filters must match, and a null creator or "All" switches its own filter off. With creator
  // "ada" and "Masterclass", a masterclass by someone else and a 3D asset by ada are both left
  // out. If nothing remains, the empty state replaces the grid.
  const products = STORE_PRODUCTS.filter(
    (product) => (!creator || product.creatorId === creator.id) && (category === 'All' || product.category === category),
  );
  // The heading is keyed by the creator's id, so moving between stores mounts a new element rather
  // than changing the text of the old one.
  return (
    <div className="pt-2 pb-8">
      <header className="px-4">
        <h1 key={creator?.id} className="text-2xl font-extrabold text-white">
          {creator ? `${creator.name}'s Mall` : 'KELUMI Creator Store'}
        </h1>
        <p className="mt-1 text-sm text-soft">
          {creator
            ? `Authorized collection of digital goods and source assets by ${creator.name}`
            : 'Discover & support elite African creators directly by acquiring their masterclasses and tools.'}
        </p>
        <DemoNote className="mt-2">Demonstration: sample products. No money moves.</DemoNote>
        {creator && (
          <Button size="small" onClick={() => navigation.set({ storeCreator: null })} className="mt-3">
            Show All Stores
          </Button>
        )}
      </header>
      <div className="mt-4 flex items-center gap-3 pl-4">
        <ListFilter aria-hidden size={18} className="shrink-0 text-muted" />
        <Chips label="Category" options={CATEGORIES} value={category} onChange={setCategory} className="min-w-0 pr-4" />
      </div>
      {products.length === 0 ? (
        <EmptyState icon={SearchX} title="No assets matched this category currently." />
      ) : (
        <ul className="mt-4 grid gap-4 px-4 sm:grid-cols-2 sm:gap-3">
          {products.map((product) => (
            <ProductCard key={product.id} product={product} onBuy={() => setPurchase(product)} />
          ))}
        </ul>
      )}
      <PurchaseSheet product={purchase} onClose={() => setPurchase(null)} />
    </div>
  );
}
