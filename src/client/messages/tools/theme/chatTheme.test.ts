/*
 * Tests the theme store through its exported actions, against a fake page whose storage can be
 * filled beforehand. The store reads storage while its module is being evaluated, so each test
 * calls `load` first: it resets the module registry, seeds the records and only then imports.
 * Stored records, uploads and refused writes are then checked through `chatTheme.get()`.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { fakePage } from '#/services/testing/fakePage.ts';

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

async function load(entries: Record<string, string> = {}) {
  vi.resetModules();
  const { stored, window } = fakePage();
  for (const [key, value] of Object.entries(entries)) stored.set(key, value);
  return { window, ...(await import('./chatTheme.ts')), ...(await import('#/services/lib/notify.ts')) };
}

test('invalid stored records load as the defaults', async () => {
  const { chatTheme } = await load({
    kelumi_chat_wallpaper_v2: '{"id":"gone","url":""}',
    kelumi_chat_bubble_color_v2: 'null',
    kelumi_custom_wallpapers_v2: '[',
  });
  expect(chatTheme.get()).toMatchObject({ activeWallpaper: { id: 'boss' }, activeBubbleColor: { id: 'kelumi_orange' }, customList: [] });
});

test('the newest twelve uploads are kept, and only removing the active one resets the theme', async () => {
  const { chatTheme, addCustomWallpaper, removeCustomWallpaper } = await load();
  vi.useFakeTimers({ now: 0 });
  // Thirteen uploads, one a millisecond, get the ids `custom_1` to `custom_13`. The limit of
  // twelve drops the first, "a".
  for (const name of [...'abcdefghij', '.png', 'exactly 18 letters.jpg', 'a name that is far too long.jpg']) {
    vi.advanceTimersByTime(1);
    addCustomWallpaper('data:image/png,', name);
  }
  const names = chatTheme.get().customList.map(({ name }) => name);
  expect(names).toEqual(['a name that is ...', 'exactly 18 letters', 'Custom Photo', ...'jihgfedcb']);

  // Each upload selects itself, so 13 is active and removing 12 must leave it so.
  removeCustomWallpaper('custom_12');
  expect(chatTheme.get().activeWallpaper.id).toBe('custom_13');
  removeCustomWallpaper('custom_13');
  expect(chatTheme.get().activeWallpaper.id).toBe('boss');
});

test('an upload that storage refuses changes nothing and is reported', async () => {
  const { window, chatTheme, addCustomWallpaper, toasts } = await load();
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const setItem = () => {
    throw new Error('Quota exceeded');
  };
  // Swapped in after loading, so the store has already started from the defaults.
  Object.assign(window, { localStorage: { getItem: () => null, setItem } });
  expect(addCustomWallpaper('data:image/png,', 'big.png')).toBe(false);
  expect(chatTheme.get()).toMatchObject({ activeWallpaper: { id: 'boss' }, customList: [] });
  expect(toasts.get().list).toMatchObject([{ kind: 'error' }]);
});
