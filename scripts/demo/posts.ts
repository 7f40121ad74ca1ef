/*
 * Holds the demo's posts with their comments: fifteen for the Home feed and twelve reels, with at
 * least one from each person. Apart from the authors of posts and comments, the data says how many
 * people react and not who. The timeline picks them from a rotated list of the other users and
 * spreads them over the post's age. Times are relative to the moment of filling. The position of a
 * post in the final list selects the rotation, so the order of entries affects who likes what, but
 * not when a post appears.
 */
import type { SeriesInfo } from '../../src/shared/wire/posts.ts';
import type { Handle } from './people.ts';

/**
 * Nests through `replies`, and the timeline walks it recursively, so deeper threads than the
 * single level used below would be replayed too. The type allows a comment with neither `text` nor
 * `file`, but each one below has at least one of them.
 */
export interface DemoComment {
  by: Handle;
  /**
   * Left out where the comment consists of a file alone, like Fatou's under the first post.
   */
  text?: string;
  /** A picture or GIF in `public/`, or a clip to attach as a voice note. */
  file?: string;
  /**
   * The number of likers, 0 if omitted. They are the first so many of the eleven other users, so a
   * larger number has no further effect. The first like falls at 0.9 of the comment's age and each
   * further one 0.08 earlier in that fraction: the sixth at 0.5, the eleventh at 0.1.
   */
  likes?: number;
  /**
   * Timed from the parent comment and not from the post, so a reply cannot precede what it
   * answers. Under Zainab's post of 240 minutes ago, Yaw comments at 200 and Nneka at 160; the
   * single reply to Yaw falls at three quarters of his 200, which is 150, and so comes after
   * Nneka's comment.
   */
  replies?: DemoComment[];
}

/**
 * One entry serves both kinds of post; whether `reel` is present tells them apart. Below, Home
 * posts have a category and a location, while reels have neither.
 */
export interface DemoPost {
  /**
   * The author is left out when likers, viewers and bookmarkers are picked, so a post does not get
   * a like from its own author.
   */
  by: Handle;
  /**
   * The age that views, likes, bookmarks, votes and comments are spread over, so changing it moves
   * all of them along. Keep it below about 113 hours, or the post would be published before the
   * last of the follows; the oldest one here has 98.
   */
  hoursAgo: number;
  caption: string;
  /** Paths relative to `public/`. */
  media: string[];
  /** A reel's categories. Omitted for a Home feed post. */
  reel?: ('Science' | 'Military' | 'NCB')[];
  /**
   * Only for reels that are episodes, and built with `shortFilm` so that the episodes agree on the
   * id, the title and the total.
   */
  seriesInfo?: SeriesInfo;
  category?: string;
  /**
   * Free text to be read by people, not a place to look up: one post has 'Enugu to Onitsha,
   * slowly'.
   */
  location?: string;
  /**
   * Whole naira, as for the tips. Only Halima's cloth has a price; without this field the post has
   * none.
   */
  priceNaira?: number;
  /**
   * `votes` runs parallel to `options`: the number at index 2 belongs to the third option. Each
   * vote takes the next of the eleven other users, and a twelfth would fall to the author. The two
   * polls below stay within that, with 2 + 6 + 2 = 10 and 2 + 3 + 5 + 1 = 11 votes.
   */
  poll?: { question: string; options: string[]; votes: number[] };
  /**
   * At most 11 has an effect, since there are eleven other users; Amara's reel with 11 is liked by
   * all of them. For every third post the reader heads the list and is among the likers; otherwise
   * the reader comes last and likes only a post that has all eleven likes.
   */
  likes: number;
  /**
   * The first eleven views belong to the other users and the rest to guests, so 64 views are 11
   * and 53. Keep this above `likes`: viewers and likers are taken from the same list in the same
   * order, and the larger count puts each person's view before their like.
   */
  views: number;
  /**
   * May be omitted. Comments of the first level are spread over the first half of the post's age:
   * with five of them, the first falls at about 0.92 of the age and the last at about 0.58.
   */
  comments?: DemoComment[];
}

