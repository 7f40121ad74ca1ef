/*
 * Guards the demo data against paths to missing files, by searching its JSON text for quoted local
 * paths.
 */
import { existsSync } from 'node:fs';
import { expect, test } from 'vitest';
import { FEED_COMMENTS } from './comments.ts';
import { CREATORS } from './creators.ts';
import { FEED_POSTS } from './posts.ts';
import { STORE_PRODUCTS } from './products.ts';

test('every image and video of the sample content exists in public/', () => {
  const text = JSON.stringify([CREATORS, FEED_POSTS, FEED_COMMENTS, STORE_PRODUCTS]);
  const files = new Set([...text.matchAll(/"(\/[^"]+\.(?:jpg|png|mp4))"/g)].map(([, path]) => path));
  // Keeps the test from passing merely because the pattern matched nothing.
  expect(files.size).toBeGreaterThan(15);
  expect([...files].filter((path) => !existsSync(`public${path}`))).toEqual([]);
});
