import { beforeEach, expect, test, vi } from 'vitest';
import type { FeedPost, ReelItem } from '../records.ts';
import { fakeApi, fakePage } from '../testing/fakePage.ts';
import { post } from '../testing/posts.ts';

beforeEach(() => {
  vi.resetModules();
  fakePage();
});

async function load() {
  return {
    ...(await import('../lib/index.ts')),
    ...(await import('./engagement.ts')),
    ...(await import('./homeFeed.ts')),
    ...(await import('./overlays.ts')),
    ...(await import('./posts.ts')),
    ...(await import('./reels.ts')),
  };
}

test('a change reaches every copy of a post once, and a reel under its own field names', async () => {
  const { createStore, engagement, homeFeed, openPostShare, overlays, reels, registerPostList, updatePost } = await load();
  const a = post('a', { shares: 2 });
  const profile = createStore({ grid: [a] });
  const unregister = registerPostList(profile, 'grid');
  homeFeed.set({ posts: [a], pinned: a });
  engagement.set({ likedPosts: [a], savedPosts: [a] });
  reels.set({ reels: [{ id: 'a', caption: '', likesCount: 0, sharesCount: 2 } as ReelItem] });
  openPostShare(a);

  updatePost('a', { caption: 'Edited', likes: 5, isLikedByMe: true });
  updatePost('a', ({ shares }) => ({ shares: shares + 1 }));
  const { posts, pinned } = homeFeed.get();
  const { likedPosts, savedPosts } = engagement.get();
  const copies = [...posts, pinned, ...likedPosts, ...savedPosts, overlays.get().sharedPost, ...profile.get().grid];
  expect(copies).toEqual(Array(6).fill({ ...a, caption: 'Edited', likes: 5, isLikedByMe: true, shares: 3 }));
  expect(reels.get().reels).toEqual([{ id: 'a', caption: 'Edited', likesCount: 5, sharesCount: 3 }]);

  unregister();
  updatePost('a', { likes: 6 });
  expect(profile.get().grid[0]?.likes).toBe(5);
});

test('lists without the post, and changes to the same value, notify no subscriber', async () => {
  const { engagement, updatePost } = await load();
  const savedPosts = [post('b')];
  engagement.set({ likedPosts: [post('a')], savedPosts });
  const listener = vi.fn();
  engagement.subscribe(listener);
  updatePost('unknown', { likes: 1 });
  updatePost('a', { likes: 0 });
  expect(listener).not.toHaveBeenCalled();
  updatePost('a', { likes: 1 });
  expect(engagement.get().savedPosts).toBe(savedPosts);
});

test('a slow refresh neither undoes a like saved meanwhile nor counts a comment twice', async () => {
  const { homeFeed, refreshHomeFeed, updatePost } = await load();
  const response = Promise.withResolvers<{ posts: FeedPost[] }>();
  fakeApi(() => response.promise);
  homeFeed.set({ posts: [post('a')] });
  const refresh = refreshHomeFeed();
  updatePost('a', { isLikedByMe: true, likes: 1 });
  updatePost('a', ({ commentsCount }) => ({ commentsCount: commentsCount + 1 }));
  response.resolve({ posts: [post('a', { caption: 'New', commentsCount: 1 })] });
  await refresh;
  expect(homeFeed.get().posts).toMatchObject([{ caption: 'New', isLikedByMe: true, likes: 1, commentsCount: 1 }]);

  fakeApi(() => ({ posts: [post('a', { likes: 9 })] }));
  await refreshHomeFeed();
  expect(homeFeed.get().posts).toMatchObject([{ isLikedByMe: false, likes: 9 }]);
});
