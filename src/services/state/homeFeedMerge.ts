// How answers and local changes find their place in the lists of Home and Reels, which hold each item once.
import type { FeedPost } from '../records.ts';

interface Listed {
  id: string;
  __localPublished?: boolean;
}

const idsOf = (list: Listed[]): Set<string> => new Set(list.map(({ id }) => id));

/** What is not in the list yet, each id once. */
function newTo<Item extends Listed>(list: Listed[], items: Item[]): Item[] {
  const known = idsOf(list);
  return items.filter(({ id }) => !known.has(id) && known.add(id));
}

export const appendPage = <Item extends Listed>(current: Item[], page: Item[]): Item[] => [...current, ...newTo(current, page)];

export const putFirst = <Item extends Listed>(item: Item, list: Item[]): Item[] => appendPage([item], list);

/** A new beginning: of the old list only what was published from here a moment ago stays, and the pinned item. */
export function mergeFirstPage<Item extends Listed>(answer: Item[], current: Item[], pinned: Item | null = null): Item[] {
  const published = newTo(
    answer,
    current.filter(({ __localPublished }) => __localPublished),
  );
  const list = appendPage(published, answer);
  return pinned ? putFirst(pinned, list) : list;
}

/** The first page in its reader's own order, with what came in since behind it. */
export function mergeRanked(ranked: FeedPost[], firstPage: FeedPost[], current: FeedPost[], pinned: FeedPost | null = null): FeedPost[] {
  const since = newTo([...firstPage, ...ranked], current).filter(({ __localPublished }) => !__localPublished);
  return mergeFirstPage([...ranked, ...since], current, pinned);
}

/** The feed's answers carry no view counts, which each card learns by itself: what was learnt goes over to the new records. */
export function withKnownViews(answer: FeedPost[], current: FeedPost[]): FeedPost[] {
  const known = new Map(current.map(({ id, viewsCount }) => [id, viewsCount]));
  return answer.map((post) => ({ ...post, viewsCount: Math.max(post.viewsCount, known.get(post.id) ?? 0) }));
}
