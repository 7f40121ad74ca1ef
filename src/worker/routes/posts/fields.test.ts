/*
 * Checks the helpers that turn stored columns into public names, prices, media types and relative
 * times, using tables of inputs and results. The cases sit at the edges, where a small change in
 * rounding, fallback or comparison shows up.
 */
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { formatTimestamp, getPublicDisplayName, getPublicUsername, mediaTypeForPost, toKobo } from './fields.ts';

describe('post fields', () => {
  // A test account loses its handle but keeps its display name. author_id takes precedence over
  // id, and an empty public_username still overrides username.
  test.each([
    [{ username: ' @ada ', display_name: ' Ada ' }, 'ada', 'Ada'],
    [{ username: 'USR-1', display_name: 'user_1' }, '', 'Kelumi Creator'],
    [{ username: 'Test_bot', display_name: 'test_bot' }, '', 'test_bot'],
    [{ username: 'ada', author_id: 'ada', id: 'post_1' }, '', 'Kelumi Creator'],
    [{ username: 'ada', public_username: '' }, '', 'Kelumi Creator'],
    [{ username: 'ada', display_name: 'usr_1' }, 'ada', 'ada'],
  ])('%j is @%s, named %s', (row, username, name) => {
    expect([getPublicUsername(row), getPublicDisplayName(row)]).toEqual([username, name]);
  });

  // The minus sign is stripped like the currency sign. 0.125 gives 12.5 kobo, rounded up to 13,
  // and the 101-character text exceeds the length limit.
  test.each([
    ['₦2.50', 250],
    ['-5', 500],
    [0.125, 13],
    [1.005, 101],
    ['99999999999999', Number.MAX_SAFE_INTEGER],
    ['1.2.3', 0],
    ['.', 0],
    [`${'x'.repeat(100)}5`, 0],
    [null, 0],
  ])('%s naira are %i kobo', (price, kobo) => {
    expect(toKobo(price)).toBe(kobo);
  });

  test.each([
    ['reel', 2, 'video', 'carousel'],
    ['reel', 1, 'audio', 'video'],
    ['reel', 1, 'image', 'image'],
    ['feed', 1, undefined, 'image'],
  ])('a %s of %i media requested as %s is a %s', (kind, count, requested, type) => {
    expect(mediaTypeForPost(kind, Array(count).fill('a'), requested)).toBe(type);
  });

  describe('formatTimestamp', () => {
    // Built in local time, so the expected date does not depend on the machine's time zone.
    const now = new Date(2030, 0, 20).getTime();
    beforeAll(() => void vi.useFakeTimers({ now }));
    afterAll(() => void vi.useRealTimers());
    const [minute, hour, day] = [60_000, 3_600_000, 86_400_000];

    // Future times and 0 count as now. One millisecond separates 6d from the date.
    test.each([
      [now + day, 'just now'],
      [0, 'just now'],
      [now - minute + 1, 'just now'],
      [now - minute, '1m ago'],
      [now - hour + 1, '59m ago'],
      [now - day + 1, '23h ago'],
      [now - 7 * day + 1, '6d ago'],
      [now - 7 * day, '13 Jan 2030'],
    ])('%i is "%s"', (time, text) => {
      expect(formatTimestamp(time)).toBe(text);
    });
  });
});
