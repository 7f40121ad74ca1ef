import { expect, test } from 'vitest';
import { appLink } from './appLink.ts';

test.each([
  ['no marker is set', 'https://kelumi.example', '', '', { shareLink: 'https://kelumi.example' }],
  ['everybody can open the page', 'https://kelumi.example', 'dev-', 'pre-', { shareLink: 'https://kelumi.example' }],
  [
    'only developers can: the first marker changes',
    'https://dev-a.dev-b.example',
    'dev-',
    'pre-',
    { shareLink: 'https://pre-a.dev-b.example', hidden: 'https://dev-a.dev-b.example' },
  ],
])('%s', (_, origin, devMarker, publicMarker, link) => {
  expect(appLink(origin, devMarker, publicMarker)).toEqual(link);
});
