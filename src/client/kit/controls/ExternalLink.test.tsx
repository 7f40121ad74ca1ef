/*
 * Checks the static markup of links: web addresses become anchors, and other values leave only
 * their text.
 */
import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test } from 'vitest';
import { ExternalLink } from './ExternalLink.tsx';

const render = (href: string | null) => renderToStaticMarkup(<ExternalLink href={href}>site</ExternalLink>);

test.each(['https://example.com/a?b=1', 'http://example.com/'])('%s opens in a new tab without access to the app', (href) => {
  expect(render(href)).toContain(`<a href="${href}" target="_blank" rel="noopener noreferrer"`);
});

test.each(['javascript:alert(1)', ' JaVa\tScript:alert(1)', 'data:text/html,x', '//example.com', '/api/auth/logout', '', null])(
  '%j is rendered as plain text',
  (href) => {
    // Compares the whole markup, so a leftover anchor or attribute would fail. The cases include
    // mixed case, a tab and a leading space.
    expect(render(href)).toBe('<span>site</span>');
  },
);
