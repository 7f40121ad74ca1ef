import { expect, test } from 'vitest';
import { failureText } from './failureText.ts';

test.each([
  [new Error('Post not found.'), 'Post not found.'],
  ['Too many attempts.', 'Too many attempts.'],
  [new Error('Endpoint GET /api/growth/dashboard not found on Kelumi API.'), 'fallback'],
  ['Route not found: POST /api/wallet/withdraw', 'fallback'],
  [new TypeError('Failed to fetch'), 'fallback'],
  [new Error(''), 'fallback'],
  [undefined, 'fallback'],
])('%s is shown as "%s"', (error, text) => {
  expect(failureText(error, 'fallback')).toBe(text);
});
