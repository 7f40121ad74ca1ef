/**
 * Supplies the campaign coach's side of a chat from fixed texts: a greeting, suggested questions
 * and a reply chosen by keyword. Each reply depends on the question alone, not on earlier
 * messages.
 */
export interface CoachMessage {
  sender: 'coach' | 'user';
  text: string;
  /** Formatted for display. */
  timestamp: string;
}

/**
 * Greets by the first word of the name, so " Ada Obi " gives "Hello Ada!".
 */
export const welcomeMessage = (name: string): CoachMessage => ({
  sender: 'coach',
  text: `Hello ${name.trim().split(/\s+/)[0]}! I am your Kelumi Campaign Coach. In past promotions, vertical reels and video creatives achieved 34% higher retention and engagement than static posts. For a high-velocity learning phase, plan a budget of at least ₦3,779.`,
  timestamp: '09:00',
});

export const SUGGESTIONS = [
  'How much daily budget should I set?',
  'Which goal produces highest followers?',
  'What audience converts best in Lagos?',
];

/** By keyword; the first match wins. */
const REPLIES = [
  [
    'budget',
    'Start with ₦3,779. That is enough to pass the cold-start learning phase within 24 hours. Campaigns with a lower budget ramp up their delivery more slowly.',
  ],
  [
    'follower',
    "To grow your followers, choose 'More Followers' as the primary goal, and open your content with a strong personal hook in the first 2 seconds.",
  ],
] as const;

const GENERAL_REPLY =
  'Auction data shows that posts aimed at the 18-35 age groups in Lagos and Abuja convert 2.4x better when they are promoted in the peak hours, 19:00 - 23:00 GMT+1.';

/**
 * Ignores case and matches inside words, so "Followers" finds the follower reply. A question
 * naming both budget and followers gets the budget reply, and the Lagos suggestion falls through
 * to the general one.
 */
export const coachReply = (question: string): string =>
  REPLIES.find(([keyword]) => question.toLowerCase().includes(keyword))?.[1] ?? GENERAL_REPLY;
