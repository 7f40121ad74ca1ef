// What the Home page shows of its posts, and what stands between them.
import type { FeedPost } from '#/services/records.ts';

interface Filter {
  /** As typed in the header. */
  search: string;
  /** False for accounts that were muted or blocked. */
  canShow(account: string): boolean;
  /** Ids of cards that stay in spite of that. */
  kept: string[];
}

/** The ids of the posts that pass, so that a change within a post leaves the list as it is. */
export function visibleIds(posts: FeedPost[], { search, canShow, kept }: Filter): string[] {
  const wanted = search.toLowerCase();
  const isVisible = (post: FeedPost): boolean => {
    const { id, creator, caption, location } = post;
    if (!creator || !Array.isArray(post.mediaUrls)) return false;
    if (!kept.includes(id) && !canShow(creator.id || creator.username || '')) return false;
    return !wanted || [caption, creator.name, creator.username, location].some((text) => (text ?? '').toLowerCase().includes(wanted));
  };
  return posts.filter(isVisible).map(({ id }) => id);
}

export type FeedEntry =
  | { kind: 'post'; key: string; index: number }
  | { kind: 'support'; key: string }
  /** `turn` picks the reel. */
  | { kind: 'reel'; key: string; turn: number };

const POSTS_PER_REEL = 5;

/** A support suggestion follows the third post, a reel every fifth; a short list has its one reel after the second. */
export function feedEntries(postIds: string[], reelCount: number): FeedEntry[] {
  return postIds.flatMap((id, index): FeedEntry[] => {
    const place = index + 1;
    const turn = Math.floor(place / POSTS_PER_REEL);
    const isReelDue = place % POSTS_PER_REEL === 0 || (place === 2 && postIds.length < POSTS_PER_REEL);
    return [
      { kind: 'post', key: id, index },
      ...(place === 3 ? [{ kind: 'support', key: 'support' } as const] : []),
      ...(isReelDue && reelCount > 0 ? [{ kind: 'reel', key: `reel ${turn}`, turn: turn % reelCount } as const] : []),
    ];
  });
}
