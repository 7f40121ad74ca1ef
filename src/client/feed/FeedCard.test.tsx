// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setIdentity } from '#/services/accountScope.ts';
import { useStore } from '#/services/lib/index.ts';
import type { FeedPost } from '#/services/records.ts';
import { repostPost } from '#/services/state/engagement/localPosts.ts';
import { findPost, homeFeed, refreshHomeFeed } from '#/services/state/homeFeed.ts';
import { errorResponse, fakeApi } from '#/services/testing/fakePage.ts';
import { post } from '#/services/testing/posts.ts';
import FeedCard from './FeedCard.tsx';

/**
 * Reads the post from the store on each change, so a refresh reaches the card as it would in a
 * real list.
 */
function Card() {
  const shown = useStore(homeFeed, ({ posts }) => findPost(posts, 'a'));
  return shown && <FeedCard post={shown} />;
}

let page: HTMLElement;
let root: Root;
let serverPost: FeedPost;
/**
 * Stays pending until a test resolves it, which lets a refresh happen while the like is in flight.
 */
let likeResponse: PromiseWithResolvers<unknown>;

/**
 * Both cards render the same id, so this finds two buttons.
 */
const likeButtons = () => [...page.querySelectorAll<HTMLElement>('[id=btn-react-a]')];
/**
 * Joins the shown count and the pressed state, as in '6 true'.
 */
const likes = () => likeButtons().map((button) => `${button.textContent} ${button.getAttribute('aria-pressed')}`);

function refreshWith(fields: Partial<FeedPost>) {
  // Must be set before the refresh, because the fake feed answers with whatever serverPost holds
  // at that moment.
  serverPost = post('a', fields);
  return act(refreshHomeFeed);
}

beforeEach(async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  likeResponse = Promise.withResolvers();
  fakeApi(({ path, body }) => {
    if (path.startsWith('/api/posts/feed')) return { posts: [serverPost] };
    // A like waits for likeResponse. Other requests outside the feed get an empty answer at once.
    return (body as { action?: string } | undefined)?.action === 'like' ? likeResponse.promise : {};
  });
  setIdentity('usr_me', 'me');
  // Loads the post before the first render, so both cards have something to show. The 5 likes are
  // the starting point for the counts below.
  await refreshWith({ likes: 5 });
  page = document.createElement('div');
  root = createRoot(page);
  // The same post twice, as on Home and in another list.
  await act(async () => root.render([<Card key="home" />, <Card key="other" />]));
});
afterEach(() => act(async () => root.unmount()));

test('a refresh updates the likes, caption and share count, and a repost counts once', async () => {
  await refreshWith({ likes: 8, shares: 3, caption: 'Edited elsewhere' });
  expect(likes()).toEqual(['8 false', '8 false']);
  expect(page.textContent).toContain('Edited elsewhere');
  // The server reports 3 shares and the repost adds one. Two mounted cards must not turn that into
  // 5.
  await act(async () => repostPost(serverPost));
  expect(page.querySelector('[id=btn-repost-a]')?.textContent).toBe('4');
});

// The server's own count of 9 wins when the like is saved. When it is rejected, the cards go back
// to the refreshed 8, not to the 5 from before.
test.each([
  ['saved', { likes: 9 }, '9 true'],
  ['rejected', errorResponse(500, 'INTERNAL'), '8 false'],
])('a like in flight survives a refresh; once it is %s, every card agrees', async (_, response, expected) => {
  await act(async () => likeButtons()[0]?.click());
  await refreshWith({ likes: 8 });
  // The 5 likes at the time of the click plus the user's own, although the refresh has just
  // brought 8.
  expect(likes()[0]).toBe('6 true');
  await act(async () => likeResponse.resolve(response));
  await vi.waitFor(() => expect(likes()).toEqual([expected, expected]));
});

test('a refresh that already includes the like in flight does not count it twice', async () => {
  await act(async () => likeButtons()[0]?.click());
  await refreshWith({ likes: 6, isLikedByMe: true });
  // The server's 6 already contains the user's like, so adding it again would show 7.
  expect(likes()).toEqual(['6 true', '6 true']);
  // Two other users liked the post in the meantime.
  await act(async () => likeResponse.resolve({ likes: 8 }));
  await vi.waitFor(() => expect(likes()).toEqual(['8 true', '8 true']));
});

test('a like that is confirmed after an account switch does not show for the next account', async () => {
  await act(async () => likeButtons()[0]?.click());
  await act(async () => setIdentity('usr_other', 'other'));
  await refreshWith({ likes: 6 });
  await act(async () => {
    likeResponse.resolve({ likes: 6 });
    // Nothing visible should change here, so there is no result to wait for. This gives the late
    // answer time to be handled before the check.
    await new Promise((resolve) => setImmediate(resolve));
  });
  expect(likes()).toEqual(['6 false', '6 false']);
});
