export interface DemoPerson {
  name: string;
  gender: 'male' | 'female';
  birthDate: string;
  location: string;
  bio: string;
  mood: string;
  interests: string[];
  follows: Handle[];
  /** A paid plan, which unlocks the creator badge or tips on comments. */
  plan?: ['creator_tools' | 'comment_creator', planId: string, naira: number];
  /** The amount deposited into the wallet. */
  naira?: number;
}

export type Handle = keyof typeof PEOPLE;

type People = Record<string, Omit<DemoPerson, 'follows'> & { follows: string[] }>;

export const PEOPLE = {
  amara: {
    name: 'Amara Okafor',
    gender: 'female',
    birthDate: '1996-03-14',
    location: 'Surulere, Lagos',
    bio: 'Highlife songs about landlords, aunties and love, in that order. New verse every Friday.',
    mood: 'Happy',
    interests: ['Music', 'Comedy', 'Art'],
    follows: ['zainab', 'tobi', 'kwame', 'nneka', 'sipho', 'lindiwe', 'fatou'],
    plan: ['creator_tools', 'creator_pro', 1000],
    naira: 25000,
  },
  zainab: {
    name: 'Zainab Bello',
    gender: 'female',
    birthDate: '1991-08-02',
    location: 'Wuse, Abuja',
    bio: 'Forty plates a day from one small kitchen. The pepper is not negotiable.',
    mood: 'Happy',
    interests: ['Business', 'Money & entrepreneurship'],
    follows: ['amara', 'kwame', 'halima', 'yaw', 'nneka'],
    plan: ['comment_creator', 'comment_creator_pro', 500],
    naira: 18000,
  },
  tobi: {
    name: 'Tobi Ade',
    gender: 'male',
    birthDate: '1998-11-23',
    location: 'Bodija, Ibadan',
    bio: 'Talking drum, third generation. My glasses have fallen into better drums than yours.',
    mood: 'Happy',
    interests: ['Music', 'Comedy'],
    follows: ['amara', 'fatou', 'lindiwe', 'zainab'],
    naira: 9000,
  },
  kwame: {
    name: 'Kwame Mensah',
    gender: 'male',
    birthDate: '1989-05-30',
    location: 'Jamestown, Accra',
    bio: 'I film cities when they think nobody is looking.',
    mood: 'Just there',
    interests: ['Movies', 'Art'],
    follows: ['amara', 'yaw', 'wanjiru', 'sipho', 'fatou'],
    plan: ['creator_tools', 'creator_badge', 500],
    naira: 30000,
  },
  nneka: {
    name: 'Nneka Eze',
    gender: 'female',
    birthDate: '1994-01-19',
    location: 'New Haven, Enugu',
    bio: 'Short stories about long bus rides. Finished two books, lost one on a bus.',
    mood: 'Just there',
    interests: ['Writing', 'Comedy'],
    follows: ['amara', 'chidi', 'wanjiru', 'zainab', 'kwame'],
    naira: 6000,
  },
  sipho: {
    name: 'Sipho Nkosi',
    gender: 'male',
    birthDate: '2001-06-16',
    location: 'Umlazi, Durban',
    bio: 'Left foot of Section D. The right one is for standing.',
    mood: 'Happy',
    interests: ['Sports', 'Gaming'],
    follows: ['lindiwe', 'kwame', 'amara', 'wanjiru'],
    naira: 4000,
  },
  lindiwe: {
    name: 'Lindiwe Dube',
    gender: 'female',
    birthDate: '1999-09-09',
    location: 'Soweto, Johannesburg',
    bio: 'Amapiano steps for people with two left feet and one free evening.',
    mood: 'Happy',
    interests: ['Music', 'Education'],
    follows: ['sipho', 'amara', 'tobi', 'halima'],
    plan: ['creator_tools', 'creator_badge', 500],
    naira: 12000,
  },
  yaw: {
    name: 'Yaw Boateng',
    gender: 'male',
    birthDate: '1985-12-05',
    location: 'Suame, Kumasi',
    bio: 'I repair radios and explain why yours broke. Usually it was you.',
    mood: 'Just there',
    interests: ['Science', 'Technology'],
    follows: ['chidi', 'kwame', 'wanjiru', 'amara'],
    naira: 8000,
  },
  wanjiru: {
    name: 'Wanjiru Kamau',
    gender: 'female',
    birthDate: '1993-04-27',
    location: 'Ngong, Nairobi',
    bio: 'Ten kilometres, then chai. On bad days chai, then chai.',
    mood: 'Happy',
    interests: ['Sports', 'News'],
    follows: ['kwame', 'sipho', 'yaw', 'nneka', 'amara'],
    naira: 7000,
  },
  fatou: {
    name: 'Fatou Diop',
    gender: 'female',
    birthDate: '1990-02-11',
    location: 'Médina, Dakar',
    bio: 'Kora, voice and a loop pedal that has opinions.',
    mood: 'Happy',
    interests: ['Music', 'Art'],
    follows: ['tobi', 'amara', 'halima'],
    naira: 15000,
  },
  halima: {
    name: 'Halima Yusuf',
    gender: 'female',
    birthDate: '1987-07-21',
    location: 'Kofar Mata, Kano',
    bio: 'Indigo from pits older than my grandmother. My hands are blue until Sunday.',
    mood: 'Happy',
    interests: ['Art', 'Business'],
    follows: ['zainab', 'fatou', 'lindiwe', 'amara'],
    naira: 10000,
  },
  chidi: {
    name: 'Chidi Obi',
    gender: 'male',
    birthDate: '1997-10-08',
    location: 'Yaba, Lagos',
    bio: 'Teaching children to build games on phones that survived three cousins.',
    mood: 'Just there',
    interests: ['Technology', 'Gaming', 'Education'],
    follows: ['yaw', 'nneka', 'amara', 'sipho'],
    naira: 5000,
  },
} as const satisfies People;

/** The account that the screenshots are taken with. */
export const SCREENSHOT_USER: Handle = 'amara';

export const HANDLES = Object.keys(PEOPLE) as Handle[];
export const personOf = (handle: Handle): DemoPerson => PEOPLE[handle] as unknown as DemoPerson;
