// The look of all conversations: one preference of the device. Every action returns false if storage refused it.
import { createStore, notify, type Stored, storedJson, truncate, useStore, windowSignal } from '#/services/lib/index.ts';
import {
  type ChatBubbleColor,
  type ChatThemePreset,
  type ChatWallpaper,
  DEFAULT_BUBBLE_COLOR,
  DEFAULT_WALLPAPER,
  resolvePreset,
} from './themes.ts';

const MAX_UPLOADS = 12;

/**
 * Accepts a record with a non-empty `url` or with the solid-colour flag, so
 * `{"id":"gone","url":""}` fails. The optional chaining makes a stored `null` fail too instead of
 * throwing.
 */
const isWallpaper = (value: unknown): value is ChatWallpaper => {
  const record = value as Partial<ChatWallpaper> | null;
  return Boolean(record?.url) || record?.isSolidColor === true;
};
const isBubbleColor = (value: unknown): value is ChatBubbleColor => Boolean((value as Partial<ChatBubbleColor> | null)?.bgHex);
/**
 * One bad entry rejects the whole list. An empty list passes.
 */
const isWallpaperList = (value: unknown): value is ChatWallpaper[] => Array.isArray(value) && value.every(isWallpaper);

const storedWallpaper = storedJson('kelumi_chat_wallpaper_v2', isWallpaper, DEFAULT_WALLPAPER);
const storedBubbleColor = storedJson('kelumi_chat_bubble_color_v2', isBubbleColor, DEFAULT_BUBBLE_COLOR);
const storedUploads = storedJson('kelumi_custom_wallpapers_v2', isWallpaperList, []);

const read = () => ({
  activeWallpaper: storedWallpaper.read(),
  activeBubbleColor: storedBubbleColor.read(),
  customList: storedUploads.read(),
});

/**
 * Filled on import, so storage must hold its records before this module is first evaluated.
 */
export const chatTheme = createStore(read());

const themeChanged = windowSignal('kelumi_chat_theme_changed');
// Actions do not set the store themselves. They write and send this signal, and the store then
// reloads from storage.
themeChanged.listen(() => chatTheme.set(read()));
// The browser fires this for changes made by other documents. A null key means that the whole
// storage was cleared, so that reloads as well.
window.addEventListener('storage', ({ key }) => {
  // Other tabs write many keys, and a reload re-renders every bubble.
  if (!key || /^kelumi_(chat_wallpaper|chat_bubble|custom_wallpapers)/.test(key)) chatTheme.set(read());
});

export const useChatTheme = () => useStore(chatTheme, (state) => state);

/**
 * Signals only after a successful write. A refused one leaves the store on its previous state and
 * shows a toast.
 */
function save<Value>(stored: Stored<Value>, value: Value, failureLog: string): boolean {
  const isSaved = stored.write(value);
  if (isSaved) themeChanged.send();
  else {
    console.error(failureLog);
    notify('Could not save the theme. Storage on this device is full or blocked.', 'error');
  }
  return isSaved;
}

const saveUploads = (list: ChatWallpaper[]) => save(storedUploads, list, 'Failed to save custom wallpapers');

export const selectWallpaper = (wallpaper: ChatWallpaper) => save(storedWallpaper, wallpaper, 'Failed to save wallpaper');
export const selectBubbleColor = (color: ChatBubbleColor) => save(storedBubbleColor, color, 'Failed to save bubble color');
/**
 * A refused first write skips the second, so the user sees one toast and not two.
 */
export const resetToDefault = () => selectWallpaper(DEFAULT_WALLPAPER) && selectBubbleColor(DEFAULT_BUBBLE_COLOR);

export function selectThemePreset(preset: ChatThemePreset): boolean {
  const { wallpaper, bubbleColor } = resolvePreset(preset);
  return selectWallpaper(wallpaper) && selectBubbleColor(bubbleColor);
}

export function addCustomWallpaper(url: string, fileName: string): boolean {
  // Drops only the last extension: "a.b.jpg" becomes "a.b". A file called ".png" leaves nothing
  // and gets the fallback name.
  const stem = fileName.replace(/\.[^.]*$/, '');
  const name = stem.length > 18 ? `${truncate(stem, 15)}...` : stem || 'Custom Photo';
  const wallpaper: ChatWallpaper = { id: `custom_${Date.now()}`, name, url, isCustom: true };
  // The newest goes first, so the cut drops the oldest. The upload becomes active only once the
  // list has been saved.
  return saveUploads([wallpaper, ...storedUploads.read()].slice(0, MAX_UPLOADS)) && selectWallpaper(wallpaper);
}

export function removeCustomWallpaper(id: string): boolean {
  if (!saveUploads(storedUploads.read().filter((wallpaper) => wallpaper.id !== id))) return false;
  // Removing an inactive upload leaves the theme alone. Removing the active one also resets the
  // bubble colour.
  return storedWallpaper.read().id !== id || resetToDefault();
}
