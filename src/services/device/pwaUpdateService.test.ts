import { afterEach, expect, test, vi } from 'vitest';
import { fakePage } from '../testing/fakePage.ts';

afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

class FakeWorker extends EventTarget {
  state = 'installing';
  messages: string[] = [];
  build: string;
  constructor(build = 'second') {
    super();
    this.build = build;
  }
  postMessage({ type }: { type: string }, [port]: MessagePort[] = []) {
    if (port) port.postMessage({ build: this.build });
    else this.messages.push(type);
  }
  setState(state: string) {
    this.state = state;
    this.dispatchEvent(new Event('statechange'));
  }
}

/** A page of the first build, with its worker registration. */
async function open(origin = 'https://kelumi.test', active: FakeWorker | null = null) {
  vi.resetModules();
  const page = fakePage(origin);
  const reload = vi.fn();
  Object.assign(page.window, { location: Object.assign(new URL(origin), { reload }) });
  Object.assign(page.document, { readyState: 'complete', documentElement: { dataset: { build: 'first' } } });
  const registration = Object.assign(new EventTarget(), {
    installing: null as FakeWorker | null,
    waiting: null as FakeWorker | null,
    active,
    update: vi.fn(async () => {}),
    unregister: vi.fn(async () => true),
  });
  const container = Object.assign(new EventTarget(), {
    controller: {},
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

  const install = (build: string) => {
    const worker = new FakeWorker(build);
    registration.installing = worker;
    registration.dispatchEvent(new Event('updatefound'));
    worker.setState('installed');
    registration.installing = null;
    return worker;
  };
  return { pwaUpdateService, registration, container, reload, seen, install };
}

test('announces a worker of another build than the page', async () => {
  const { install, seen, pwaUpdateService, reload } = await open();
  install('first');
  const worker = install('second');
  await vi.waitFor(() => expect(seen).toEqual([worker]));
  expect(worker.messages).toEqual(['SKIP_WAITING']);

  // The worker has usually activated by the time the user accepts.
  worker.setState('activated');
  expect(await pwaUpdateService.checkForUpdates()).toBe(true);
  pwaUpdateService.applyUpdate();
  expect(reload).toHaveBeenCalledOnce();
});

test('announces a worker that another tab has activated', async () => {
  const { registration, seen, pwaUpdateService } = await open();
  const activate = (build: string) => Object.assign(registration, { active: Object.assign(new FakeWorker(build), { state: 'activated' }) });
  activate('first');
  expect(await pwaUpdateService.checkForUpdates()).toBe(false);
  const { active } = activate('second');
  expect(await pwaUpdateService.checkForUpdates()).toBe(true);
  expect(seen).toEqual([active]);
});

test('announces a newer active worker to a page that started from the cache', async () => {
  const active = Object.assign(new FakeWorker('second'), { state: 'activated' });
  const { seen } = await open(undefined, active);
  await vi.waitFor(() => expect(seen).toEqual([active]));
});

test.each([
  ['takes over', 0],
  ['cannot take over, because the old one is busy', 2000],
])('the page reloads once when a waiting worker %s', async (_name, after) => {
  const { pwaUpdateService, registration, container, reload, seen } = await open();
  const takeOver = () => container.dispatchEvent(new Event('controllerchange'));
  takeOver();
  const worker = new FakeWorker();
  registration.update.mockImplementationOnce(async () => {
    registration.installing = worker;
    setTimeout(() => worker.setState('installed'));
  });
  // A second check returns false at once while the first is in flight.
  expect(await Promise.all([pwaUpdateService.checkForUpdates(), pwaUpdateService.checkForUpdates()])).toEqual([true, false]);
  expect(seen).toEqual([worker]);

  worker.messages = [];
  vi.useFakeTimers();
  pwaUpdateService.applyUpdate();
  expect(worker.messages).toEqual(['SKIP_WAITING']);
  expect(reload).not.toHaveBeenCalled();
  vi.advanceTimersByTime(after);
  if (after === 0) takeOver();
  expect(reload).toHaveBeenCalledOnce();
  takeOver();
  vi.advanceTimersByTime(2000);
  expect(reload).toHaveBeenCalledOnce();
});

test('unregisters workers on "localhost", but registers one on 127.0.0.1', async () => {
  const development = await open('http://localhost:3000');
  expect(development.container.register).not.toHaveBeenCalled();
  expect(development.registration.unregister).toHaveBeenCalledOnce();
  const { container } = await open('http://127.0.0.1:3000');
  expect(container.register).toHaveBeenCalledWith('/sw.js', { updateViaCache: 'none' });
});
