import { afterEach, expect, test, vi } from 'vitest';
import { ManifestUpdateProvider, UpdateService } from './updateService.ts';

afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

const APK = 'https://kelumi.test/kelumi.apk';

test.each([
  ['a newer package', { versionCode: 2, apkUrl: APK }, { hasUpdate: true, apkUrl: APK }],
  ['a newer package beside it', { versionCode: 2, apkUrl: 'kelumi.apk' }, { hasUpdate: true, apkUrl: APK }],
  ['the installed version', { versionCode: 1, apkUrl: APK }, { hasUpdate: false }],
  ['a package without a URL', { versionCode: 2, apkUrl: ' ' }, { hasUpdate: false }],
  ['a package over plain http', { versionCode: 2, apkUrl: 'http://kelumi.test/kelumi.apk' }, { hasUpdate: false }],
  ['a javascript: URL', { versionCode: 2, apkUrl: 'javascript:alert(1)' }, { hasUpdate: false }],
])('the manifest names %s', async (_name, manifest, expected) => {
  const fetch = vi.fn(async (_url: string) => Response.json(manifest));
  vi.stubGlobal('fetch', fetch);
  const result = await new ManifestUpdateProvider('https://kelumi.test/m.json?a=1').checkForUpdate();
  expect(result).toMatchObject({ ...expected, isConfigured: true, latestVersion: '1.0.0' });
  expect(fetch.mock.lastCall?.[0]).toMatch(/\?a=1&_t=\d+$/);
});

test('an unset, failing or malformed manifest reports no update', async () => {
  const unavailable = { hasUpdate: false, isConfigured: false, statusMessage: 'Update checking is not currently available.' };
  expect(await new ManifestUpdateProvider(' ').checkForUpdate()).toMatchObject(unavailable);
  for (const response of [new Response('{}', { status: 500 }), new Response('<html>')]) {
    vi.stubGlobal('fetch', async () => response);
    expect(await new ManifestUpdateProvider(APK).checkForUpdate()).toMatchObject(unavailable);
  }
});

test('a result is cached for ten minutes unless forced, and replayed to late subscribers', async () => {
  vi.useFakeTimers();
  const found = { ...(await new ManifestUpdateProvider().checkForUpdate()), hasUpdate: true };
  const checkForUpdate = vi.fn(async () => found);
  const service = new UpdateService({ checkForUpdate });
  const received: unknown[] = [];
  vi.spyOn(console, 'error').mockImplementation(() => {});
  service.subscribe(() => {
    throw new Error('broken listener');
  });
  service.subscribe((result) => received.push(result));

  await service.checkForUpdates();
  vi.advanceTimersByTime(599_000);
  expect(await service.checkForUpdates()).toBe(found);
  expect(checkForUpdate).toHaveBeenCalledTimes(1);
  await service.checkForUpdates(true);
  vi.advanceTimersByTime(600_000);
  await service.checkForUpdates();
  expect(checkForUpdate).toHaveBeenCalledTimes(3);
  service.dismissUpdate();
  expect(received).toEqual([found, found, found, null]);
  const late = vi.fn();
  service.subscribe(late)();
  expect(late).toHaveBeenCalledWith(found);
});
