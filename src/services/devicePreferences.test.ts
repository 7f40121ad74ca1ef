import { beforeEach, describe, expect, test, vi } from 'vitest';
import { fakePage } from './testing/fakePage.ts';
import { resolveMediaUrl, toVideoSource, withMediaQuality } from './videoSource.ts';

let page: ReturnType<typeof fakePage>;
beforeEach(() => {
  vi.resetModules();
  page = fakePage();
});

test('the data saver is on for guests, and for others until they switch it off', async () => {
  const { setIdentity } = await import('./accountScope.ts');
  const { isDataSaverEnabled, setDataSaverEnabled } = await import('./dataSaverPreference.ts');
  const events: unknown[] = [];
  page.window.addEventListener('kelumi:data-saver-change', (event) => events.push((event as CustomEvent).detail));

  setDataSaverEnabled(false);
  setIdentity('ada', '');
  expect([isDataSaverEnabled(), page.stored.get('kelumi:data-saver')]).toEqual([true, 'true']);
  setDataSaverEnabled(false);
  expect(isDataSaverEnabled()).toBe(false);
  setIdentity(null, '');
  expect(isDataSaverEnabled()).toBe(true);
  expect(events).toEqual([true, false]);
});

test('the first-like banner shows once per device, and never to guests', async () => {
  const { setIdentity } = await import('./accountScope.ts');
  const { onFirstLikeBanner, triggerFirstLikeBanner } = await import('./state/firstLikeBanner.ts');
  const show = vi.fn();
  onFirstLikeBanner(show);
  const first = triggerFirstLikeBanner();
  setIdentity('ada', '');
  expect([first, triggerFirstLikeBanner(), triggerFirstLikeBanner()]).toEqual([false, true, false]);
  expect(show).toHaveBeenCalledTimes(1);
});

test('saved sounds are listed newest first, and invalid stored entries are skipped', async () => {
  const key = 'kelumi_saved_sounds_v2';
  const kept = { id: 'a', title: 'A', artist: 'Ada', coverUrl: '/a.jpg' };
  page.stored.set(key, JSON.stringify([kept, { id: 'b' }, null]));
  const { isSoundSaved, replaceSavedSounds, toggleSavedSound } = await import('./state/savedSoundsStore.ts');
  expect([isSoundSaved('a'), isSoundSaved('b')]).toEqual([true, false]);
  expect(toggleSavedSound({ id: 'c', title: 'C', videoUrl: '/c.mp4', originalCreator: { id: 'obi', username: 'obi' } })).toBe(true);
  expect(JSON.parse(page.stored.get(key) ?? '')).toEqual([
    {
      id: 'c',
      title: 'C',
      artist: 'Original Artist',
      duration: '—',
      coverUrl: '/kelumi-logo.png',
      category: 'Sounds',
      audioUrl: '/c.mp4',
      videoUrl: '/c.mp4',
      allowSoundReuse: false,
      creatorId: 'obi',
      creatorUsername: 'obi',
    },
    kept,
  ]);
  expect(toggleSavedSound(kept)).toBe(false);
  replaceSavedSounds('nonsense');
  expect(isSoundSaved('c')).toBe(false);
});

describe('media URLs', () => {
  test.each([
    [' media/a.jpg ', '/media/a.jpg'],
    ['/media/a.jpg', '/media/a.jpg'],
    ['blob:x', 'blob:x'],
    ['https://cdn.test/a', 'https://cdn.test/a'],
    ['  ', ''],
    [null, ''],
  ])('%o resolves to %o', (path, url) => expect(resolveMediaUrl(path)).toBe(url));

  test.each([
    ['/api/posts/media/a.mp4?quality=720#t=1', '/api/posts/media/a.mp4?quality=480#t=1'],
    ['https://cdn.test/api/posts/media/a.mp4', 'https://cdn.test/api/posts/media/a.mp4?quality=480'],
    ['/demo/a.mp4', '/demo/a.mp4'],
    ['blob:/api/posts/media/a.mp4', 'blob:/api/posts/media/a.mp4'],
  ])('%s at lower quality is %s', (url, expected) => expect(withMediaQuality(url, '480')).toBe(expected));

  test.each([
    ['a.MP4', undefined, { type: 'mp4', url: '/a.MP4', posterUrl: '/a.jpg', qualityPreference: 'auto' }],
    ['/api/posts/media/a.mp4', undefined, { type: 'mp4', posterUrl: '' }],
    ['/live.m3u8', 'p.jpg', { type: 'hls', url: '/live.m3u8', posterUrl: '/p.jpg' }],
    [{ type: 'hls' as const, qualityPreference: '480' }, undefined, { type: 'hls', url: '', posterUrl: '', qualityPreference: '480' }],
  ])('builds the video source for %o', (source, poster, expected) => expect(toVideoSource(source, poster)).toMatchObject(expected));
});
