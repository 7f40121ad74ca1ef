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

const buttons = (name: string) =>
  [...document.querySelectorAll('button')].filter((button) => (button.getAttribute('aria-label') ?? button.textContent) === name);
const click = (name: string) => act(async () => buttons(name)[0]?.click());

test('"Undo" restores the progress that a reset erased, also after a second tap, and only for the account that it belongs to', async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  const evidence = (userId: string) => GameSaveStore.load(userId).accusation.evidenceCollected;
  for (const id of ['ada', 'obi']) GameSaveStore.saveGame('accusation', { ...ACCUSATION_DEFAULTS, evidenceCollected: [id] }, id);
  setIdentity('ada', '');
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  await act(async () => root.render(<KelumiGamesHub />));

  await click('Reset Story');
  await click('Reset Story');
  expect(evidence('ada')).toEqual([]);
  await click('Undo');
  expect([evidence('ada'), buttons('Undo')]).toEqual([['ada'], []]);

  await click('Reset Story');
  await act(async () => setIdentity('obi', ''));
  expect(buttons('Undo')).toEqual([]);
  expect(evidence('obi')).toEqual(['obi']);
  await act(async () => root.unmount());
});
