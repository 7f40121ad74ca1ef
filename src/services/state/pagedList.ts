import { latestOnly, type Store } from '../lib/index.ts';

export interface PagingState {
  /** The first page is loading. The store's owner sets it; a finished request clears it. */
  isLoading: boolean;
  isLoadingMore: boolean;
  /** Null when there is no next page to request. */
  cursor: string | null;
}

interface HasId {
  id: string;
}

/** The items that are not in `list`, without duplicates. */
export function missingFrom<Item extends HasId>(list: HasId[], items: Item[]): Item[] {
  const known = new Set(list.map(({ id }) => id));
  return items.filter(({ id }) => !known.has(id) && known.add(id));
}

export const appendPage = <Item extends HasId>(current: Item[], page: Item[]): Item[] => [...current, ...missingFrom(current, page)];

export const putFirst = <Item extends HasId>(item: Item, list: Item[]): Item[] => appendPage([item], list);

interface FirstPageOptions<Items, Page> {
  request: Promise<Page>;
  /** Builds the new list. By default the page replaces the current one. */
  merge?(page: Items, current: Items): Items;
  /** Return false to discard the response. */
  isWanted?(): boolean;
  /** Called right after the store is updated, before React renders. */
  onLoaded?(page: Page): void;
  onError(error: unknown): void;
}

/**
 * Cursor paging for the list in `store[key]`; a page carries its items under the same key. A superseded request changes
 * nothing and calls no callback. Call `cancel` when the account changes.
 */
export function pagedList<Key extends string, State extends PagingState & Record<Key, HasId[]>>(store: Store<State>, key: Key) {
  type Page = Record<Key, State[Key]> & { nextCursor: string | null };
  const requests = latestOnly();
  const set = (paging: Partial<PagingState>, items?: HasId[]) => store.set({ ...paging, ...(items && { [key]: items }) } as Partial<State>);

  /** Discards every request in flight. */
  function cancel(): void {
    requests.start();
    set({ isLoadingMore: false });
  }

  /** Replaces the list. A failure keeps the list and its cursor. */
  async function loadFirstPage({ request, merge, isWanted, onLoaded, onError }: FirstPageOptions<State[Key], Page>): Promise<void> {
    cancel();
    const isLatest = requests.join();
    let page: Page;
    try {
      page = await request;
    } catch (error) {
      if (!isLatest()) return;
      set({ isLoading: false });
      return onError(error);
    }
    if (!isLatest()) return;
    if (isWanted && !isWanted()) return set({ isLoading: false });
    // A next page that was requested in the meantime belongs to the old list.
    cancel();
    const items = (page as Record<Key, State[Key]>)[key];
    set({ cursor: page.nextCursor, isLoading: false }, merge ? merge(items, store.get()[key]) : items);
    onLoaded?.(page);
  }

  function canLoadMore(): boolean {
    const { cursor, isLoading, isLoadingMore } = store.get();
    return Boolean(cursor) && !isLoading && !isLoadingMore;
  }

  /** Appends the next page, one request at a time. A failure keeps the cursor, so the next call retries. */
  async function loadMore(fetchPage: (cursor: string) => Promise<Page>, onError: (error: unknown) => void): Promise<void> {
    const { cursor } = store.get();
    if (!cursor || !canLoadMore()) return;
    const isLatest = requests.join();
    set({ isLoadingMore: true });
    try {
      const page = await fetchPage(cursor);
      if (isLatest()) set({ cursor: page.nextCursor, isLoadingMore: false }, appendPage<HasId>(store.get()[key], page[key]));
    } catch (error) {
      if (!isLatest()) return;
      set({ isLoadingMore: false });
      onError(error);
    }
  }

  return { cancel, loadFirstPage, canLoadMore, loadMore };
}