/**
 * Listed newest first, which is only for reading, as `hoursAgo` sets the time. Inserting an entry
 * shifts the index of all later posts, reels included, and with it who likes them and whether the
 * reader does. The demo's test wants at least ten posts from the feed, so do not shorten this list
 * much.
 */
const HOME: DemoPost[] = [
  {
    by: 'amara',
    hoursAgo: 2,
    caption:
      'Ẹ kú alẹ́, Lagos. The band is ready, the generator is nearly ready, and the landlord has promised to stay in Ogun State until Monday. New verse at nine.',
    media: ['zuzuzoz_aradureri_vizur.mp4'],
    category: 'Music',
    location: 'Surulere, Lagos',
    likes: 10,
    views: 64,
    comments: [
      {
        by: 'zainab',
        text: 'That talking drum at the end! I felt it in my chest, and I was two rooms away from the phone.',
        likes: 3,
        replies: [
          { by: 'tobi', text: 'It took eleven tries. The neighbours know the song by heart.', likes: 2 },
          { by: 'amara', text: 'One neighbour has started singing harmony. She is better than me.', likes: 4 },
        ],
      },
      { by: 'kwame', text: 'Seen from the third row, between two aunties who know every word.', file: 'demo/guitar.jpg', likes: 3 },
      { by: 'halima', text: 'Front row tonight. I am bringing my mother, she taught me the second verse.', likes: 2 },
      { by: 'fatou', file: 'demo/encore.mp4', likes: 2 },
      {
        by: 'sipho',
        text: 'Does the landlord know he is in the song?',
        likes: 4,
        replies: [{ by: 'amara', text: 'He will, on Monday.', likes: 5 }],
      },
    ],
  },
  {
    by: 'zainab',
    hoursAgo: 4,
    caption: 'Plate number 31 of today. A man asked for it "less spicy". I gave him a glass of water and my sincere sympathy.',
    media: ['demo/jollof.jpg'],
    category: 'Food',
    location: 'Wuse Market, Abuja',
    likes: 9,
    views: 52,
    comments: [
      {
        by: 'yaw',
        text: 'I say this with love: Kumasi would like a word about the rice.',
        likes: 3,
        replies: [{ by: 'zainab', text: 'Kumasi may send its word. I will cook it.', likes: 5 }],
      },
      { by: 'nneka', text: 'The bottom of the pot belongs to the cook. That is settled law.', likes: 3 },
    ],
  },
  {
    by: 'nneka',
    hoursAgo: 6,
    caption:
      'The conductor said "two minutes". We have since buried one marriage, raised a child and solved the fuel question. Still on the bridge.',
    media: ['demo/danfo.mp4'],
    category: 'Comedy',
    location: 'Third Mainland Bridge, Lagos',
    likes: 10,
    views: 81,
    comments: [
      { by: 'chidi', text: 'I was on that bus. The child is doing well in school.', likes: 5 },
      { by: 'kwame', text: 'The light on the water though. Tell the driver to stay there.', likes: 1 },
    ],
  },
  {
    by: 'tobi',
    hoursAgo: 8,
    caption: 'Grandfather’s drum, grandfather’s market, grandfather’s stool. Only the phone is mine, and he has opinions about that too.',
    media: ['demo/market.jpg', 'demo/drummer.jpg', 'demo/kora.jpg'],
    category: 'Music',
    location: 'Dugbe Market, Ibadan',
    likes: 9,
    views: 44,
    comments: [
      { by: 'amara', text: 'Ask him if he is free on Friday. He can bring the stool.', likes: 3 },
      { by: 'fatou', text: 'I see a kora in picture three. The campaign is working.', likes: 4 },
    ],
  },
  {
    by: 'halima',
    hoursAgo: 9,
    caption:
      'Six days in the pit, one in the sun, and my uncle beating it flat with a log as if it owed him money. Three cloths are left, five yards each.',
    media: ['demo/indigo.jpg'],
    category: 'Fashion',
    location: 'Kofar Mata, Kano',
    priceNaira: 15_000,
    likes: 8,
    views: 45,
    comments: [
      { by: 'lindiwe', text: 'The spiral one. Please. I will dance in it until it apologises.', likes: 2 },
      {
        by: 'fatou',
        text: 'Does the blue come off on the hands?',
        replies: [{ by: 'halima', text: 'Only on people who ask. Yes. For a week.', likes: 3 }],
      },
    ],
  },
  {
    by: 'kwame',
    hoursAgo: 13,
    caption: 'Three hours for this light. The fisherman had waited four and caught nothing, and was still in a better mood than me.',
    media: ['demo/lagoon.jpg', 'demo/football.jpg', 'demo/market.jpg'],
    category: 'Film',
    location: 'Jamestown, Accra',
    likes: 8,
    views: 47,
    comments: [
      { by: 'wanjiru', text: 'Number two has the whole evening in it.', likes: 2 },
      { by: 'amara', text: 'The first one is my next cover. Name your price in jollof.', likes: 3 },
    ],
  },
  {
    by: 'zainab',
    hoursAgo: 15,
    caption:
      'Closed my kitchen at eleven and walked straight to the suya man. A cook must also be fed. Settle something for us at this table:',
    media: ['demo/suya.jpg'],
    category: 'Food',
    location: 'Area 1, Abuja',
    poll: {
      question: 'How much yaji?',
      options: ['A little, I have work tomorrow', 'Until I can hear colours', 'Ask my doctor'],
      votes: [2, 6, 2],
    },
    likes: 9,
    views: 58,
    comments: [
      { by: 'chidi', file: 'gifs/chai.gif', likes: 2 },
      { by: 'sipho', text: 'I voted for the doctor. The doctor was in the queue behind me.', likes: 5 },
    ],
  },
  {
    by: 'sipho',
    hoursAgo: 18,
    caption: 'Section D 4, Section F 3. The last goal went in off a goat. The goat has been offered a contract.',
    media: ['street_football.mp4'],
    category: 'Sports',
    location: 'Umlazi, Durban',
    likes: 10,
    views: 73,
    comments: [
      { by: 'chidi', text: 'The goat was offside.', likes: 5, replies: [{ by: 'sipho', text: 'The goat is the referee.', likes: 6 }] },
      { by: 'lindiwe', text: 'Same wall, same forty judges on it. I miss home.', likes: 2 },
    ],
  },
  {
    by: 'nneka',
    hoursAgo: 22,
    caption:
      'Page 40 of the bus story. One seat is free and I have changed my mind nine times. You decide, then I blame you in the preface.',
    media: ['demo/window.jpg'],
    category: 'Writing',
    location: 'Enugu to Onitsha, slowly',
    poll: {
      question: 'Where does he sit?',
      options: ['By the window, rain coming in', 'Beside the pastor', 'On the yams', 'He walks'],
      votes: [2, 3, 5, 1],
    },
    likes: 6,
    views: 38,
    comments: [{ by: 'tobi', text: 'On the yams. A man who sits on yams has a past.', likes: 4 }],
  },
  {
    by: 'amara',
    hoursAgo: 28,
    caption:
      'Lagos, Abeokuta, and a window seat between them. Two shows, one dress, and a chorus that I wrote on the back of a bus ticket.',
    media: ['demo/lagoon.jpg', 'demo/singer.jpg', 'demo/window.jpg'],
    category: 'Music',
    location: 'Lagos–Abeokuta Expressway',
    likes: 10,
    views: 62,
    comments: [
      { by: 'nneka', text: 'Keep the ticket. In ten years it goes behind glass.', likes: 4 },
      { by: 'lindiwe', file: 'gifs/love.gif', likes: 1 },
    ],
  },
  {
    by: 'wanjiru',
    hoursAgo: 30,
    caption: 'Eleven kilometres before the matatus woke up. Passed two zebras and one man in a suit. The man was faster.',
    media: ['demo/hills.jpg'],
    category: 'Sports',
    location: 'Ngong Hills, Kenya',
    likes: 7,
    views: 40,
    comments: [{ by: 'sipho', text: 'What was he running from?', replies: [{ by: 'wanjiru', text: 'Monday.', likes: 4 }] }],
  },
  {
    by: 'chidi',
    hoursAgo: 44,
    caption:
      'Blessing is nine and this is her first game. You are a goat, you jump over yams, you can never win. I asked why. "Because it is a goat, uncle."',
    media: ['demo/game.jpg'],
    category: 'Technology',
    location: 'Yaba, Lagos',
    likes: 10,
    views: 66,
    comments: [
      { by: 'yaw', text: 'Hire her before somebody else does.', likes: 4 },
      { by: 'sipho', text: 'I know this goat.', likes: 5 },
    ],
  },
  {
    by: 'fatou',
    hoursAgo: 53,
    caption: 'Twenty-one strings, and the one that breaks is always the one the song is about. Changed it during the applause.',
    media: ['demo/kora.jpg'],
    category: 'Music',
    location: 'Médina, Dakar',
    likes: 7,
    views: 36,
    comments: [{ by: 'tobi', text: 'A drum has one skin and no excuses. Come to Ibadan, we will compare.', likes: 3 }],
  },
  {
    by: 'tobi',
    hoursAgo: 75,
    caption: 'Grandfather says the drum should talk and I should listen. I put the phone down, and this is what it said.',
    media: ['demo/drummer.jpg'],
    category: 'Music',
    location: 'Bodija, Ibadan',
    likes: 9,
    views: 41,
    comments: [{ by: 'fatou', text: 'Tell him the kora has answered from Dakar.', likes: 3 }],
  },
  {
    by: 'amara',
    hoursAgo: 98,
    caption: 'Sang at a naming ceremony. The baby slept through all of it, then cried for an encore.',
    media: ['demo/singer.jpg'],
    category: 'Music',
    location: 'Abeokuta, Ogun State',
    likes: 8,
    views: 49,
  },
];

