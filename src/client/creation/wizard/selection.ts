// The wizard's photos and videos, in publishing order.
import { releaseLocalMedia } from '#/services/device/localMedia.ts';
import { createStore, useStore } from '#/services/lib/index.ts';

export const MAX_ITEMS = 10;

/** Shown in the editor only: the media is uploaded as it was picked. */
export const NO_EDITS = { rotation: 0, filter: 'none', brightness: 100, contrast: 100, saturation: 100, blur: 0 };

export type Edits = typeof NO_EDITS;

export interface WizardMediaItem extends Edits {
  url: string;
  type: 'image' | 'video';
  /** A video's preview frame. */
  posterUrl?: string;
}

interface Selection {
  items: WizardMediaItem[];
  activeUrl: string;
  /** Whether picked files are being checked. */
  isImporting: boolean;
}

export const selection = createStore<Selection>({ items: [], activeUrl: '', isImporting: false });

export const useSelectedItems = (): WizardMediaItem[] => useStore(selection, ({ items }) => items);

export const freePlaces = (): number => MAX_ITEMS - selection.get().items.length;

export const activateItem = (activeUrl: string): void => selection.set({ activeUrl });

/** The first added item becomes the active one. An item that is already selected moves to its new place. */
export function addItems(added: WizardMediaItem[], place: 'first' | 'last'): void {
  selection.set(({ items }) => {
    const others = items.filter((item) => !added.some(({ url }) => url === item.url));
    return { items: place === 'first' ? [...added, ...others] : [...others, ...added], activeUrl: added[0]?.url ?? '' };
  });
}

export function updateItem(url: string, change: Partial<WizardMediaItem>): void {
  selection.set(({ items }) => ({ items: items.map((item) => (item.url === url ? { ...item, ...change } : item)) }));
}

export function removeItem(url: string): void {
  selection.set(({ items, activeUrl }) => {
    const index = items.findIndex((item) => item.url === url);
    const rest = items.filter((item) => item.url !== url);
    return { items: rest, activeUrl: activeUrl === url ? ((rest[index] ?? rest.at(-1))?.url ?? '') : activeUrl };
  });
  releaseLocalMedia([url]);
}

export function clearSelection(): void {
  const { items } = selection.get();
  selection.reset();
  releaseLocalMedia(items.map(({ url }) => url));
}
