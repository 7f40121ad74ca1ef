/*
 * Assembles the sample posts from short literals. `by` attaches the author and the author's
 * location, `clip` supplies the media fields of a video, and `counts` supplies the four figures;
 * the results are spread into one object that goes to `blankPost`. Authors are looked up while the
 * module loads, so the creators have to be ready first. Three of the posts quote another post,
 * which they carry whole in `originalPost` instead of referring to it by id.
 */
import { blankPost } from '../blankPost.ts';
import type { FeedPost } from '../records.ts';
import { DEMO_ACCOUNT } from './account.ts';
import { demoCreator } from './creators.ts';

/**
 * Follows the parameter of `blankPost`, so a field added there can be used here at once. Author
 * and location are left out because `by` derives them.
 */
type Fields = Omit<Parameters<typeof blankPost>[0], 'creator' | 'location'>;

/**
 * Takes an author id and not a record. A misspelt id raises no error: `demoCreator` answers with
 * the demo account, and the post appears under that name and location.
 */
function by(author: string, fields: Fields): FeedPost {
  const creator = demoCreator(author);
  // The location is read from the creator once, at load time, so a later change to the creator's
  // location does not move the post. `fields` comes last and would win over both derived values,
  // which its type is there to prevent.
  return blankPost({ creator, location: creator.location, ...fields });
}

/** `stem` is the file name, without extension, of a video and its poster in `public/`. */
const clip = (stem: string) => ({ mediaUrls: [`/${stem}.mp4`], posterUrl: `/${stem}.jpg`, mediaType: 'video', isVideo: true });

/**
 * Arguments are positional and all numbers, so a swapped pair goes unnoticed by the compiler.
 * `counts(4820, 318, 212, 64000)` means 4820 likes, 318 comments, 212 shares and 64000 tipped. The
 * comment figure is independent of the sample threads: that post claims 318, while its thread in
 * `FEED_COMMENTS` holds three comments and three replies.
 */
const counts = (likes: number, commentsCount: number, shares: number, tippedAmount: number) => ({
  likes,
  commentsCount,
  shares,
  tippedAmount,
});

/**
 * Kept in a constant because it is used twice: as a post of its own and as the original that
 * 'post_lagoon_answer' quotes. The quoted copy gets the id 'orig_lagoon_still', so the two can be
 * told apart. That copy is shallow, so both share the same `mediaUrls` array and creator; changing
 * either in place would show in both. It must stay above `FEED_POSTS`, which reads it while being
 * built.
 */
const lagoonStill = by('kwame_frames', {
  id: 'post_lagoon_still',
  caption: 'The lagoon ten minutes before the rain. No filter, only patience.',
  mediaUrls: ['/vedur_uzidu_zez_oz.jpg'],
  mediaType: 'image',
  category: 'Photography',
  timestamp: '3h ago',
  ...counts(2140, 86, 41, 18500),
});

