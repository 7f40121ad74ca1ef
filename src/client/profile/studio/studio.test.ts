/*
 * Runs the coach conversation on fake timers, from the ignored blank question to the delayed
 * reply.
 */
import { expect, test, vi } from 'vitest';
import { askCoach, createStudio } from './studio.ts';

// The first two rows contain two keywords each, which pins the order of matching: caption, then
// time, then engagement.
test.each([
  ['What TIME suits this Caption?', '💡 Pro Tip: '],
  ['Engagement drops sometimes', '⏰ '],
  ['engagement', '🔥 '],
  ['Hello', 'Try posting'],
])('the coach replies to "%s" with "%s…", and a quick prompt keeps the typed text', (prompt, start) => {
  vi.useFakeTimers();
  const studio = createStudio();
  studio.set({ question: '  ' });
  askCoach(studio);
  askCoach(studio, prompt);
  expect(studio.get()).toMatchObject({ question: '  ', isCoachPending: true });
  vi.advanceTimersByTime(800);
  // Index 0 is the welcome message.
  expect(studio.get().messages.slice(1)).toMatchObject([{ text: prompt }, { text: expect.stringMatching(`^${start}`) }]);
  expect(studio.get().isCoachPending).toBe(false);
});
