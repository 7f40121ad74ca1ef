// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test } from 'vitest';
import { setIdentity } from '#/services/accountScope.ts';
import { isSoundSaved } from '#/services/state/savedSoundsStore.ts';
import { fakeApi } from '#/services/testing/fakePage.ts';
import type { ReelSound } from './reelSound.ts';
import { useSavedSound } from './useSavedSound.ts';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

let shown: ReturnType<typeof useSavedSound>;

function Sheet({ reelId }: { reelId: string }) {
  shown = useSavedSound({ id: `sound_${reelId}`, reelId, title: reelId } as ReelSound);
  return null;
}

test('a late save applies to its own sound, and a list requested before it does not undo it', async () => {
  const [save, list] = [Promise.withResolvers(), Promise.withResolvers()];
  fakeApi(({ method }) => (method === 'POST' ? save.promise : list.promise));
  setIdentity('ada', '');
  const root = createRoot(document.createElement('div'));
  await act(async () => root.render(<Sheet key="first" reelId="first" />));
  let saving!: Promise<void>;
  await act(async () => {
    saving = shown.toggle();
  });
  await act(async () => root.render(<Sheet key="second" reelId="second" />));

  await act(async () => {
    save.resolve({});
    await saving;
    list.resolve({ sounds: [] });
    await new Promise((resolve) => setTimeout(resolve));
  });
  expect([isSoundSaved('sound_first'), shown.isSaved]).toEqual([true, false]);
});
