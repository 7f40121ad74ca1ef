/*
 * Tests what the device remembers between visits, and how media URLs are resolved. The preference
 * tests run against a fake page whose storage they can seed and inspect. They import the modules
 * under test inside each test, after the reset in `beforeEach`, so state kept in module variables
 * starts anew. The URL helpers are imported once at the top and keep their state for the whole
 * run.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { fakePage } from './testing/fakePage.ts';
import { dataSaverUrl, resolveMediaUrl, toVideoSource } from './videoSource.ts';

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

  // A guest's attempt to switch the saver off must not stick: after signing in as "ada" it is
  // still on.
  setDataSaverEnabled(false);
  setIdentity('ada', '');
  expect([isDataSaverEnabled(), page.stored.get('kelumi:data-saver')]).toEqual([true, 'true']);
  setDataSaverEnabled(false);
  expect(isDataSaverEnabled()).toBe(false);
  setIdentity(null, '');
  expect(isDataSaverEnabled()).toBe(true);
  // The last event is the user's own "off". Returning to guest turns the saver on again but is
  // expected to send no event.
  expect(events).toEqual([true, false]);
});

test('the first-like banner shows once per device, and never to guests', async () => {
  const { setIdentity } = await import('./accountScope.ts');
  const { onFirstLikeBanner, triggerFirstLikeBanner } = await import('./state/firstLikeBanner.ts');
  const show = vi.fn();
  onFirstLikeBanner(show);
  // The guest's call comes first to show that it does not use up the one showing.
  const first = triggerFirstLikeBanner();
  setIdentity('ada', '');
  expect([first, triggerFirstLikeBanner(), triggerFirstLikeBanner()]).toEqual([false, true, false]);
  expect(show).toHaveBeenCalledTimes(1);
});

test('saved sounds are listed newest first, and invalid stored entries are skipped', async () => {
  const key = 'kelumi_saved_sounds_v2';
  const kept = { id: 'a', title: 'A', artist: 'Ada', coverUrl: '/a.jpg' };
  // Seeded before the import, so the entries are there however early the store reads them. The
  // second has only an id, and the third is no object.
  page.stored.set(key, JSON.stringify([kept, { id: 'b' }, null]));
  const { isSoundSaved, replaceSavedSounds, toggleSavedSound } = await import('./state/savedSoundsStore.ts');
  expect([isSoundSaved('a'), isSoundSaved('b')]).toEqual([true, false]);
  // True means that the sound is now saved. It has no artist, cover or audio, so the expected
  // entry shows the defaults, with the video doubling as the audio source.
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
  // Input that is not a list empties the store instead of leaving the old sounds in place.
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

  test('the data saver plays a rendition that exists, and does not change its choice', () => {
    // The first call settles the choice for a video, so the second gets the rendition without
    // naming it. In the next line "/b.mp4" is first asked for without one and stays with the
    // original, which avoids a change of source during playback.
    expect([dataSaverUrl('/a.mp4', '/a-480.mp4'), dataSaverUrl('/a.mp4')]).toEqual(['/a-480.mp4', '/a-480.mp4']);
    expect([dataSaverUrl('/b.mp4'), dataSaverUrl('/b.mp4', '/b-480.mp4')]).toEqual(['/b.mp4', '/b.mp4']);
  });

  test.each([
    ['a.MP4', undefined, { type: 'mp4', url: '/a.MP4', posterUrl: '/a.jpg', qualityPreference: 'auto' }],
    ['/api/posts/media/a.mp4', undefined, { type: 'mp4', posterUrl: '' }],
    ['/live.m3u8', 'p.jpg', { type: 'hls', url: '/live.m3u8', posterUrl: '/p.jpg' }],
    [{ type: 'hls' as const, qualityPreference: '480' }, undefined, { type: 'hls', url: '', posterUrl: '', qualityPreference: '480' }],
  ])('builds the video source for %o', (source, poster, expected) => expect(toVideoSource(source, poster)).toMatchObject(expected));
});
