// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { Avatar, FALLBACK } from './Avatar.tsx';

test('does not retry a failed picture when the fallback fails too, as it does offline', () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  const container = document.createElement('div');
  act(() => createRoot(container).render(<Avatar src="/ada.png" />));
  const image = container.querySelector('img');
  const fail = () => act(() => void image?.dispatchEvent(new Event('error')));
  fail();
  fail();
  expect(image?.getAttribute('src')).toBe(FALLBACK);
});
