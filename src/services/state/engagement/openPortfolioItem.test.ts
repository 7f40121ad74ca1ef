/*
 * Opens profile grid tiles and checks where they end up: an ordinary tile first in the Home list,
 * a reel tile in the reels with the Reels tab opened on it. Modules are loaded fresh for each
 * test, so no list carries over.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { fakeApi, fakePage } from '../../testing/fakePage.ts';
import { ids, post } from '../../testing/posts.ts';

vi.mock('../feedScroll.ts', () => ({ scrollToCard: () => {} }));
vi.mock('../warmVideos.ts', () => ({ releasePreloads: () => {} }));

beforeEach(() => {
  vi.resetModules();
  fakePage();
});

async function open() {
  const { setIdentity } = await import('../../accountScope.ts');
  const { navigation } = await import('../navigation.ts');
  const { reels } = await import('../reels.ts');
  return { navigation, reels, setIdentity, ...(await import('../homeFeed.ts')), ...(await import('./openPortfolioItem.ts')) };
}

test('a tile opens on Home and is still there when the feed has loaded', async () => {
  fakeApi(() => ({ posts: [post('a')], nextCursor: null }));
  const { homeFeed, loadHomeFeed, openPortfolioItem } = await open();
  // Opened before the feed loads, so the later load must keep this post and put its own behind it.
  await openPortfolioItem({ id: 'post_1', type: 'video', videoUrl: '/clip.mp4', thumbnail: '/clip.jpg', title: 'Mine' });
  await loadHomeFeed();
  expect(ids(homeFeed.get().posts)).toBe('post_1 a');
  expect(homeFeed.get().posts[0]).toMatchObject({ caption: 'Mine', mediaUrls: ['/clip.mp4'], posterUrl: '/clip.jpg', isVideo: true });
});

test('a reel tile opens with its own data for a guest, and with the published post for its owner', async () => {
  const published = { ...post('reel_1', { likes: 4, caption: 'As published', mediaType: 'video' }), mediaUrls: ['/full.mp4'] };
  fakeApi(() => ({ posts: [published] }));
  const { navigation, openPortfolioItem, reels, setIdentity } = await open();
  const tile = { id: 'reel_1', type: 'video', videoUrl: '/tile.mp4', caption: 'Tile' } as const;
  // A guest gets no lookup, so the published post that the API would return is not used.
  await openPortfolioItem(tile);
  expect(reels.get().reels).toMatchObject([{ id: 'reel_1', caption: 'Tile', videoUrl: '/tile.mp4', likesCount: 0, category: 'General' }]);
  expect(navigation.get()).toMatchObject({ tab: 'reels', initialReelId: 'reel_1' });

  setIdentity('usr_ada', 'usr_ada');
  // `openReelItem` reuses a listed reel, so the published data can show up only because the
  // guest's reel is gone after sign-in.
  await openPortfolioItem(tile);
  expect(reels.get().reels).toMatchObject([{ caption: 'As published', videoUrl: '/full.mp4', likesCount: 4 }]);
});
