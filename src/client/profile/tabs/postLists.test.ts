/*
 * Checks how a profile's post lists are put together: merging with Home's copies, assigning
 * requotes, deriving sounds and loading by id or handle. The loading tests replace the methods of
 * feedService with spies, and the last one also fills the shared homeFeed store.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { feedService } from '#/services/feedService.ts';
import { homeFeed } from '#/services/state/homeFeed.ts';
import { ids, post } from '#/services/testing/posts.ts';
import { toProfile } from '../profile.ts';
import { originalSounds, requotesOf, withOwnFeedPosts } from './postLists.ts';
import { loadCreatorPosts, loadOwnPosts } from './usePosts.ts';

const amara = toProfile({ id: 'usr_1', name: 'Amara', username: 'amara' });
const tobi = toProfile({ id: 'usr_2', name: 'Tobi', username: 'tobi' });

// Puts the real feedService methods back, so one test's replies do not reach the next.
afterEach(() => vi.restoreAllMocks());

test("a post just published comes first, and Home's copy wins except for a lower view count", () => {
  const published = [post('a'), post('b', { likes: 1, viewsCount: 90 })];
  // For "b" the likes come from Home's copy, 2 over 1, while the view count stays at 90 because
  // Home's 0 is lower.
  const merged = withOwnFeedPosts(published, [post('b', { likes: 2, viewsCount: 0 }), { ...post('new'), createdAt: 5 }]);
  expect(ids(merged)).toBe('new a b');
  expect(merged[2]).toMatchObject({ likes: 2, viewsCount: 90 });
});

test("a repost is listed for the account that made it, not for the original's author", () => {
  const repost = { ...post('repost'), creator: amara, isRepost: true, repostedBy: tobi };
  const posts = [{ ...post('plain'), creator: amara }, repost, { ...post('quote'), creator: amara, isQuote: true }];
  expect(ids(requotesOf(amara, posts))).toBe('quote');
  // The repost is in the list twice and is expected once.
  expect(ids(requotesOf(tobi, [...posts, repost]))).toBe('repost');
});

test('every video reel has a sound, named after its creator unless it has a title', () => {
  const video = (id: string, title?: string) => ({ ...post(id), mediaType: 'video', mediaUrls: ['/v.mp4'], audioTrack: { title } });
  // The first title counts as the generic one despite its leading space and capitals, so the
  // handle is added. The last post has the same kind of video, but its id does not mark it as a
  // reel, and it yields no sound.
  const sounds = originalSounds(amara, [video('reel_1', ' ORIGINAL sound'), video('reel_2', 'Lagoon'), video('post_3')]);
  expect(sounds.map(({ title }) => title)).toEqual(['Original Sound - @amara', 'Lagoon']);
});

test('posts are found by handle if the id has none, and a failure is not mistaken for an empty list', async () => {
  // Answers only to the handle, so finding "a" proves that the lookup went on after the id gave an
  // empty list.
  const request = vi.spyOn(feedService, 'getCreatorPosts').mockImplementation(async (key) => (key === 'amara' ? [post('a')] : []));
  expect(ids(await loadCreatorPosts(amara))).toBe('a');
  // Only the next call fails. A later lookup by handle would give an empty list, so the test fails
  // if the first error is swallowed.
  request.mockRejectedValueOnce(new Error('Offline'));
  await expect(loadCreatorPosts(tobi)).rejects.toThrow('Offline');
});

test("the likes of the user's own posts reach Home's copies, which the profile shows", async () => {
  // Home needs its copy before loadOwnPosts runs, since that call updates it. The merge prefers
  // Home's likes, so the expected 2 shows that the update arrived.
  homeFeed.set({ posts: [post('a')] });
  vi.spyOn(feedService, 'getMyPosts').mockResolvedValue([post('a', { likes: 2 })]);
  const published = await loadOwnPosts();
  expect(withOwnFeedPosts(published, homeFeed.get().posts)).toMatchObject([{ likes: 2 }]);
});
