/*
 * Runs the update check against a stubbed platform, service worker and manifest response, and
 * compares the whole outcome for each combination.
 */
import { expect, test, vi } from 'vitest';
import { pwaUpdateService } from '#/services/device/pwaUpdateService.ts';
import { ManifestUpdateProvider, updateService } from '#/services/device/updateService.ts';
import { checkForUpdates } from './checkForUpdates.ts';

const apkUrl = 'https://kelumi.test/kelumi.apk';
const message = 'A new version of Kelumi is available.';

// In the last row both a waiting worker and version code 2 are present: the worker wins, so the
// outcome has no apkUrl. A version code of undefined stands for a provider without a manifest
// path.
test.each([
  ['web', false, undefined, { message: 'Kelumi is up to date.' }],
  ['android', false, undefined, { message: 'Update checking is not currently available.' }],
  ['android', false, 1, { message: 'Kelumi is up to date.' }],
  ['android', false, 2, { message, apkUrl }],
  ['web', true, 2, { message, isWorkerReady: true }],
])('on %s, with a waiting worker: %s and a published version code of %s', async (platform, isWaiting, versionCode, outcome) => {
  vi.stubGlobal('Capacitor', { getPlatform: () => platform });
  vi.stubGlobal('fetch', async () => Response.json({ versionCode, apkUrl }));
  vi.spyOn(pwaUpdateService, 'checkForUpdates').mockResolvedValue(isWaiting);
  const provider = new ManifestUpdateProvider(versionCode ? '/manifest.json' : '');
  vi.spyOn(updateService, 'checkForUpdates').mockImplementation(() => provider.checkForUpdate());
  expect(await checkForUpdates()).toEqual(outcome);
});
