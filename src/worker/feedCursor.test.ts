/*
 * Checks cursor parsing against a table of valid and malformed inputs, then checks the builders
 * against exact strings. Both feeds share the table, since their parsers differ only in the
 * default for pending ids.
 */
import { expect, test } from 'vitest';
import {
  buildHomeFeedCursor,
  buildRankedReelsCursor,
  buildReelsCursor,
  type DecodedCursor,
  parseHomeFeedCursor,
  parseReelsCursor,
} from './feedCursor.ts';

/**
 * Passed as the current time, so a row that expects 1000 shows a rejected or absent time.
 */
const NOW = 1000;
/**
 * Encodes with Buffer rather than the module's own helpers, so a matching mistake in its encoder
 * and decoder cannot cancel out.
 */
const encode = (value: unknown) => `v2.${Buffer.from(JSON.stringify(value)).toString('base64url')}`;

test.each<[string | null, DecodedCursor]>([
  [null, { createdAt: NOW, id: null }],
  ['', { createdAt: NOW, id: null }],
  ['77', { createdAt: 77, id: null }],
  ['77~', { createdAt: 77, id: null }],
  ['77~post_a~b', { createdAt: 77, id: 'post_a~b' }],
  ['-5~post_a', { createdAt: NOW, id: 'post_a' }],
  ['1e999~post_a', { createdAt: NOW, id: 'post_a' }],
  ['v2.%%%', { createdAt: NOW, id: null }],
  [encode(null), { createdAt: NOW, id: null }],
  [encode({ createdAt: '77', id: 5, pendingIds: 'post_a' }), { createdAt: 77, id: null }],
  [encode({ createdAt: 77, id: 'post_é', pendingIds: ['a', '', 7, 'b'] }), { createdAt: 77, id: 'post_é', pendingIds: ['a', 'b'] }],
])('the cursor %s parses to %j', (raw, cursor) => {
  expect(parseHomeFeedCursor(raw, NOW)).toEqual(cursor);
  // The row's own `pendingIds`, if present, replace the empty list.
  expect(parseReelsCursor(raw, NOW)).toEqual({ pendingIds: [], ...cursor });
});

test('cursors encode the boundary and at most 150 pending ids', () => {
  const ids = Array.from({ length: 200 }, (_, index) => `post_${index}`);
  const ranked = encode({ createdAt: 77, id: 'post_a', pendingIds: ids.slice(0, 150) });
  expect(buildHomeFeedCursor(77, 'post_a', ids)).toBe(ranked);
  expect(buildRankedReelsCursor(77, 'post_a', ids)).toBe(ranked);
  expect([buildHomeFeedCursor(0, 'post_a'), buildHomeFeedCursor(77, null), buildHomeFeedCursor(77, 'post_a')]).toEqual([
    null,
    '77',
    '77~post_a',
  ]);
  // An empty id gives null here, while the Home builder still returns '77' for a missing id.
  expect([buildReelsCursor(0, 'post_a'), buildReelsCursor(77, ''), buildReelsCursor(77, 'post_a')]).toEqual([null, null, '77~post_a']);
});
