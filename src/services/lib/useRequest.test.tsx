// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { useRequest } from './useRequest.ts';

/**
 * The first call rejects and later ones resolve, so the text can change only through a second
 * call.
 */
const load = vi.fn<() => Promise<string>>().mockRejectedValueOnce(new TypeError('Failed to fetch')).mockResolvedValue('7 followers');
const Counter = () => <p>{useRequest('amara', load).data ?? 'unknown'}</p>;

test('repeats a failed request, and no other, once the network is back', async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  await act(async () => createRoot(document.body).render(<Counter />));
  expect(document.body.textContent).toBe('unknown');

  const reconnect = () => act(async () => void window.dispatchEvent(new Event('online')));
  await reconnect();
  expect(document.body.textContent).toBe('7 followers');
  // The first reconnection succeeded and `hasFailed` is false again, so this event finds no
  // listener and the count stays at the failure plus one retry.
  await reconnect();
  expect(load).toHaveBeenCalledTimes(2);
});
