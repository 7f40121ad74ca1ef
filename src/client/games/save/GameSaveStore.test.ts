// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { ACCUSATION_DEFAULTS } from '../accusation/state.ts';
import { MILITARY_DEFAULTS } from '../cadet/state.ts';
import { GameSaveStore } from './GameSaveStore.ts';

/**
 * The tests that write to storage directly use this key, which must match what getKey returns for
 * 'u1'.
 */
const KEY = 'kelumi_games_save_v1_u1';

// The tests share one storage and one user id, so a leftover record or a failing setItem would
// reach the next test.
afterEach(() => {
  vi.restoreAllMocks();
  localStorage.clear();
});

test('the key ends in the trimmed user id, or names a guest', () => {
  // A blank id counts as none, since trimming leaves an empty text.
  expect([' u1 ', ' ', undefined].map(GameSaveStore.getKey)).toEqual([
    KEY,
    'kelumi_games_save_v1_guest_player',
    'kelumi_games_save_v1_guest_player',
  ]);
});

test('saving or resetting one game keeps the progress in the other', () => {
  GameSaveStore.saveGame('military', { ...MILITARY_DEFAULTS, rank: 'Officer Cadet' }, 'u1');
  // This second save would wipe the rank if it wrote only its own game.
  GameSaveStore.saveGame('accusation', { ...ACCUSATION_DEFAULTS, chapter: 2 }, 'u1');
  expect(GameSaveStore.load('u1')).toMatchObject({ military: { rank: 'Officer Cadet' }, accusation: { chapter: 2 } });

  expect(GameSaveStore.resetGame('accusation', 'u1').accusation).toEqual(ACCUSATION_DEFAULTS);
  expect(GameSaveStore.load('u1')).toMatchObject({ military: { rank: 'Officer Cadet' }, accusation: { chapter: 1 } });
  // Another user's record has its own key and is still absent, so the defaults come back.
  expect(GameSaveStore.load('u2').military).toEqual(MILITARY_DEFAULTS);
});

// The first two parse but fail the strict version check, where the text "1" is not the number 1.
// The last two throw, one in JSON.parse and one on reading a member of null, and are caught.
test.each(['{"version":2,"accusation":{"chapter":2}}', '{"version":"1"}', '{broken', 'null'])('%s loads as a new record', (text) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  localStorage.setItem(KEY, text);
  expect(GameSaveStore.load('u1')).toMatchObject({ version: 1, accusation: ACCUSATION_DEFAULTS, military: MILITARY_DEFAULTS });
});

test('missing and wrongly typed members are filled from the defaults', () => {
  // Only the chapter is valid: the list holds a number, and the position lacks its third
  // coordinate.
  const accusation = { chapter: 2, reputation: 'high', evidenceCollected: [7], playerPos: [1, 2], witnessStatements: null };
  localStorage.setItem(KEY, JSON.stringify({ version: 1, accusation }));
  expect(GameSaveStore.load('u1')).toMatchObject({ accusation: { ...ACCUSATION_DEFAULTS, chapter: 2 }, military: MILITARY_DEFAULTS });
});

test('a full storage does not stop the game', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  vi.spyOn(localStorage, 'setItem').mockImplementation(() => {
    throw new Error('full');
  });
  GameSaveStore.saveGame('accusation', ACCUSATION_DEFAULTS, 'u1');
  // The result comes from memory, so it is right even though nothing was stored.
  expect(GameSaveStore.resetGame('military', 'u1').military).toEqual(MILITARY_DEFAULTS);
  expect(warn.mock.calls.map(([text]) => text)).toEqual(['Failed to persist Accusation save:', 'Failed to reset game save:']);
});
