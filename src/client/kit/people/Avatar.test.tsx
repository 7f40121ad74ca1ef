// @vitest-environment happy-dom
import { act, type ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { Avatar, FALLBACK } from './Avatar.tsx';

/**
 * Mounts an avatar in a detached container and checks which picture, or initials, it settles on.
 * The global flag is stubbed because React's act expects it.
 */
const render = (avatar: ReactNode) => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  const container = document.createElement('div');
  act(() => createRoot(container).render(avatar));
  return container;
};

test("shows initials instead of a picture on a stranger's server", () => {
  const container = render(<Avatar src="https://spy.test/a.png" person="Ada Ngozi Obi" />);
  expect([container.textContent, container.querySelector('img')]).toEqual(['AO', null]);
});

test('does not retry a failed picture when the fallback fails too, as it does offline', () => {
  const image = render(<Avatar src="/ada.png" />).querySelector('img');
  // The first error stores '/ada.png' as failed and switches to FALLBACK; the second stores the
  // same value, so nothing changes.
  const fail = () => act(() => void image?.dispatchEvent(new Event('error')));
  fail();
  fail();
  expect(image?.getAttribute('src')).toBe(FALLBACK);
});
