import type { FeedCursor, HomeFeedPage, HomeFeedTab, PostList, PostRecord } from '#/shared/wire/posts.ts';
import { apiClient } from './api/apiClient.ts';
import { readData } from './api/readData.ts';
import { normalizePost } from './normalizePost.ts';
import type { FeedPost } from './records.ts';

export interface FeedPage {
  posts: FeedPost[];
  /** Null at the end. */
  nextCursor: FeedCursor | null;
}

const LONGEST_LIST = 100;
const withinList = (limit: number): number => Math.min(LONGEST_LIST, Math.max(1, limit));

const normalizePosts = (posts: PostRecord[] | undefined): FeedPost[] => (Array.isArray(posts) ? posts.map(normalizePost) : []);

async function getList(path: string, failure: string): Promise<FeedPost[]> {
  return normalizePosts(readData(await apiClient.get<PostList>(path), failure)?.posts);
}

/** Published posts of the Home feed, of the signed-in user and of one creator. */
export const feedService = {
  /** `ranked` asks for the reader's own order, which only "For you" has. */
  async getFeed(tab: HomeFeedTab = 'foryou', cursor?: FeedCursor | null, limit = 20, ranked = false): Promise<FeedPage> {
    const query = new URLSearchParams({ tab, limit: String(limit) });
    if (ranked && tab === 'foryou') query.set('ranked', '1');
    if (cursor) query.set('cursor', cursor);
    const page = readData(await apiClient.get<HomeFeedPage>(`/api/posts/feed?${query}`), 'Could not load Home feed.');
    return { posts: normalizePosts(page?.posts), nextCursor: page?.nextCursor ?? null };
  },

  getMyPosts: (limit = LONGEST_LIST): Promise<FeedPost[]> =>
    getList(`/api/posts/mine?limit=${withinList(limit)}`, 'Could not load your published posts.'),

  /** By id or handle. */
  async getCreatorPosts(identifier: string, limit = LONGEST_LIST): Promise<FeedPost[]> {
    const creator = identifier.trim();
    if (!creator) return [];
    const path = `/api/posts/creator/${encodeURIComponent(creator)}?limit=${withinList(limit)}`;
    return getList(path, "Could not load this creator's published posts.");
  },
};
