import type { Handle } from './people.ts';

export interface DemoMessage {
  by: Handle;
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
];

export interface DemoTip {
  from: Handle;
  to: Handle;
  naira: number;
  hoursAgo: number;
  note: string;
}

export const TIPS: DemoTip[] = [
  { from: 'zainab', to: 'amara', naira: 2000, hoursAgo: 1.2, note: 'For the second verse' },
  { from: 'kwame', to: 'amara', naira: 5000, hoursAgo: 30, note: 'Nine seconds of chorus' },
  { from: 'halima', to: 'amara', naira: 500, hoursAgo: 50, note: 'My mother insisted' },
  { from: 'amara', to: 'tobi', naira: 3000, hoursAgo: 1.4, note: 'Transport from outside Ibadan' },
  { from: 'amara', to: 'zainab', naira: 1500, hoursAgo: 26, note: 'The burned onion' },
  { from: 'fatou', to: 'tobi', naira: 1000, hoursAgo: 25, note: 'From one string to another' },
  { from: 'lindiwe', to: 'sipho', naira: 700, hoursAgo: 10, note: 'Signing fee for the goat' },
  { from: 'yaw', to: 'kwame', naira: 1000, hoursAgo: 7, note: 'Buy the fisherman a fish' },
];
