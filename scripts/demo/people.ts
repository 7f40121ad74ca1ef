/**
 * Describes the twelve demo accounts: their profiles, whom they follow, their paid plans and their
 * deposits. `PEOPLE` is the single source: the type `Handle` comes from its keys, `HANDLES` lists
 * them at run time, and `personOf` gives an entry the uniform shape declared here. The order of
 * the entries counts too, as the timeline derives the time of each follow and the choice of likers
 * from it. Posts, comments, messages and tips refer to a person by handle.
 */
export interface DemoPerson {
  /**
   * The full name. Elsewhere in the demo data the person is known by the key in `PEOPLE`, such as
   * `amara`.
   */
  name: string;
  gender: 'male' | 'female';
  /**
   * Year, month and day, as in 1996-03-14. The type is a plain string, so the compiler does not
   * notice an impossible date.
   */
  birthDate: string;
  location: string;
  bio: string;
  /**
   * The entries use 'Happy' and 'Just there'. Unlike `gender`, this is not a union, so a different
   * spelling compiles.
   */
  mood: string;
  /**
   * Also free strings for the compiler. People share an interest only if it is spelled alike, as
   * with 'Music' for Amara and Tobi.
   */
  interests: string[];
  /** Oldest first. */
  follows: Handle[];
  /**
   * Independent of `interests`: Zainab has the category 'Food', which is not among her interests.
   */
  category: string;
  /** A paid plan, which unlocks the creator badge, a profile style or voice comments. */
  plan?: ['creator_tools' | 'comment_creator', planId: string, naira: number];
  /** Needs the plan "creator_pro". The banner is a picture in `public/`. */
  style?: { banner: string; themePreset: string; buttonStyle: string };
  /** The deposits into the wallet, oldest first. */
  deposits: number[];
}

/**
 * Follows the keys of `PEOPLE`, so a new entry extends the type by itself, and removing one makes
 * the typed posts and messages that mention it fail to compile.
 */
export type Handle = keyof typeof PEOPLE;

/**
 * Loosens `follows` to strings. With `Handle[]` the type of `PEOPLE` would depend on itself,
 * because `Handle` is derived from it. The price is that a misspelled name in `follows` is not
 * caught by the compiler.
 */
type People = Record<string, Omit<DemoPerson, 'follows'> & { follows: string[] }>;

/**
 * `satisfies` checks the entries without widening them, so the keys stay literal names; an
 * annotation with `People` would turn `Handle` into plain `string`. Moving an entry shifts its
 * follows by seven hours per place and changes who likes which post. Someone with a `style` also
 * needs the plan for it, as Amara has.
 */
