// @vitest-environment happy-dom
import { act, useState } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { Field } from './Field.tsx';

let owner: { text: string; setText(text: string): void };

function CapitalsOnly() {
  const [text, setText] = useState('');
  owner = { text, setText };
  return <Field label="Code" value={text} onChange={(typed) => setText(typed.toUpperCase().replace(/[^A-Z]/g, ''))} />;
}

function renderField() {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  const container = document.body.appendChild(document.createElement('div'));
  act(() => createRoot(container).render(<CapitalsOnly />));
  const input = container.querySelector('input') as HTMLInputElement;
  const setValue = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set;
  const type = (text: string, isComposing: boolean) =>
    act(() => {
      setValue?.call(input, text);
      input.dispatchEvent(new InputEvent('input', { bubbles: true, isComposing }));
    });
  const endWord = () => act(() => void input.dispatchEvent(new CompositionEvent('compositionend', { bubbles: true })));
  return { input, type, endWord };
}

test('a word that is being composed stays as typed, while the owner has its own version, which shows when the word ends', () => {
  const { input, type, endWord } = renderField();
  for (const [typed, held] of [
    ['1', ''],
    ['1a', 'A'],
    ['1a-', 'A'],
    ['1a-b', 'AB'],
  ] as const) {
    type(typed, true);
    expect([input.value, owner.text]).toEqual([typed, held]);
  }
  endWord();
  expect(input.value).toBe('AB');
  type('ABc', false);
  expect(input.value).toBe('ABC');
});

test("the owner's own change shows at once, even in the middle of a word", () => {
  const { input, type } = renderField();
  type('ab', true);
  act(() => owner.setText(''));
  expect(input.value).toBe('');
  act(() => owner.setText('NEXT'));
  expect(input.value).toBe('NEXT');
});
