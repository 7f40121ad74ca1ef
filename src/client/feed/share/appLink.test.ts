import { expect, test } from 'vitest';
import { appLink } from './appLink.ts';

test.each([
  ['no marker is set', 'https://kelumi.example', '', '', { shareLink: 'https://kelumi.example' }],
  ['a public origin is shared unchanged', 'https://kelumi.example', 'dev-', 'pre-', { shareLink: 'https://kelumi.example' }],
  [
    'a private origin has its first marker replaced',
    'https://dev-a.dev-b.example',
    'dev-',
    'pre-',
    { shareLink: 'https://pre-a.dev-b.example', privateLink: 'https://dev-a.dev-b.example' },
  ],
])('%s', (_, origin, devMarker, publicMarker, link) => {
  expect(appLink(origin, devMarker, publicMarker)).toEqual(link);
});
