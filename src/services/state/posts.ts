// A post can be in several lists at once. This module keeps the copies in sync.
import type { Store } from '../lib/index.ts';
import type { FeedPost, ReelItem } from '../records.ts';
import { overlays } from './overlays.ts';

type PostOrReel = FeedPost | ReelItem;

/** The values that an updater function can read, whether the copy is a post or a reel. */
type PostValues = Pick<FeedPost, 'caption' | 'likes' | 'shares' | 'commentsCount' | 'viewsCount' | 'tippedAmount'>;

/** New values, or an updater that is called once for each copy. Uses the post's field names, also for reels. */
export type PostChange = Partial<FeedPost> | ((current: PostValues) => Partial<FeedPost>);

type Repostable = Pick<FeedPost, 'id' | 'repostOf'>;

/** The id that likes, comments and other engagement go to: a repost passes them on to its original. */
export const originalId = ({ id, repostOf }: Repostable): string => repostOf ?? id;

export const asOriginal = <Post extends Repostable>(post: Post): Post => (post.repostOf ? { ...post, id: post.repostOf } : post);

/** Post field to reel field. Reels ignore every other change. */
const REEL_FIELDS: Partial<Record<string, keyof ReelItem>> = {
  caption: 'caption',
  likes: 'likesCount',
  shares: 'sharesCount',
  commentsCount: 'commentsCount',
  viewsCount: 'viewsCount',
};

/** Tests a reel's field, because a reel that was built from a post record has the post's fields too. */
const isReel = (item: PostOrReel): item is ReelItem => 'likesCount' in item;

function valuesOf(item: PostOrReel): PostValues {
  if (!isReel(item)) return item;
  const { caption, likesCount, sharesCount, commentsCount, viewsCount } = item;
  return { caption, likes: likesCount, shares: sharesCount, commentsCount, viewsCount, tippedAmount: 0 };
}

/** Returns the same object if no value changes. */
function applyChange<Item extends PostOrReel>(item: Item, change: PostChange): Item {
  let changed = item;
  for (const [name, value] of Object.entries(typeof change === 'function' ? change(valuesOf(item)) : change)) {
    const field = (isReel(item) ? REEL_FIELDS[name] : name) as keyof Item | undefined;
    if (field && item[field] !== value) changed = { ...changed, [field]: value };
  }
  return changed;
}

type PostField = PostOrReel[] | PostOrReel | null;
type PostFieldName<State> = { [Name in keyof State]: State[Name] extends PostField ? Name : never }[keyof State];

/** Returns the same object if nothing changes. */
type PostUpdate = <Item extends PostOrReel>(item: Item) => Item;

/** Returns the same value if nothing in it changes. */
function updateField(value: PostField, update: PostUpdate): PostField {
  if (!Array.isArray(value)) return value && update(value);
  const updated = value.map((item) => update(item));
  return updated.some((item, index) => item !== value[index]) ? updated : value;
}

const lists = new Set<(update: PostUpdate) => void>();

/**
 * Makes `updatePost` and `updateAllPosts` reach the named fields of a store. Each field holds a list of posts or reels, a single one,
 * or null. Returns an unregister function.
 */
export function registerPostList<State extends object>(store: Store<State>, ...fields: PostFieldName<State>[]): () => void {
  const updateList = (update: PostUpdate) => {
    const state = store.get();
    const changes = fields
      .map((field) => [field, updateField(state[field] as PostField, update)] as const)
      .filter(([field, value]) => value !== state[field]);
    if (changes.length > 0) store.set(Object.fromEntries(changes) as Partial<State>);
  };
  lists.add(updateList);
  return () => void lists.delete(updateList);
}

registerPostList(overlays, 'commentsPost', 'sharedPost');

/** Applies the update to each post and reel in every registered list. */
export function updateAllPosts(update: PostUpdate): void {
  for (const updateList of lists) updateList(update);
}

/** For each list request in flight, the values set since it was sent, by post id. */
const updatesInFlight = new Set<Map<string, Partial<FeedPost>>>();

/** Changes a post or reel in every registered list, and its reposts with it. Other records, and lists without it, keep their identity. */
export function updatePost(postId: string, change: PostChange): void {
  updateAllPosts((item) => (item.id === postId || originalId(item) === postId ? applyChange(item, change) : item));
  if (typeof change === 'function') return;
  for (const updates of updatesInFlight) updates.set(postId, { ...updates.get(postId), ...change });
}

/**
 * Reapplies to a list response the values that were set while it was in flight, so that a slow response cannot undo a like
 * or an edit. Updater functions are not replayed: the response may already include their increment.
 */
export async function withRecentUpdates<Key extends string, Page extends Record<Key, PostOrReel[]>>(
  key: Key,
  request: Promise<Page>,
): Promise<Page> {
  const updates = new Map<string, Partial<FeedPost>>();
  updatesInFlight.add(updates);
  const page = await request.finally(() => updatesInFlight.delete(updates));
  return { ...page, [key]: page[key].map((item) => applyChange(item, updates.get(item.id) ?? {})) };
}
