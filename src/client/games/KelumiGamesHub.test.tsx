// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, expect, test, vi } from 'vitest';
import { setIdentity } from '#/services/accountScope.ts';
import { ACCUSATION_DEFAULTS } from './accusation/state.ts';
import KelumiGamesHub from './KelumiGamesHub.tsx';
import { GameSaveStore } from './save/GameSaveStore.ts';

afterEach(() => {
  localStorage.clear();
  vi.unstubAllGlobals();
});

/**
 * An aria-label takes precedence over the text, and the whole name must match.
 */
const buttons = (name: string) =>
  [...document.querySelectorAll('button')].filter((button) => (button.getAttribute('aria-label') ?? button.textContent) === name);
/**
 * A missing button is skipped without an error, so the expectations after each click have to
 * notice it. The async `act` lets React finish its updates first.
 */
const click = (name: string) => act(async () => buttons(name)[0]?.click());

test('"Undo" restores erased progress, also after a second reset, keeps what was played since, and belongs to one account', async () => {
  // React warns about `act` in an environment that doesn't set this flag.
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  // Reads the store afresh on each call, so it sees what the hub has really saved.
  const evidence = (userId: string) => GameSaveStore.load(userId).accusation.evidenceCollected;
  for (const id of ['ada', 'obi']) GameSaveStore.saveGame('accusation', { ...ACCUSATION_DEFAULTS, evidenceCollected: [id] }, id);
  setIdentity('ada', '');
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  await act(async () => root.render(<KelumiGamesHub />));

  await click('Reset Story');
  // This reset finds no progress left and must not overwrite the copy made by the first one.
  await click('Reset Story');
  expect(evidence('ada')).toEqual([]);
  await click('Undo');
  // Nothing was played between reset and "Undo", so there is nothing to swap back and the button
  // goes away.
  expect([evidence('ada'), buttons('Undo')]).toEqual([['ada'], []]);

  await click('Reset Story');
  // Saved behind the hub's back, as a story would do it. "Undo" then swaps the two records, and a
  // second one swaps them again.
  GameSaveStore.saveGame('accusation', { ...ACCUSATION_DEFAULTS, evidenceCollected: ['newer'] }, 'ada');
  await click('Undo');
  expect(evidence('ada')).toEqual(['ada']);
  await click('Undo');
  expect(evidence('ada')).toEqual(['newer']);

  // The account change empties the shared store of erased progress and leaves the other account's
  // save alone.
  await act(async () => setIdentity('obi', ''));
  expect(buttons('Undo')).toEqual([]);
  expect(evidence('obi')).toEqual(['obi']);

  // Having walked around is no progress.
  GameSaveStore.saveGame('accusation', { ...ACCUSATION_DEFAULTS, playerPos: [4, 0, 2] }, 'obi');
  await click('Reset Story');
  expect(buttons('Undo')).toEqual([]);
  await act(async () => root.unmount());
});
