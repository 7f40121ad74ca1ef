// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { GameControls } from './GameControls.tsx';
import type { MoveVector } from './moveVector.ts';

/**
 * Attached to the page because the controls listen on the window, and events have to bubble up to
 * it from an element in the document.
 */
const root = () => createRoot(document.body.appendChild(document.createElement('div')));
let current: ReturnType<typeof root>;
let moves: MoveVector[];
let actions: number;

/**
 * A second call renders into the same root, so the component keeps its refs and just gets new
 * props. `act` runs the effects before it resolves, so the key listeners are in place when a test
 * presses a key.
 */
const show = (props: { paused?: boolean; actionAvailable?: boolean } = {}) =>
  act(async () => current.render(<GameControls onMove={(vector) => moves.push(vector)} onAction={() => (actions += 1)} {...props} />));

/** Returns whether the browser still handles the key itself. */
const press = (key: string, target: EventTarget = document.body, type = 'keydown') =>
  target.dispatchEvent(new KeyboardEvent(type, { key, bubbles: true, cancelable: true }));

beforeEach(() => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  current = root();
  moves = [];
  actions = 0;
});
// Unmounting comes first: it removes the window listeners, which would otherwise still react to
// the keys of the next test.
afterEach(async () => {
  await act(async () => current.unmount());
  document.body.replaceChildren();
  vi.unstubAllGlobals();
});

test('held keys survive new props, and end when the window loses the focus or a panel opens', async () => {
  await show();
  press('W');
  await show({ actionAvailable: true });
  press('d');
  // W gives y = -1 and D gives x = 1; divided by the length √2, both become about 0.71. Had the
  // new props dropped W, the vector would be (1, 0).
  expect(moves.at(-1)).toEqual({ x: expect.closeTo(Math.SQRT1_2), y: expect.closeTo(-Math.SQRT1_2) });
  window.dispatchEvent(new Event('blur'));
  expect(moves.at(-1)).toEqual({ x: 0, y: 0 });

  press('s');
  await show({ paused: true });
  expect(moves.at(-1)).toEqual({ x: 0, y: 0 });
  const count = moves.length;
  press('a');
  expect(moves).toHaveLength(count);
});

test('the action keys act only when there is an action, and never while the user types or an overlay has the focus', async () => {
  await show();
  // True means that `preventDefault` was not called, so Space is left to the browser while there
  // is no action.
  expect([press(' '), actions]).toEqual([true, 0]);
  await show({ actionAvailable: true });
  expect([press(' '), press('E'), actions]).toEqual([false, false, 2]);

  // The dialog is a sibling of the controls' container, so its button has an overlay around it
  // that the game does not have.
  document.body.insertAdjacentHTML('beforeend', '<input><div role="dialog"><button></button></div>');
  for (const selector of ['input', '[role=dialog] button']) {
    const target = document.querySelector(selector) as Element;
    expect([press('e', target), press('w', target)]).toEqual([true, true]);
  }
  expect([actions, moves]).toEqual([2, []]);
});
