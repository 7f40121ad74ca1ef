import { expect, test } from 'vitest';
import { failureText, notifyFailure, SessionEnded } from './failureText.ts';
import { notify, toasts } from './notify.ts';

test.each([
  [new Error('Post not found.'), 'Post not found.'],
  ['Too many attempts.', 'Too many attempts.'],
  [new Error('Endpoint GET /api/growth/dashboard not found on Kelumi API.'), 'fallback'],
  ['Route not found: POST /api/wallet/withdraw', 'fallback'],
  [new TypeError('Failed to fetch'), 'fallback'],
  [new DOMException('Fetch is aborted', 'AbortError'), 'fallback'],
  [new Error(''), 'fallback'],
  [undefined, 'fallback'],
])('%s is shown as "%s"', (error, text) => {
  expect(failureText(error, 'fallback')).toBe(text);
});

test('a failure because the session has ended only removes the toast that it contradicts', () => {
  notify('Liked post', 'success', { subject: 'like' });
  notifyFailure(new Error('Not liked', { cause: new SessionEnded() }), 'fallback', { subject: 'like' });
  notifyFailure(new Error(new SessionEnded().message), 'fallback');
  expect(toasts.get().list.map(({ text }) => text)).toEqual([new SessionEnded().message]);
});
