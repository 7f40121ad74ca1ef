// Which posts Home shows, and where suggestions go between them.
import { relationshipTarget } from '#/client/common/creatorMatch.ts';
import { formatHandle, textFilter } from '#/services/lib/index.ts';
import type { FeedPost } from '#/services/records.ts';

interface Filter {
  /** The text of the header's search field. */
  search: string;
  /** False for muted and blocked accounts. */
  canShow(account: string): boolean;
  /** Ids of posts that are shown even if `canShow` is false. */
  kept: string[];
}

/** Returns ids rather than posts, so that a change within a post does not re-render the list. */
export function visibleIds(posts: FeedPost[], { search, canShow, kept }: Filter): string[] {
  const matches = textFilter(search);
  const isVisible = (post: FeedPost): boolean => {
    const { id, creator, caption, location } = post;
    if (!creator || !Array.isArray(post.mediaUrls)) return false;
    if (!kept.includes(id) && !canShow(relationshipTarget(creator))) return false;
    return matches(caption, creator.name, formatHandle(creator.username), location);
  };
  return posts.filter(isVisible).map(({ id }) => id);
}

export type FeedEntry =
  | { kind: 'post'; key: string; index: number }
  | { kind: 'people'; key: string }
  | { kind: 'support'; key: string }
  | { kind: 'reel'; key: string; reelIndex: number };

const POSTS_PER_REEL = 5;

/**
 * People to follow come after the first post, the support suggestion after the third and a reel after every fifth. A shorter list has
 * one reel after the second. The last two are keyed by the post above them: otherwise a post added on top would make React move
 * posts past them, and the browser loses the scroll position when the element that anchors it is moved.
 */
export function feedEntries(postIds: string[], reelCount: number): FeedEntry[] {
  return postIds.flatMap((id, index): FeedEntry[] => {
    const position = index + 1;
    const slot = Math.floor(position / POSTS_PER_REEL);
    const isReelDue = position % POSTS_PER_REEL === 0 || (position === 2 && postIds.length < POSTS_PER_REEL);
    return [
      { kind: 'post', key: id, index },
      ...(position === 1 ? [{ kind: 'people', key: 'people' } as const] : []),
      ...(position === 3 ? [{ kind: 'support', key: `support after ${id}` } as const] : []),
      ...(isReelDue && reelCount > 0 ? [{ kind: 'reel', key: `reel after ${id}`, reelIndex: slot % reelCount } as const] : []),
    ];
  });
}
