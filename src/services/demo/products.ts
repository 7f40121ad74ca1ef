/*
 * Provides the sample store products and the type that describes them. Each offer is written
 * without its seller, and `by` adds the seller's id and name from a creator record. Both are
 * copied at load time, so a product keeps the old name if the record changes later.
 */
import type { CreatorProfile } from '../records.ts';
import { DEMO_ACCOUNT } from './account.ts';
import { demoCreator } from './creators.ts';

export interface StoreProduct {
  id: string;
  creatorId: string;
  creatorName: string;
  title: string;
  description: string;
  /** Naira. */
  price: number;
  /** The URL of a square image. */
  image: string;
  salesCount: number;
  rating: number;
  /**
   * A closed list: a product of a new kind does not compile until its category is added here.
   */
  category: '3D Asset' | 'Masterclass' | 'LUTs & Presets';
}

type Offer = Omit<StoreProduct, 'creatorId' | 'creatorName'>;

/**
 * Takes the whole record, so id and name always belong together. With an unknown seller both come
 * from the demo account.
 */
const by = ({ id, name }: CreatorProfile, offer: Offer): StoreProduct => ({ ...offer, creatorId: id, creatorName: name });

/** Sample products for the store. */
export const STORE_PRODUCTS: StoreProduct[] = [
  by(DEMO_ACCOUNT, {
    id: 'prod_1',
    title: 'Talking Drum, ready to animate',
    description: 'A carved drum with skin, cords and stick. Light enough for a phone game, detailed enough for a close-up.',
    price: 3500,
    image: '/demo/drummer.jpg',
    salesCount: 214,
    rating: 4.9,
    category: '3D Asset',
  }),
  by(DEMO_ACCOUNT, {
    id: 'prod_1_class',
    title: 'Write a chorus people keep',
    description: 'Six evenings from the first hum to a finished song, with homework that is heard and answered.',
    price: 12500,
    image: '/demo/singer.jpg',
    salesCount: 87,
    rating: 5,
    category: 'Masterclass',
  }),
  by(demoCreator('kwame_frames'), {
    id: 'prod_2',
    title: 'Golden Hour Lagoon',
    description: 'Eleven looks that keep skin true while the sky burns. Made on the bus home, tested on weddings.',
    price: 4500,
    image: '/demo/lagoon.jpg',
    salesCount: 396,
    rating: 4.8,
    category: 'LUTs & Presets',
  }),
  by(demoCreator('zainab_cooks'), {
    id: 'prod_3',
    title: 'Food that looks hot',
    description: 'Presets for steam, spice and enamel plates, for pictures taken in real kitchens.',
    price: 5000,
    image: '/demo/jollof.jpg',
    salesCount: 152,
    rating: 4.7,
    category: 'LUTs & Presets',
  }),
];
