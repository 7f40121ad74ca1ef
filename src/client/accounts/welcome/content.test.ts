/*
 * Checks how celebration emojis are merged and when a stored sign-up timestamp still counts as
 * fresh.
 */
import { expect, test, vi } from 'vitest';
import { fakePage } from '#/services/testing/fakePage.ts';
import { celebrationEmojis, hasFreshProviderOnboarding } from './content.ts';

test('collects the emojis of all selected interests without duplicates', () => {
  expect(celebrationEmojis([], [])).toEqual(['🎉', '✨', '🌟', '🎊', '🔥']);
  expect(celebrationEmojis(['Something else'], [])).toEqual(celebrationEmojis([], []));
  // Both music options map to the same five emojis, which count once; the video option adds five
  // others, giving ten.
  expect(celebrationEmojis(['Music'], ['Beats, Music & Audio', 'Short videos & Skits']).join(' ')).toBe('🎵 🎶 🎸 🎧 🎹 🎬 🍿 😂 ✨ 🎥');
});

const NOW = 1_800_000_000_000;

test.each([
  ['ten minutes old', NOW - 600_000, true],
  ['older', NOW - 600_001, false],
  ['from the future', NOW + 5000, true],
  ['not a number', 'soon', false],
])('freshness of a provider sign-up timestamp: %s', (_, mark, isFresh) => {
  // A frozen clock makes the limit exact: 600,000 ms passes and one more fails.
  vi.useFakeTimers({ now: NOW });
  const { stored } = fakePage();
  stored.set('kelumi_pending_provider_onboarding', String(mark));
  expect(hasFreshProviderOnboarding()).toBe(isFresh);
  expect(stored.size).toBe(isFresh ? 1 : 0);
  vi.useRealTimers();
});