export const PEOPLE = {
  amara: {
    name: 'Amara Okafor',
    gender: 'female',
    birthDate: '1996-03-14',
    location: 'Surulere, Lagos',
    bio: 'Highlife songs about landlords, aunties and love, in that order. New verse every Friday.',
    mood: 'Happy',
    interests: ['Music', 'Comedy', 'Art'],
    category: 'Musician',
    follows: ['zainab', 'tobi', 'kwame', 'nneka', 'sipho', 'lindiwe', 'fatou'],
    plan: ['creator_tools', 'creator_pro', 1000],
    style: { banner: 'demo/danfo.jpg', themePreset: 'amber_ember', buttonStyle: 'glass' },
    deposits: [20_000, 5000],
  },
  zainab: {
    name: 'Zainab Bello',
    gender: 'female',
    birthDate: '1991-08-02',
    location: 'Wuse, Abuja',
    bio: 'Forty plates a day from one small kitchen. The pepper is not negotiable.',
    mood: 'Happy',
    interests: ['Business', 'Money & entrepreneurship'],
    category: 'Food',
    follows: ['amara', 'kwame', 'halima', 'yaw', 'nneka'],
    plan: ['comment_creator', 'comment_creator_pro', 500],
    deposits: [18_000],
  },
  tobi: {
    name: 'Tobi Ade',
    gender: 'male',
    birthDate: '1998-11-23',
    location: 'Bodija, Ibadan',
    bio: 'Talking drum, third generation. My glasses have fallen into better drums than yours.',
    mood: 'Happy',
    interests: ['Music', 'Comedy'],
    category: 'Musician',
    follows: ['amara', 'fatou', 'lindiwe', 'zainab'],
    deposits: [6000, 3000],
  },
  kwame: {
    name: 'Kwame Mensah',
    gender: 'male',
    birthDate: '1989-05-30',
    location: 'Jamestown, Accra',
    bio: 'I film cities when they think nobody is looking.',
    mood: 'Just there',
    interests: ['Movies', 'Art'],
    category: 'Filmmaker',
    follows: ['amara', 'yaw', 'wanjiru', 'sipho', 'fatou'],
    plan: ['creator_tools', 'creator_badge', 500],
    deposits: [30_000],
  },
  nneka: {
    name: 'Nneka Eze',
    gender: 'female',
    birthDate: '1994-01-19',
    location: 'New Haven, Enugu',
    bio: 'Short stories about long bus rides. Finished two books, lost one on a bus.',
    mood: 'Just there',
    interests: ['Writing', 'Comedy'],
    category: 'Writer',
    follows: ['amara', 'chidi', 'wanjiru', 'tobi', 'zainab', 'kwame'],
    deposits: [6000],
  },
  sipho: {
    name: 'Sipho Nkosi',
    gender: 'male',
    birthDate: '2001-06-16',
    location: 'Umlazi, Durban',
    bio: 'Left foot of Section D. The right one is for standing.',
    mood: 'Happy',
    interests: ['Sports', 'Gaming'],
    category: 'Athlete',
    follows: ['lindiwe', 'kwame', 'amara', 'wanjiru', 'tobi'],
    deposits: [4000],
  },
  lindiwe: {
    name: 'Lindiwe Dube',
    gender: 'female',
    birthDate: '1999-09-09',
    location: 'Soweto, Johannesburg',
    bio: 'Amapiano steps for people with two left feet and one free evening.',
    mood: 'Happy',
    interests: ['Music', 'Education'],
    category: 'Dancer',
    follows: ['sipho', 'amara', 'halima', 'tobi'],
    plan: ['creator_tools', 'creator_badge', 500],
    deposits: [12_000],
  },
  yaw: {
    name: 'Yaw Boateng',
    gender: 'male',
    birthDate: '1985-12-05',
    location: 'Suame, Kumasi',
    bio: 'I repair radios and explain why yours broke. Usually it was you.',
    mood: 'Just there',
    interests: ['Science', 'Technology'],
    category: 'Science & repairs',
    follows: ['chidi', 'kwame', 'wanjiru', 'amara'],
    deposits: [8000],
  },
  wanjiru: {
    name: 'Wanjiru Kamau',
    gender: 'female',
    birthDate: '1993-04-27',
    location: 'Ngong, Nairobi',
    bio: 'Ten kilometres, then chai. On bad days chai, then chai.',
    mood: 'Happy',
    interests: ['Sports', 'News'],
    category: 'Athlete',
    follows: ['kwame', 'sipho', 'yaw', 'nneka', 'amara'],
    deposits: [7000],
  },
  fatou: {
    name: 'Fatou Diop',
    gender: 'female',
    birthDate: '1990-02-11',
    location: 'Médina, Dakar',
    bio: 'Kora, voice and a loop pedal that has opinions.',
    mood: 'Happy',
    interests: ['Music', 'Art'],
    category: 'Musician',
    follows: ['tobi', 'amara', 'halima'],
    plan: ['comment_creator', 'comment_creator_pro', 500],
    deposits: [15_000],
  },
  halima: {
    name: 'Halima Yusuf',
    gender: 'female',
    birthDate: '1987-07-21',
    location: 'Kofar Mata, Kano',
    bio: 'Indigo from pits older than my grandmother. My hands are blue until Sunday.',
    mood: 'Happy',
    interests: ['Art', 'Business'],
    category: 'Fashion & textiles',
    follows: ['zainab', 'fatou', 'tobi', 'lindiwe', 'amara'],
    deposits: [10_000],
  },
  chidi: {
    name: 'Chidi Obi',
    gender: 'male',
    birthDate: '1997-10-08',
    location: 'Yaba, Lagos',
    bio: 'Teaching children to build games on phones that survived three cousins.',
    mood: 'Just there',
    interests: ['Technology', 'Gaming', 'Education'],
    category: 'Technology',
    follows: ['yaw', 'nneka', 'sipho', 'amara'],
    deposits: [5000],
  },
} as const satisfies People;

/** The account that the screenshots are taken with. */
export const SCREENSHOT_USER: Handle = 'amara';

/**
 * String keys like these come back in the order of the literal above. The cast is needed because
 * `Object.keys` is typed as returning plain strings.
 */
export const HANDLES = Object.keys(PEOPLE) as Handle[];
/**
 * The detour through `unknown` is needed because `as const` makes the arrays read-only, while
 * `DemoPerson` declares them as mutable. It returns the shared entry itself and not a copy, so
 * callers must not change it.
 */
export const personOf = (handle: Handle): DemoPerson => PEOPLE[handle] as unknown as DemoPerson;
