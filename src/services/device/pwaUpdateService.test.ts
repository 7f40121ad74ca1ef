import { afterEach, expect, test, vi } from 'vitest';
import { fakePage } from '../testing/fakePage.ts';

afterEach(() => vi.unstubAllGlobals());

class FakeWorker extends EventTarget {
  state = 'installing';
  messages: string[] = [];
  postMessage({ type }: { type: string }) {
    this.messages.push(type);
  }
  setState(state: string) {
    this.state = state;
    this.dispatchEvent(new Event('statechange'));
  }
}

/** A page with its worker registration; `controlled` is false on a first visit. */
async function open({ origin = 'https://kelumi.test', controlled = true } = {}) {
  vi.resetModules();
  const page = fakePage(origin);
  const reload = vi.fn();
  Object.assign(page.window, { location: Object.assign(new URL(origin), { reload }) });
  Object.assign(page.document, { readyState: 'complete' });
  const registration = Object.assign(new EventTarget(), {
    installing: null as FakeWorker | null,
    waiting: null as FakeWorker | null,
    update: vi.fn(async () => {}),
    unregister: vi.fn(async () => true),
  });
  const container = Object.assign(new EventTarget(), {
    controller: controlled ? {} : null,
    register: vi.fn(async () => registration),
    getRegistrations: async () => [registration],
  });
  vi.stubGlobal('navigator', { serviceWorker: container });
  vi.stubGlobal('setInterval', vi.fn());
  const { pwaUpdateService } = await import('./pwaUpdateService.ts');
  const seen: unknown[] = [];
  pwaUpdateService.subscribe((_hasUpdate, worker) => seen.push(worker));
  pwaUpdateService.init();
  await vi.waitFor(() => expect(registration.update.mock.calls.length + registration.unregister.mock.calls.length).toBe(1));

  const install = () => {
    const worker = new FakeWorker();
    registration.installing = worker;
    registration.dispatchEvent(new Event('updatefound'));
    worker.setState('installed');
    return worker;
  };
  return { pwaUpdateService, registration, container, reload, seen, install };
}

test('announces a new worker, but not the first installation', async () => {
  const first = await open({ controlled: false });
  first.install();
  expect(first.seen).toEqual([]);

  const { install, seen, pwaUpdateService, reload } = await open();
  const worker = install();
  expect(seen).toEqual([worker]);
  expect(worker.messages).toEqual(['SKIP_WAITING']);

  // The worker has usually activated by the time the user accepts.
  worker.setState('activated');
  pwaUpdateService.applyUpdate();
  expect(reload).toHaveBeenCalledOnce();
});

test('a waiting worker is activated first, and the page reloads once', async () => {
  const { pwaUpdateService, registration, container, reload, seen } = await open();
  const takeOver = () => container.dispatchEvent(new Event('controllerchange'));
  takeOver();
  const worker = new FakeWorker();
  registration.update.mockImplementationOnce(async () => {
    worker.state = 'installed';
    registration.waiting = worker;
  });
  // A second check returns false at once while the first is in flight.
  expect(await Promise.all([pwaUpdateService.checkForUpdates(), pwaUpdateService.checkForUpdates()])).toEqual([true, false]);
  expect(seen).toEqual([worker]);

  pwaUpdateService.applyUpdate();
  expect(worker.messages).toEqual(['SKIP_WAITING']);
  expect(reload).not.toHaveBeenCalled();
  takeOver();
  takeOver();
  expect(reload).toHaveBeenCalledOnce();
});

test('unregisters workers on "localhost", but registers one on 127.0.0.1', async () => {
  const development = await open({ origin: 'http://localhost:3000' });
  expect(development.container.register).not.toHaveBeenCalled();
  expect(development.registration.unregister).toHaveBeenCalledOnce();
  const { container } = await open({ origin: 'http://127.0.0.1:3000' });
  expect(container.register).toHaveBeenCalledWith('/sw.js', { updateViaCache: 'none' });
});
