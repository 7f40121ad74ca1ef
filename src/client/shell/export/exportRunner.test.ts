import { beforeEach, expect, test, vi } from 'vitest';
import { buildExportFileName } from '#/services/exportDownloads.ts';
import { publishing } from '#/services/state/publishing.ts';
import { post } from '#/services/testing/posts.ts';
import { cancelWatermarkedExport, startWatermarkedExport } from './exportRunner.ts';

const saved: string[] = [];
vi.mock('#/services/lib/index.ts', async (original) => ({
  ...(await original<object>()),
  downloadFile: (_file: unknown, name: string) => saved.push(name),
}));
vi.mock('#/services/state/feedScroll.ts', () => ({}));

beforeEach(() => {
  saved.length = 0;
  vi.useFakeTimers();
  vi.stubGlobal('window', { location: { href: 'https://kelumi.test/', origin: 'https://kelumi.test' } });
  cancelWatermarkedExport();
});

const stubMedia = (type: string, status = 200) =>
  vi.stubGlobal('fetch', async () => new Response('media', { status, headers: { 'Content-Type': type } }));

const author = { ...post('a').creator, username: 'ama.ra-1' };
const postWith = (mediaUrl?: string) => post('a', { creator: author, mediaUrls: mediaUrl ? [mediaUrl] : [] });

test.each([
  ['ama.ra-1', 'Kelumi_@amara1.mp4'],
  ['...', 'Kelumi_@creator.mp4'],
])('the file name for the handle %s is %s', (handle, name) => {
  expect(buildExportFileName(handle)).toBe(name);
});

test.each([
  ['/clip.mp4', 'video/mp4', 'Kelumi_@amara1.mp4', 'Your video is ready!'],
  ['/a.jpg?quality=80', 'image/webp', 'Kelumi_@amara1.webp', 'Your picture is ready!'],
  ['/a.jpeg', 'application/octet-stream', 'Kelumi_@amara1.jpeg', 'Your picture is ready!'],
])('%s of type %s is saved as %s', async (url, type, name, message) => {
  stubMedia(type);
  await startWatermarkedExport(postWith(url));
  expect(saved).toEqual([name]);
  expect(publishing.get().export).toMatchObject({ isExporting: true, progress: 100, stageMessage: message });
  vi.advanceTimersByTime(1500);
  expect(publishing.get().export.isExporting).toBe(false);
});

test.each([
  ['without media', undefined, 200],
  ['whose media is gone', '/clip.mp4', 404],
])('a post %s is not saved and shows an error', async (_, url, status) => {
  stubMedia('video/mp4', status);
  await startWatermarkedExport(postWith(url));
  expect([saved, publishing.get().export.isError]).toEqual([[], true]);
});

test('a cancelled export saves nothing and shows no error', async () => {
  stubMedia('video/mp4');
  const running = startWatermarkedExport(postWith('/clip.mp4'));
  cancelWatermarkedExport();
  await running;
  expect([saved, publishing.get().export]).toEqual([[], expect.objectContaining({ isExporting: false, isError: false })]);
});
