/*
 * Holds the private conversations and the tips between the demo's people, as plain data without
 * logic. The timeline turns each message and each tip into one action and sorts them together with
 * posts, likes and comments, so the times decide the order of the replay and not the position in
 * these lists. Messages count their age in minutes and tips in hours. Typing the people as
 * `Handle` makes a misspelled name a compile error.
 */
import type { Handle } from './people.ts';

/**
 * Has no recipient, since that follows from the conversation around it. The type lets both `text`
 * and `file` be absent, but each message below has at least one of them, and some have both.
 */
export interface DemoMessage {
  /**
   * Must be one of the two people of the conversation. The timeline sends the message to the other
   * one, found by comparing this with the first of the pair, so a third person's message would go
   * to that first person.
   */
  by: Handle;
  /**
   * Age at the moment of filling, so the talks look recent whenever the demo is created. A larger
   * number is earlier.
   */
  minutesAgo: number;
  text?: string;
  /** A picture in `public/`, or a clip to send as a voice message. */
  file?: string;
  /** The recipient's reaction to the message. */
  reaction?: 'like' | 'love' | 'laugh' | 'wow' | 'thumbs_up' | 'pray';
}

export const CONVERSATIONS: [Handle, Handle, DemoMessage[]][] = [
  [
    'amara',
    'zainab',
    [
      { by: 'zainab', minutesAgo: 95, text: 'Did you hear the mix? The second drop is wild' },
      { by: 'zainab', minutesAgo: 94, text: 'I burned an onion because of you' },
      { by: 'zainab', minutesAgo: 93, file: 'night_drummer.mp4' },
      { by: 'amara', minutesAgo: 88, text: 'On repeat since morning. I am tipping the drummer too.', reaction: 'laugh' },
      {
        by: 'amara',
        minutesAgo: 87,
        text: 'This is the view from the roof where we recorded it',
        file: 'demo/lagoon.jpg',
        reaction: 'love',
      },
      { by: 'zainab', minutesAgo: 80, text: 'Lagos never sleeps, and neither will my customers if you release it on a Friday' },
      { by: 'amara', minutesAgo: 74, text: 'Friday it is. Save me a plate?' },
      { by: 'zainab', minutesAgo: 12, text: 'Two plates. You are bringing Tobi and Tobi eats like a choir' },
    ],
  ],
  [
    'amara',
    'tobi',
    [
      { by: 'amara', minutesAgo: 1500, text: 'Soundcheck at six. Six by the clock, not six by Ibadan.' },
      { by: 'tobi', minutesAgo: 1490, text: 'These are the same six, mine is just more relaxed', reaction: 'laugh' },
      { by: 'tobi', minutesAgo: 35, text: 'I am outside' },
      { by: 'tobi', minutesAgo: 31, text: 'Outside Ibadan. But outside.' },
    ],
  ],
  [
    'amara',
    'kwame',
    [
      { by: 'kwame', minutesAgo: 2900, text: 'Can I use eight seconds of your chorus under the fishing film?' },
      { by: 'amara', minutesAgo: 2870, text: 'Use nine. The ninth is where I breathe in.', reaction: 'love' },
    ],
  ],
  [
    'amara',
    'fatou',
    [
      { by: 'fatou', minutesAgo: 410, text: 'I tried your chorus on the kora. Tell me if it survived.' },
      { by: 'fatou', minutesAgo: 409, file: 'demo/encore.mp4', reaction: 'wow' },
      { by: 'amara', minutesAgo: 396, text: 'It did not survive. It was born again.', reaction: 'pray' },
      { by: 'amara', minutesAgo: 395, text: 'My bass player, right now:', file: 'gifs/gbedu.gif', reaction: 'laugh' },
      { by: 'fatou', minutesAgo: 380, text: 'Then Dakar and Lagos are one band now. I am telling my mother.', reaction: 'love' },
      { by: 'amara', minutesAgo: 371, text: 'Mine has already told the whole church.' },
    ],
  ],
  [
    'amara',
    'halima',
    [
      {
        by: 'halima',
        minutesAgo: 1260,
        text: 'Your five yards are dry. The blue came out like the hour before rain.',
        file: 'demo/indigo.jpg',
        reaction: 'love',
      },
      {
        by: 'amara',
        minutesAgo: 1210,
        text: 'I am wearing it on Friday. Nobody will hear the song, they will be looking.',
        reaction: 'laugh',
      },
    ],
  ],
  [
    'amara',
    'nneka',
    [
      { by: 'amara', minutesAgo: 190, text: 'Did he sit on the yams in the end?' },
      { by: 'nneka', minutesAgo: 26, text: 'He sat on the yams. Page 41 is about the yams.' },
    ],
  ],
  [
    'tobi',
    'fatou',
    [
      { by: 'tobi', minutesAgo: 640, text: 'Grandfather wants to know who taught you that run at the end' },
      { by: 'fatou', minutesAgo: 622, text: 'My grandmother. They should meet.', reaction: 'wow' },
      { by: 'tobi', minutesAgo: 614, text: 'He put on his good cap for this picture', file: 'demo/drummer.jpg' },
      { by: 'fatou', minutesAgo: 22, text: 'She says the cap is acceptable.' },
    ],
  ],
  [
    'tobi',
    'lindiwe',
    [
      { by: 'lindiwe', minutesAgo: 1700, text: 'Can you send me eight bars for the beginners? Slow ones. Slower than that.' },
      { by: 'tobi', minutesAgo: 1655, file: 'night_drummer.mp4', reaction: 'love' },
      { by: 'lindiwe', minutesAgo: 1640, text: 'Perfect. Two of them clapped on the beat by accident.', reaction: 'laugh' },
    ],
  ],
];

