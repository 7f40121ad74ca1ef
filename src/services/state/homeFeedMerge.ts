// How a loaded page is merged with the local entries of the Home and reels lists.
import type { FeedPost } from '../records.ts';
import { appendPage, missingFrom, putFirst } from './pagedList.ts';

interface Listed {
  id: string;
  __localPublished?: boolean;
}

/** Replaces the list with a first page, keeping in front the pinned item and just-published items that the page lacks. */
export function mergeFirstPage<Item extends Listed>(page: Item[], current: Item[], pinned: Item | null = null): Item[] {
  const published = current.filter(({ __localPublished }) => __localPublished);
  const list = appendPage(missingFrom(page, published), page);
  return pinned ? putFirst(pinned, list) : list;
}

/** Replaces the first page with the ranked one. Posts added in between, such as reposts, move behind it. */
export function mergeRanked(ranked: FeedPost[], firstPage: FeedPost[], current: FeedPost[], pinned: FeedPost | null = null): FeedPost[] {
  const added = missingFrom([...firstPage, ...ranked], current).filter(({ __localPublished }) => !__localPublished);
  return mergeFirstPage([...ranked, ...added], current, pinned);
}

/** Leaves `current` as it is up to the last of the given posts, and continues with the rest of `next`. */
export function keepInPlace<Item extends Listed>(ids: string[], current: Item[], next: Item[]): Item[] {
  const kept = current.slice(0, current.findLastIndex(({ id }) => ids.includes(id)) + 1);
  return appendPage(kept, next);
}

/** Feed responses have no view counts (each card fetches its own), so the known counts are copied to the new records. */
export function withKnownViews(page: FeedPost[], current: FeedPost[]): FeedPost[] {
  const known = new Map(current.map(({ id, viewsCount }) => [id, viewsCount]));
  return page.map((post) => ({ ...post, viewsCount: Math.max(post.viewsCount, known.get(post.id) ?? 0) }));
}
