/*
 * Holds the sample people that the demo posts, comments and products are attributed to. Each entry
 * is completed by `person`, then indexed by id together with the demo account. Other demo modules
 * find their authors through `demoCreator`, by ids written out as plain strings. The lookup hands
 * out the shared records themselves, so a change made through one reference is seen by every other
 * holder of that record.
 */
import type { CreatorProfile } from '../records.ts';
import { DEMO_ACCOUNT } from './account.ts';

/**
 * Leaves out the two fields that `person` sets, so an entry cannot state a username that differs
 * from its id.
 */
type Person = Omit<CreatorProfile, 'username' | 'isVerified'>;

/**
 * Copies the entry and sets the two fixed fields last. 'tobi_plays' thus becomes both id and
 * username, and no one in this list is verified.
 */
const person = (entry: Person): CreatorProfile => ({ ...entry, username: entry.id, isVerified: false });

/**
 * Ids must be unique, because the index below keeps the last record for a repeated id; an entry
 * with the demo account's id would even displace that account there. Pictures may repeat: Kofi
 * shares Kwame's, so an avatar does not identify a person. `followers` is text ready for display,
 * while `totalTipped` is a number that can be added to.
 */
const OTHERS = [
  person({
    id: 'zainab_cooks',
    name: 'Zainab Bello',
    avatar: '/avatars/zainab.jpg',
    location: 'Abuja, NIGERIA',
    bio: 'Smoky jollof and Sunday soups. Ask me about pepper.',
    followers: '48.1K',
    totalTipped: 312000,
  }),
  person({
    id: 'kwame_frames',
    name: 'Kwame Mensah',
    avatar: '/avatars/kwame.jpg',
    location: 'Accra, GHANA',
    bio: 'I film cities at the hour when they go gold.',
    followers: '31.7K',
    totalTipped: 96500,
  }),
  person({
    id: 'nneka_writes',
    name: 'Nneka Eze',
    avatar: '/avatars/nneka.jpg',
    location: 'Enugu, NIGERIA',
    bio: 'Short stories about long bus rides.',
    followers: '8.9K',
    totalTipped: 41200,
  }),
  person({
    id: 'tobi_plays',
    name: 'Tobi Ade',
    avatar: '/avatars/tobi.jpg',
    location: 'Ibadan, NIGERIA',
    bio: 'Talking drum, third generation. Weddings, festivals, rooftops.',
    followers: '22.3K',
    totalTipped: 127800,
  }),
  person({
    id: 'lindiwe_moves',
    name: 'Lindiwe Dube',
    avatar: '/avatars/lindiwe.jpg',
    location: 'Johannesburg, SOUTH AFRICA',
    bio: 'Amapiano steps, slowly explained.',
    followers: '64.5K',
    totalTipped: 205300,
  }),
  person({
    id: 'sipho_kicks',
    name: 'Sipho Nkosi',
    avatar: '/avatars/sipho.jpg',
    location: 'Durban, SOUTH AFRICA',
    bio: 'Street football every evening. Boots optional.',
    followers: '17.6K',
    totalTipped: 58400,
  }),
  person({
    id: 'yaw_builds',
    name: 'Yaw Boateng',
    avatar: '/avatars/yaw.jpg',
    location: 'Kumasi, GHANA',
    bio: 'Solar lamps, radios and other things that should last.',
    followers: '5.2K',
    totalTipped: 23900,
  }),
  person({
    id: 'halima_threads',
    name: 'Halima Yusuf',
    avatar: '/avatars/halima.jpg',
    location: 'Kano, NIGERIA',
    bio: 'Indigo dyed the old way, cut the new way.',
    followers: '14.8K',
    totalTipped: 73100,
  }),
  person({
    id: 'chidi_codes',
    name: 'Chidi Obi',
    avatar: '/avatars/chidi.jpg',
    location: 'Lagos, NIGERIA',
    bio: 'Teaching children to build games on old phones.',
    followers: '9.4K',
    totalTipped: 36700,
  }),
  person({
    id: 'wanjiru_runs',
    name: 'Wanjiru Kamau',
    avatar: '/avatars/wanjiru.jpg',
    location: 'Nairobi, KENYA',
    bio: 'Up before the birds. Ten kilometres, then chai.',
    followers: '27.2K',
    totalTipped: 88600,
  }),
  person({
    id: 'fatou_sings',
    name: 'Fatou Diop',
    avatar: '/avatars/fatou.jpg',
    location: 'Dakar, SENEGAL / Paris, FRANCE',
    bio: 'Kora, voice and a loop pedal.',
    followers: '39.9K',
    totalTipped: 151000,
  }),
  person({
    id: 'kofi_paints',
    name: 'Kofi Asante',
    avatar: '/avatars/kwame.jpg',
    location: 'Cape Coast, GHANA',
    bio: 'Fishing boats, painted on the boats themselves.',
    followers: '6.7K',
    totalTipped: 29500,
  }),
  person({
    id: 'thabo_mixes',
    name: 'Thabo Molefe',
    avatar: '/avatars/sipho.jpg',
    location: 'Pretoria, SOUTH AFRICA',
    bio: 'Log drums after midnight. Free stems on request.',
    followers: '52.3K',
    totalTipped: 176400,
  }),
  person({
    id: 'ngozi_grows',
    name: 'Ngozi Umeh',
    avatar: '/avatars/amara.jpg',
    location: 'Owerri, NIGERIA',
    bio: 'A balcony, forty pots and more tomatoes than neighbours.',
    followers: '11.1K',
    totalTipped: 34800,
  }),
  person({
    id: 'bayo_laughs',
    name: 'Bayo Lawal',
    avatar: '/avatars/tobi.jpg',
    location: 'Lagos, NIGERIA',
    bio: 'Danfo comedy. Every passenger is a character.',
    followers: '73.8K',
    totalTipped: 264200,
  }),
];

/** Sample creators by id, for demonstration screens. These records are mutated in place, for example after a tip. */
export const CREATORS: Record<string, CreatorProfile> = Object.fromEntries(
  [DEMO_ACCOUNT, ...OTHERS].map((creator) => [creator.id, creator]),
);

/**
 * Never fails: an unknown id yields the demo account. After renaming an id above, also change it
 * in the posts, comments and products, or their content will appear under the demo account without
 * any error.
 */
export const demoCreator = (id: string): CreatorProfile => CREATORS[id] ?? DEMO_ACCOUNT;