/**
 * One payment from wallet to wallet. The amounts end up in the balances that the demo's test
 * compares with the sum of the transactions.
 */
export interface DemoTip {
  from: Handle;
  to: Handle;
  /**
   * Whole naira, whereas the database columns count in kobo, a hundredth of that: 1500 here is
   * 150,000 there.
   */
  naira: number;
  /**
   * May be a fraction: 0.4 is 24 minutes ago. A value below 1 puts the tip after the point, one
   * hour ago, at which everybody reads their notifications.
   */
  hoursAgo: number;
  note: string;
}

/**
 * Not in order of time. Halima's tip of 50 hours ago is paid first and Lindiwe's of 0.4 hours ago
 * last. This matters for what a sender has at hand: Amara pays Tobi 3000 at 1.4 hours, before
 * Zainab's 2000 reach her at 1.2 hours, so that sum has to come from earlier deposits and tips.
 */
export const TIPS: DemoTip[] = [
  { from: 'nneka', to: 'amara', naira: 1000, hoursAgo: 0.5, note: 'For the bus ticket' },
  { from: 'lindiwe', to: 'tobi', naira: 1500, hoursAgo: 0.4, note: 'Eight slow bars' },
  { from: 'tobi', to: 'fatou', naira: 800, hoursAgo: 6, note: 'For the string that held' },
  { from: 'zainab', to: 'amara', naira: 2000, hoursAgo: 1.2, note: 'For the second verse' },
  { from: 'kwame', to: 'amara', naira: 5000, hoursAgo: 30, note: 'Nine seconds of chorus' },
  { from: 'halima', to: 'amara', naira: 500, hoursAgo: 50, note: 'My mother insisted' },
  { from: 'amara', to: 'tobi', naira: 3000, hoursAgo: 1.4, note: 'Transport from outside Ibadan' },
  { from: 'amara', to: 'zainab', naira: 1500, hoursAgo: 26, note: 'The burned onion' },
  { from: 'fatou', to: 'tobi', naira: 1000, hoursAgo: 25, note: 'From one string to another' },
  { from: 'lindiwe', to: 'sipho', naira: 700, hoursAgo: 10, note: 'Signing fee for the goat' },
  { from: 'yaw', to: 'kwame', naira: 1000, hoursAgo: 7, note: 'Buy the fisherman a fish' },
];
