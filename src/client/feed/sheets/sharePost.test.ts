// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { setIdentity } from '#/services/accountScope.ts';
import type { FeedPost } from '#/services/records.ts';
import { fakeApi } from '#/services/testing/fakePage.ts';
import { copyPostLink, sharePost } from './sharePost.ts';

const post = { id: 'post_1', creator: { id: 'usr_ada' }, caption: ' ', category: 'Music' } as FeedPost;

/** Keeps what the card was told, one word for each notice. */
function setUp() {
  const told: string[] = [];
  let shares = 4;
  return {
    told,
    shares: () => shares,
    card: {
      post,
      onClose: () => void told.push('closed'),
      onAddToast: (text: string, kind: string) => void told.push(`${kind}: ${text}`),
      onShared: (count: number | ((now: number) => number)) => {
        shares = typeof count === 'number' ? count : count(shares);
      },
    },
  };
}

const writeText = vi.fn(async (_text: string) => undefined);
beforeEach(() => {
  writeText.mockReset();
  vi.stubGlobal('navigator', { clipboard: { writeText } });
  window.history.replaceState(null, '', '/?oauth_handoff=secret');
  setIdentity('usr_me', 'me');
});

test("a copied link leads to the post and holds nothing of the page's own address", async () => {
  const sent = fakeApi(() => ({ shares: 9 }));
  const { card, told, shares } = setUp();
  await copyPostLink(card);
  expect(writeText).toHaveBeenCalledWith(`${window.location.origin}/?post=post_1`);
  expect(told).toEqual(['closed', 'success: Post link copied to clipboard']);
  await vi.waitFor(() => expect(shares()).toBe(9));
  expect(sent.map(({ path }) => path)).toContain('/api/posts/post_1/engagement');
});

test('the link of a repost leads to its post, which other devices know too', async () => {
  fakeApi(() => ({}));
  await copyPostLink({ ...setUp().card, post: { ...post, id: 'repost_17', parentPostId: 'post_1' } });
  expect(writeText).toHaveBeenCalledWith(`${window.location.origin}/?post=post_1`);
});

test('a refused clipboard leaves the sheet open and counts nothing', async () => {
  const sent = fakeApi(() => ({}));
  writeText.mockRejectedValue(new Error('No.'));
  const { card, told } = setUp();
  await copyPostLink(card);
  expect(told).toEqual(['error: Could not copy the link. Please try again.']);
  expect(sent).toEqual([]);
});

test('without a share sheet the text is copied; a guest leaves no trace on the count', async () => {
  setIdentity(null, null);
  const sent = fakeApi(() => ({ shares: 9 }));
  const { card, told, shares } = setUp();
  await sharePost(card, 'Stories');
  expect(writeText).toHaveBeenCalledWith(`Check out this post on Kelumi\n${window.location.origin}/?post=post_1`);
  expect(told).toEqual(['closed', 'success: Share link copied. You can paste it into another app.', 'gold: Ready to share via Stories']);
  expect([sent.length, shares()]).toEqual([0, 4]);
});

test('a dismissed share sheet is no share', async () => {
  const sent = fakeApi(() => ({}));
  vi.stubGlobal('navigator', { share: () => Promise.reject(new DOMException('Dismissed', 'AbortError')) });
  const { card, told } = setUp();
  await sharePost(card, 'External apps');
  expect([told, sent]).toEqual([['closed'], []]);
});
