/*
 * Checks how the preview's contents are derived: estimated and known counts, the handle and the
 * call to action. Each row overrides parts of one base creative and lists only the fields that it
 * is about.
 */
import { expect, test } from 'vitest';
import type { PromoteCreative } from '../creatives.ts';
import { toMockAd } from './mockAd.ts';

const CREATIVE: PromoteCreative = { id: '1', title: 'Jollof', type: 'post', creatorName: 'Studio 9 Beats!', views: 1200, mediaUrl: '' };

// The estimates round down: 18% of 890 is 160.2 and gives 160, and 4% is 35.6 and gives 35. One
// view would give zero, so the minimum of 1 applies. The expected views are formatted at run time,
// because the separator depends on the locale.
test.each([
  [
    'estimates',
    {},
    'more_likes',
    { likes: 216, shares: 48, views: (1200).toLocaleString(), tag: '#Promoted #morelikes', avatar: '/kelumi-logo.png' },
  ],
  ['estimates', { views: 890, mediaUrl: '/a.jpg' }, 'more_likes', { likes: 160, shares: 35, avatar: '/a.jpg' }],
  ['estimates', { views: 1 }, 'more_likes', { likes: 1, shares: 1 }],
  ['known counts', { views: 0, likesCount: 0, sharesCount: 0 }, 'more_likes', { likes: 0, shares: 0, views: '1.2K' }],
  ['handle', {}, 'more_likes', { handle: '@studio9beats', isVerified: true }],
  ['handle', { creatorUsername: 'studio9', isVerified: false }, 'more_likes', { handle: '@studio9', isVerified: false }],
  ['handle', { creatorUsername: '@studio9' }, 'more_likes', { handle: '@studio9' }],
  ['action', { creatorName: '' }, 'more_followers', { callToAction: { label: 'Follow Kelumi Creator' } }],
  ['action', {}, 'unknown', { callToAction: { label: 'Learn More', desc: 'Standard high-priority placement' } }],
] as const)('the preview shows the %s of %o for the goal "%s"', (_, details, goal, shown) => {
  expect(toMockAd({ ...CREATIVE, ...details }, goal)).toMatchObject(shown);
});
