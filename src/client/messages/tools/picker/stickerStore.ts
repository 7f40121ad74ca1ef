// The user's favourite and own stickers, kept on the device for each account.
import { keepPerAccount } from '#/services/accountStorage.ts';
import { createStore, notify, readFile, type Stored, storedList, storedText } from '#/services/lib/index.ts';
import { isPrivateUrl, shrinkPicture } from '../mediaFiles.ts';
import { toggled } from '../toggled.ts';

const FAVORITES_KEY = 'kelumi_favorite_stickers';
const CUSTOM_KEY = 'kelumi_custom_stickers';
const STICKER_SIDE = 320;

const storedFavorites = storedList(FAVORITES_KEY);
const storedCustom = storedList(CUSTOM_KEY);

const read = () => ({
  favorites: storedFavorites.read(),
  custom: storedCustom.read(),
  /** False until the first favourite is stored; the picker shows two samples meanwhile. */
  hasStoredFavorites: storedText(FAVORITES_KEY).read() !== '',
});

export const stickers = createStore(read());
const reload = () => stickers.set(read());

keepPerAccount([FAVORITES_KEY, CUSTOM_KEY], reload);
window.addEventListener('storage', ({ key }) => (!key || key === FAVORITES_KEY || key === CUSTOM_KEY) && reload());

function save(stored: Stored<string[]>, list: string[]): boolean {
  const isSaved = stored.write(list);
  if (isSaved) reload();
  else notify('Could not save the sticker. Storage on this device is full or blocked.', 'error');
  return isSaved;
}

/** These two return false if storage refused the change. */
export const toggleFavorite = (url: string): boolean => save(storedFavorites, toggled(storedFavorites.read(), url));
export const addCustomSticker = (url: string): boolean => save(storedCustom, [url, ...storedCustom.read()]);

export const stickerFromFile = (file: Blob): Promise<string> => shrinkPicture(file, STICKER_SIDE);

/** The form in which a sticker can be stored: a message's link is private and expires, so its bytes are kept instead. */
export const storableSticker = async (url: string): Promise<string> => (isPrivateUrl(url) ? stickerFromFile(await readFile(url)) : url);
