/*
 * Checks that a pending `pickFiles` keeps its input alive: the fake document's input is held here
 * only through a WeakRef, garbage is collected, and the change event must still deliver the file.
 */
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { expect, test, vi } from 'vitest';
import { pickFiles } from './pickFiles.ts';

test('a chooser that stays open still returns its files', async () => {
  setFlagsFromString('--expose-gc');
  const collectGarbage = runInNewContext('gc');
  let chooser: WeakRef<EventTarget> | undefined;
  const createElement = () => {
    const input = Object.assign(new EventTarget(), { files: [new File([], 'a.png')], click() {} });
    chooser = new WeakRef(input);
    return input;
  };
  vi.stubGlobal('document', { createElement });
  const picked = pickFiles();
  // A new WeakRef keeps its target alive until the current job ends, so collecting without this
  // wait would prove nothing.
  await new Promise(setImmediate);
  collectGarbage();
  chooser?.deref()?.dispatchEvent(new Event('change'));
  // If the input is gone, the plain string wins the race and the test fails at once instead of
  // hanging.
  expect(await Promise.race([picked, 'nothing'])).toMatchObject([{ name: 'a.png' }]);
});
