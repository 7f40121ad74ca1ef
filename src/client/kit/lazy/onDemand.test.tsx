// @vitest-environment happy-dom
import { setImmediate as tick } from 'node:timers/promises';
import { type ReactNode, startTransition } from 'react';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { afterEach, expect, test, vi } from 'vitest';
import { LazyBoundary } from './LazyBoundary.tsx';
import { onDemand } from './onDemand.tsx';

const CHUNK = { default: () => 'screen' };

afterEach(() => void vi.useRealTimers());

/** Renders without `act`, which would turn off React's throttling of Suspense fallbacks. */
function render(children: ReactNode) {
  const container = document.createElement('div');
  // React would otherwise log each error that the boundary catches.
  const root = createRoot(container, { onCaughtError: () => {} });
  // Commits before returning, so `text()` can be read at once.
  flushSync(() =>
    root.render(
      <LazyBoundary fallback="loading" errorFallback={() => 'failed'}>
        {children}
      </LazyBoundary>,
    ),
  );
  return { text: () => container.textContent, unmount: () => root.unmount() };
}

/** Lets React finish the work that it has scheduled without a timer. */
async function flush() {
  // Twenty immediates normally pass well within React's 300 ms fallback throttle, so content that
  // waits for that timer is still missing afterwards.
  for (let turn = 0; turn < 20; turn += 1) await tick();
}

test('a preloaded component renders without a fallback', async () => {
  const Screen = onDemand(async () => CHUNK);
  Screen.preload();
  // Lets the preload settle: only then does `use` find a fulfilled promise and return without
  // suspending.
  await flush();
  expect(render(<Screen />).text()).toBe('screen');
});

test('the fallback disappears as soon as the chunk arrives', async () => {
  const chunk = Promise.withResolvers<typeof CHUNK>();
  const Screen = onDemand(() => chunk.promise);
  const { text } = render(<Screen />);
  await flush();
  expect(text()).toBe('loading');
  chunk.resolve(CHUNK);
  // The loaded chunk calls `chunkListeners`, which re-renders the boundary. Without that call the
  // text would still be "loading" here.
  await flush();
  expect(text()).toBe('screen');
});

test('a chunk that fails after the user has left is requested again at the next visit', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const first = Promise.withResolvers<typeof CHUNK>();
  // The first request gets the promise that fails below, each later one gets the chunk.
  const Screen = onDemand(vi.fn(async () => CHUNK).mockReturnValueOnce(first.promise));
  // Unmounting before the rejection leaves no boundary to call `reset`, so only the timer set in
  // `request` can drop the failed promise.
  render(<Screen />).unmount();
  first.reject(new TypeError('Failed to fetch'));
  // Runs that timer without waiting the real second.
  await vi.runAllTimersAsync();
  const { text } = render(<Screen />);
  await expect.poll(text).toBe('screen');
});

test('React logs no error when the chunk arrives during a render', async () => {
  const logged = vi.spyOn(console, 'error');
  const Screen = onDemand(async () => CHUNK);
  const container = document.createElement('div');
  // With no boundary around it, a suspended transition commits nothing, so the container goes from
  // empty straight to "screen".
  startTransition(() => createRoot(container).render(<Screen />));
  await expect.poll(() => container.textContent).toBe('screen');
  expect(logged).not.toHaveBeenCalled();
});