/** Sample posts for previews. The Home feed never shows them. */
export const FEED_POSTS: FeedPost[] = [
  by(DEMO_ACCOUNT.id, {
    id: 'post_new_verse',
    caption: 'Ẹ kú alẹ́, Lagos. The band is ready and so is the drum. First listen of the new verse.',
    category: 'Music',
    ...clip('zuzuzoz_aradureri_vizur'),
    ...counts(4820, 318, 212, 64000),
  }),
  by('tobi_plays', {
    id: 'post_night_drum',
    caption: 'My grandfather tuned this one. I only make it talk.',
    category: 'Music',
    timestamp: '12m ago',
    ...clip('night_drummer'),
    ...counts(3110, 204, 97, 41500),
  }),
  by('halima_threads', {
    id: 'post_market_morning',
    caption: 'Six in the morning: the cloth sellers open and the whole street turns blue.',
    category: 'Culture',
    timestamp: '40m ago',
    isEcommerce: false,
    ...clip('market_morning'),
    ...counts(1280, 61, 30, 9000),
  }),
  by('sipho_kicks', {
    id: 'post_street_final',
    caption: 'Two bricks, one ball, forty judges on the wall.',
    category: 'Sports',
    timestamp: '1h ago',
    isEcommerce: false,
    ...clip('street_football'),
    ...counts(5630, 412, 188, 27500),
  }),
  lagoonStill,
  by('wanjiru_runs', {
    id: 'post_lagoon_answer',
    caption: 'He waited for the rain. I ran through it.',
    category: 'Sports',
    timestamp: '2h ago',
    ...clip('vedur_uzidu_zez_oz'),
    ...counts(940, 38, 17, 3500),
    isQuote: true,
    quotedBy: demoCreator('wanjiru_runs'),
    originalPost: { ...lagoonStill, id: 'orig_lagoon_still' },
  }),
  by('zainab_cooks', {
    id: 'post_smoky_jollof',
    caption: 'The bottom of the pot is the best of the pot. Say it with me.',
    mediaUrls: ['/demo/jollof.jpg', '/demo/market.jpg', '/avatars/zainab.jpg'],
    category: 'Food',
    timestamp: '4h ago',
    isEcommerce: false,
    ...counts(6720, 540, 301, 52000),
  }),
  by('kofi_paints', {
    id: 'post_painted_boat',
    caption: 'Sold with its name, its eyes and its luck.',
    mediaUrls: ['/demo/lagoon.jpg'],
    category: 'Art',
    timestamp: '5h ago',
    isEcommerce: true,
    ecommercePrice: '15k',
    ...counts(1490, 73, 26, 12000),
  }),
  by('fatou_sings', {
    id: 'post_kora_evening',
    caption: 'Twenty-one strings and one very quiet room.',
    mediaUrls: ['/demo/kora.jpg', '/demo/singer.jpg'],
    category: 'Music',
    timestamp: '6h ago',
    ...counts(2870, 119, 64, 33000),
  }),
  by('nneka_writes', {
    id: 'post_bus_story',
    caption: 'She paid for two seats: one for herself, one for the letter.',
    mediaUrls: ['/demo/window.jpg'],
    category: 'Writing',
    timestamp: '8h ago',
    ...counts(760, 92, 35, 4000),
  }),
  by('bayo_laughs', {
    id: 'post_conductor',
    caption: 'The conductor said "enter with your change". I entered with my destiny.',
    mediaUrls: ['/demo/danfo.jpg', '/demo/market.jpg'],
    category: 'Comedy',
    timestamp: '9h ago',
    isEcommerce: false,
    ...counts(8150, 690, 455, 38500),
  }),
  by('lindiwe_moves', {
    id: 'post_slow_steps',
    caption: 'Count to eight. Now forget the count.',
    mediaUrls: ['/demo/dancer.jpg'],
    category: 'Dance',
    timestamp: '11h ago',
    ...counts(3940, 157, 120, 21000),
  }),
  by('thabo_mixes', {
    id: 'post_log_drum',
    caption: 'He makes it talk, I make it shake the windows.',
    mediaUrls: ['/demo/drummer.jpg'],
    category: 'Music',
    timestamp: '14h ago',
    ...counts(2260, 88, 53, 16500),
    isQuote: true,
    quotedBy: demoCreator('thabo_mixes'),
    originalPost: by('tobi_plays', {
      id: 'orig_rooftop_drum',
      caption: 'Rooftop, no microphone.',
      mediaUrls: ['/demo/drummer.jpg'],
      category: 'Music',
      timestamp: '1d ago',
      ...counts(1870, 64, 29, 8000),
    }),
  }),
  by('yaw_builds', {
    id: 'post_sun_radio',
    caption: 'Runs on noon. Plays till midnight.',
    mediaUrls: ['/demo/radio.jpg'],
    category: 'Technology',
    timestamp: '18h ago',
    isEcommerce: false,
    ...counts(1120, 47, 33, 7500),
  }),
  by('chidi_codes', {
    id: 'post_first_game',
    caption: 'Ada is nine. Her goalkeeper is a goat. I have no notes.',
    mediaUrls: ['/demo/game.jpg'],
    category: 'Technology',
    timestamp: '1d ago',
    ...counts(4410, 233, 176, 29000),
  }),
  by('ngozi_grows', {
    id: 'post_balcony_stew',
    caption: 'From my balcony to her pot in eleven minutes.',
    mediaUrls: ['/demo/jollof.jpg'],
    category: 'Food',
    timestamp: '2d ago',
    ...counts(1630, 71, 22, 5500),
    isQuote: true,
    quotedBy: demoCreator('ngozi_grows'),
    originalPost: by('zainab_cooks', {
      id: 'orig_pepper_list',
      caption: 'Which pepper do you never tell your guests about?',
      mediaUrls: ['/demo/jollof.jpg'],
      category: 'Food',
      timestamp: '3d ago',
      ...counts(2980, 410, 58, 11000),
    }),
  }),
];
