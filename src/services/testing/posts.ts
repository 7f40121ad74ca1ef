import { normalizePost } from '../normalizePost.ts';
import type { FeedPost } from '../records.ts';

export const post = (id: string, more: Partial<FeedPost> = {}): FeedPost => ({
  ...normalizePost({ id, creator: { id: `author of ${id}`, username: `by_${id}` }, mediaUrls: ['/a.jpg'] }),
  ...more,
});

export const ids = (list: { id: string }[]): string => list.map(({ id }) => id).join(' ');
