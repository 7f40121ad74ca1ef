/*
 * Sends one profile update through the real stores and checks each place that holds a copy of the
 * author. The watcher has to be subscribed before the update is sent, and it is unsubscribed when
 * the test ends.
 */
import { expect, onTestFinished, test } from 'vitest';
import type { ReelItem } from '#/services/records.ts';
import { engagement } from '#/services/state/engagement.ts';
import { homeFeed } from '#/services/state/homeFeed.ts';
import { navigation } from '#/services/state/navigation.ts';
import { openComments, overlays } from '#/services/state/overlays.ts';
import { profileUpdated } from '#/services/state/profileUpdated.ts';
import { reels } from '#/services/state/reels.ts';
import { fakePage } from '#/services/testing/fakePage.ts';
import { post } from '#/services/testing/posts.ts';
import { watchProfileUpdates } from './profileUpdates.ts';

test("a profile update reaches the author's posts in every list, and no other post", () => {
  fakePage();
  onTestFinished(watchProfileUpdates());
  const [mine, other] = [post('a'), post('b')];
  // On any tab but Home the handler skips `reloadChangedAuthors`, so the test covers only the
  // merge into loaded items.
  navigation.set({ tab: 'profile' });
  homeFeed.set({ posts: [mine, other], pinned: mine });
  // The author's post comes second here, so the update can't pass by changing just the first item.
  engagement.set({ likedPosts: [mine], savedPosts: [other, mine] });
  reels.set({ reels: [{ id: 'c', creator: mine.creator } as ReelItem] });
  openComments(mine);

  profileUpdated.send({ id: mine.creator.id, name: 'Ada' });
  const { posts, pinned } = homeFeed.get();
  const { likedPosts, savedPosts } = engagement.get();
  const copies = [posts[0], pinned, likedPosts[0], savedPosts[1], reels.get().reels[0], overlays.get().commentsPost];
  expect(copies.map((copy) => copy?.creator.name)).toEqual(Array(6).fill('Ada'));
  expect([posts[1], savedPosts[0]]).toEqual([other, other]);
});
