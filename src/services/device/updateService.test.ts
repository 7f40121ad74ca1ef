import { afterEach, expect, test, vi } from 'vitest';
import { ManifestUpdateProvider, UpdateService } from './updateService.ts';

afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

const APK = 'https://kelumi.test/kelumi.apk';

test.each([
  ['a newer package', { versionCode: 2, apkUrl: APK }, true],
  ['the running one', { versionCode: 1, apkUrl: APK }, false],
  ['one without an address', { versionCode: 2, apkUrl: ' ' }, false],
  ['one over plain http', { versionCode: 2, apkUrl: 'http://kelumi.test/kelumi.apk' }, false],
  ['a script', { versionCode: 2, apkUrl: 'javascript:alert(1)' }, false],
])('the manifest names %s', async (_name, manifest, hasUpdate) => {
  const fetch = vi.fn(async (_url: string) => Response.json(manifest));
  vi.stubGlobal('fetch', fetch);
  const result = await new ManifestUpdateProvider('https://kelumi.test/m.json?a=1').checkForUpdate();
  expect(result).toMatchObject({ hasUpdate, isConfigured: true, latestVersion: '1.0.0' });
  expect(fetch.mock.lastCall?.[0]).toMatch(/\?a=1&_t=\d+$/);
});

test('a manifest that is unset, refused or broken announces nothing', async () => {
  const unavailable = { hasUpdate: false, isConfigured: false, statusMessage: 'Update checking is not currently available.' };
  expect(await new ManifestUpdateProvider(' ').checkForUpdate()).toMatchObject(unavailable);
  for (const answer of [new Response('{}', { status: 500 }), new Response('<html>')]) {
    vi.stubGlobal('fetch', async () => answer);
    expect(await new ManifestUpdateProvider(APK).checkForUpdate()).toMatchObject(unavailable);
  }
});

test('a result serves for ten minutes unless a new one is forced, and late listeners hear it', async () => {
  vi.useFakeTimers();
  const service = new UpdateService();
  const found = { ...(await new ManifestUpdateProvider().checkForUpdate()), hasUpdate: true };
  const checkForUpdate = vi.fn(async () => found);
  service.setProvider({ checkForUpdate });
  const heard: unknown[] = [];
  vi.spyOn(console, 'error').mockImplementation(() => {});
  service.subscribe(() => {
    throw new Error('broken listener');
  });
  service.subscribe((result) => heard.push(result));

  await service.checkForUpdates();
  vi.advanceTimersByTime(599_000);
  expect(await service.checkForUpdates()).toBe(found);
  expect(checkForUpdate).toHaveBeenCalledTimes(1);
  await service.checkForUpdates(true);
  vi.advanceTimersByTime(600_000);
  await service.checkForUpdates();
  expect(checkForUpdate).toHaveBeenCalledTimes(3);
  service.dismissUpdate();
  expect(heard).toEqual([found, found, found, null]);
  const late = vi.fn();
  service.subscribe(late)();
  expect(late).toHaveBeenCalledWith(found);
});