/**
 * Describes one episode of the series that three of Kwame's reels belong to. The shared id is what
 * holds them together, and only the number differs. `totalEpisodes` is a constant, so a fourth
 * film needs it raised by hand.
 */
const shortFilm = (episodeNumber: number): SeriesInfo => ({
  seriesId: 'series_four_second_films',
  seriesTitle: 'Four-Second Films',
  episodeNumber,
  totalEpisodes: 3,
  isSeriesContent: true,
});

/**
 * An empty `reel` still marks a reel, one without a category; leaving the field out would make it
 * a Home post. These entries are not in order of time. Kwame's episodes stand here as 3, 1, 2, but
 * their ages of 3, 40 and 28 hours publish them as 1, 2, 3.
 */
const REELS: DemoPost[] = [
  {
    by: 'amara',
    hoursAgo: 5,
    caption: 'Four seconds before the first chord. The whole street was holding its breath, and so was the generator.',
    media: ['demo/guitar.mp4'],
    reel: [],
    likes: 11,
    views: 92,
    comments: [
      { by: 'tobi', text: 'That is my elbow on the left. It has been asked for autographs.', likes: 5 },
      { by: 'fatou', text: 'Save me the chord, I am bringing the other twenty strings.', likes: 3 },
    ],
  },
  {
    by: 'kwame',
    hoursAgo: 3,
    caption: 'Golden hour on the lagoon. Shot on a phone, graded on the bus home, missed my stop.',
    media: ['vedur_uzidu_zez_oz.mp4'],
    reel: [],
    seriesInfo: shortFilm(3),
    likes: 10,
    views: 88,
    comments: [{ by: 'nneka', text: 'The missed stop is the real film.', likes: 2 }],
  },
  {
    by: 'lindiwe',
    hoursAgo: 7,
    caption: 'Step one: bend the knees. Step two: forget what the knees are doing. There is no step three, you are already dancing.',
    media: ['demo/dancer.mp4'],
    reel: [],
    likes: 10,
    views: 97,
    comments: [
      { by: 'zainab', text: 'I tried it while frying plantain. The plantain is fine. I am sitting down.', likes: 5 },
      { by: 'amara', text: 'Teach this to my bass player, he bends nothing.', likes: 2 },
    ],
  },
  {
    by: 'yaw',
    hoursAgo: 10,
    caption:
      'Your radio whistles because two waves are arguing inside it. Turn this screw until they agree. Four seconds, no charge, do not touch the red wire.',
    media: ['demo/radio.mp4'],
    reel: ['Science'],
    likes: 8,
    views: 59,
    comments: [
      {
        by: 'chidi',
        text: 'I touched the red wire.',
        likes: 6,
        replies: [{ by: 'yaw', text: 'I know. The whole street knows.', likes: 5 }],
      },
    ],
  },
  {
    by: 'zainab',
    hoursAgo: 16,
    caption: 'Not concerned, but whoever sells three tomatoes as "a heap" should be made to define the word in public.',
    media: ['market_morning.mp4'],
    reel: ['NCB'],
    likes: 10,
    views: 95,
    comments: [{ by: 'halima', text: 'Kano heap: eleven. I have witnesses.', likes: 4 }],
  },
  {
    by: 'tobi',
    hoursAgo: 26,
    caption:
      'Why the talking drum bends its note: squeeze the cords, the skin tightens, the pitch climbs. Physics, with a grandfather watching.',
    media: ['night_drummer.mp4'],
    reel: ['Science'],
    likes: 9,
    views: 70,
    comments: [{ by: 'yaw', text: 'More tension, higher pitch. I have seen this in customers.', likes: 3 }],
  },
  {
    by: 'kwame',
    hoursAgo: 40,
    caption: 'Rehearsal for the sixth of March. The small one in the middle has kept time for the whole square since he was twelve.',
    media: ['demo/parade.mp4'],
    reel: ['Military'],
    seriesInfo: shortFilm(1),
    likes: 7,
    views: 54,
    comments: [{ by: 'tobi', text: 'Left foot on the beat, every time. Respect.', likes: 2 }],
  },
  {
    by: 'nneka',
    hoursAgo: 12,
    caption: 'My cousin’s passing-out at dawn. He has saluted everything since: the flag, the bus, my mother’s egusi.',
    media: ['demo/flag.mp4'],
    reel: ['Military'],
    likes: 8,
    views: 61,
    comments: [{ by: 'chidi', text: 'The egusi outranks him.', likes: 6 }],
  },
  {
    by: 'wanjiru',
    hoursAgo: 14,
    caption: 'Not concerned, but if the alarm says five and you say ten past, one of you is lying. The hill knows which.',
    media: ['demo/morning_run.mp4'],
    reel: ['NCB'],
    likes: 7,
    views: 49,
    comments: [{ by: 'yaw', text: 'My alarm is a goat. It does not negotiate.', likes: 4 }],
  },
  {
    by: 'fatou',
    hoursAgo: 21,
    caption: 'They asked for one more. I had one string left that was still in tune, so I played around it.',
    media: ['demo/encore.mp4'],
    reel: [],
    likes: 9,
    views: 66,
    comments: [{ by: 'tobi', text: 'Grandfather stood up for this. He has not stood up since 2019.', likes: 5 }],
  },
  {
    by: 'kwame',
    hoursAgo: 28,
    caption: 'Went to Lagos to film the bridge. The bus did not fit upright, so turn your phone. It is the only thing here that will move.',
    media: ['demo/danfo.mp4'],
    reel: [],
    seriesInfo: shortFilm(2),
    likes: 6,
    views: 21,
  },
  {
    by: 'halima',
    hoursAgo: 34,
    caption: 'One cloth, from the pit to the market to a wedding. Swipe slowly, it is still wet.',
    media: ['demo/indigo.jpg', 'demo/market.jpg', 'demo/singer.jpg'],
    reel: [],
    likes: 6,
    views: 18,
  },
];

/**
 * The timeline numbers the posts across both lists, so the first reel has index 15. Because 15 is
 * divisible by 3, the reader is put first for the first, fourth, seventh and tenth reel, except
 * where the reader is the author. One more Home post would move that to other reels.
 */
export const POSTS = [...HOME, ...REELS];
