/*
 * Loads lists of posts from the API and turns them into the `FeedPost` shape that the client uses.
 * Each function builds a path, has `readData` unwrap the response or throw with its own message,
 * and passes the records through `normalizePost`. Only the home feed comes in pages with a cursor;
 * the others return one list up to a limit. A response without a proper list counts as an empty
 * one.
 */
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

const MAX_LIST_LENGTH = 100;
/**
 * Keeps a limit between 1 and 100: 500 becomes 100, and 0 becomes 1.
 */
const clampLimit = (limit: number): number => Math.min(MAX_LIST_LENGTH, Math.max(1, limit));

const normalizePosts = (posts: PostRecord[] | undefined): FeedPost[] => (Array.isArray(posts) ? posts.map(normalizePost) : []);

async function getList(path: string, failure: string): Promise<PostRecord[]> {
  const posts = readData(await apiClient.get<PostList>(`/api/posts/${path}`), failure)?.posts;
  return Array.isArray(posts) ? posts : [];
}

/** `ranked` requests the personalized order, which only the "For you" tab has. */
export async function getFeed(tab: HomeFeedTab = 'foryou', cursor?: FeedCursor | null, limit = 20, ranked = false): Promise<FeedPage> {
  // `URLSearchParams` escapes the cursor, so "v2.a+b" is sent as "v2.a%2Bb" and its plus sign is
  // not read as a space.
  const query = new URLSearchParams({ tab, limit: String(limit) });
  if (ranked && tab === 'foryou') query.set('ranked', '1');
  if (cursor) query.set('cursor', cursor);
  const page = readData(await apiClient.get<HomeFeedPage>(`/api/posts/feed?${query}`), 'Could not load Home feed.');
  return { posts: normalizePosts(page?.posts), nextCursor: page?.nextCursor ?? null };
}

export const getLikedPosts = (limit: number): Promise<FeedPost[]> =>
  getList(`liked?limit=${limit}`, 'Could not load liked content.').then(normalizePosts);

export const getSavedPosts = (limit: number): Promise<FeedPost[]> =>
  getList(`bookmarks?limit=${limit}`, 'Could not load saved content.').then(normalizePosts);

/** The user's posts as the API sends them, with the fields that `normalizePost` drops. */
export const getMyPostRecords = (limit = MAX_LIST_LENGTH): Promise<PostRecord[]> =>
  getList(`mine?limit=${clampLimit(limit)}`, 'Could not load your published posts.');

const getMyPosts = (limit?: number): Promise<FeedPost[]> => getMyPostRecords(limit).then(normalizePosts);

/** `identifier` is a user id or a handle. */
async function getCreatorPosts(identifier: string, limit = MAX_LIST_LENGTH): Promise<FeedPost[]> {
  const creator = identifier.trim();
  // Without an identifier the path would name no creator, so the answer is an empty list and no
  // request is sent.
  if (!creator) return [];
  const path = `creator/${encodeURIComponent(creator)}?limit=${clampLimit(limit)}`;
  return normalizePosts(await getList(path, "Could not load this creator's published posts."));
}

export const feedService = { getFeed, getMyPosts, getCreatorPosts };
