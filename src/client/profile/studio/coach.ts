/**
 * Holds the coach's canned texts and picks a reply by looking for keywords in the question, with
 * no request and no memory of earlier messages.
 */
export const WELCOME = 'Welcome to your Kelumi Studio Command Center! 🚀 Your reach is up 18.4% this week. How can I help you grow today?';

/**
 * Each prompt contains exactly one keyword of REPLIES, so rewording one can change the reply it
 * gets.
 */
export const QUICK_PROMPTS = [
  { label: '💡 Suggest Caption Hook', prompt: 'Provide better caption hook strategy' },
  { label: '⏰ Best Posting Hours', prompt: 'Tell me best posting times' },
  { label: '🔥 Audience Retention Tip', prompt: 'Better engagement strategies' },
];

/** By keyword; the first match wins. */
const REPLIES = {
  caption:
    '💡 Pro Tip: Open with a bold three-word hook in the first line. Add two relevant hashtags, such as #KelumiCreators and #MadeInLagos, and end with a clear question.',
  time: '⏰ The best hours to post in West Africa are 1:00 PM, during the lunch break, and the evening peak at 8:30 PM.',
  engagement: '🔥 Reply to every comment within the first 30 minutes after you upload a reel. Early conversation keeps people coming back.',
};

/**
 * Used when no keyword occurs. Keywords match inside words too, so "sometimes" counts as "time".
 */
const DEFAULT_REPLY = 'Try posting between 7:00 and 9:00 PM West Africa Time: reels in that window hold their viewers 2.4 times as long.';

export const coachReply = (question: string): string =>
  Object.entries(REPLIES).find(([keyword]) => question.toLowerCase().includes(keyword))?.[1] ?? DEFAULT_REPLY;
