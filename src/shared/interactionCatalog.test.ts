import { expect, test } from 'vitest';
import { CREATOR_INTERACTION_CATALOG, getCreatorInteractionPhrase } from './interactionCatalog.ts';

const themes = Object.entries(CREATOR_INTERACTION_CATALOG);
const distinct = (member: 'label' | 'iconEmoji' | 'accentColor' | 'actionLabel') => new Set(themes.map(([, theme]) => theme[member])).size;

test('each of the hundred themes has a unique label and emoji', () => {
  expect([themes.length, themes[0]?.[0], themes.at(-1)?.[0]]).toEqual([100, 'football', 'football_tactics']);
  expect([distinct('label'), distinct('iconEmoji'), distinct('accentColor'), distinct('actionLabel')]).toEqual([100, 100, 47, 94]);
  for (const [id, theme] of themes) {
    expect(theme.accentColor, id).toMatch(/^#[\dA-F]{6}$/);
    expect(theme.iconEmoji, `${id} would render as text on some phones`).toMatch(/^\p{RGI_Emoji}$/v);
  }
  expect(themes.filter(([, { iconEmoji }]) => iconEmoji.endsWith('\uFE0F'))).toHaveLength(18);
});

test.each([
  ['basketball', 'Someone', 'reel', 'Someone swished your reel.'],
  ['cooking', 'A fan', 'reel', "A fan served a chef's kiss to your reel."],
  ['rugby', '$& {target} {actor}', 'post', '$& {target} {actor} scored a try on your post.'],
  ['Football', 'Ada', 'post', 'Ada liked your post.'],
  ['constructor', 'Ada', 'post', 'Ada liked your post.'],
  ['', 'Ada', 'post', 'Ada liked your post.'],
])('the notification text for theme "%s", actor "%s" and a %s', (theme, actor, target, text) => {
  expect(getCreatorInteractionPhrase(theme, actor, target)).toBe(text);
});
