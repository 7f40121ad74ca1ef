/*
 * Tests how raw API records become posts and reels fit to show, and which requests the feed
 * functions send. The naming and `normalizePost` tests call pure functions with odd input. The
 * others run against a fake API, set up anew before each test, which records the requests in
 * `sent`. A test that needs another answer installs its own fake.
 */
import { beforeEach, expect, test } from 'vitest';
import { feedService } from './feedService.ts';
import { normalizePost, publicHandle, publicName } from './normalizePost.ts';
import { getReelsPage } from './reelsService.ts';
import { errorResponse, fakeApi } from './testing/fakePage.ts';

// Handles and names that are really internal ids must not be shown. "usr_1" and "User-77" are
// recognized by their form, "x" because it equals the user's id; each becomes "creator". A real
// name such as "Xolani" is kept even then.
test.each([
  ['@ada', 'usr_1', 'Ada Obi', 'ada', 'Ada Obi'],
  [' ada ', 'usr_1', '', 'ada', 'ada'],
  ['usr_1', 'usr_1', '', 'creator', 'Kelumi Creator'],
  ['User-77', 'x', 'user-77', 'creator', 'Kelumi Creator'],
  ['x', 'x', 'Xolani', 'creator', 'Xolani'],
  [null, null, null, 'creator', 'Kelumi Creator'],
])('%o of %o named %o is shown as %s, %s', (username, id, name, handle, shown) => {
  expect(publicHandle(username, id)).toBe(handle);
  expect(publicName(name, handle)).toBe(shown);
});

test('normalizePost fills in missing fields and drops invalid ones', () => {
  expect(normalizePost({})).toMatchObject({
    id: '',
    creator: { username: 'creator', followers: '0', videoAvatarUrl: null },
    mediaUrls: [],
    likes: 0,
    likedBy: [],
    timestamp: 'just now',
    category: 'General',
  });
  // Liker "b" has no avatar and is skipped, and the list stops at three, so "e" is left out
  // although it is valid.
  const liker = (id: string, avatar: string) => ({ id, avatar, name: id });
  const poll = { question: 'Jollof?', options: ['Yes', 'Yes!'] };
  const post = normalizePost({
    likes: '7' as never,
    videoWidth: 0,
    aspectRatio: -1,
    likedBy: [liker('a', '/a'), liker('b', ''), liker('c', '/c'), liker('d', '/d'), liker('e', '/e')],
    poll,
    location: 'Kumasi',
    place: 'Accra',
    audioTrack: { title: { not: 'text' } as never, artist: 'Amara' },
  });
  // A title that is not text is dropped rather than turned into "[object Object]".
  expect(post.audioTrack).toEqual({ artist: 'Amara' });
  // A numeric string counts as a number, sizes that are not positive become undefined, and `place`
  // wins over `location`.
  expect(post).toMatchObject({ likes: 7, videoWidth: undefined, aspectRatio: undefined, poll, location: 'Accra' });
  expect(post.likedBy.map(({ id }) => id)).toEqual(['a', 'c', 'd']);
});

let sent: ReturnType<typeof fakeApi>;
beforeEach(() => {
  // The numeric id checks that ids become strings, and the "+" in the cursor that it is escaped,
  // since a bare "+" in a query is read as a space.
  sent = fakeApi(() => ({ posts: [{ id: 1 }], reels: [], nextCursor: 'v2.a+b' }));
});

// Besides the paths, the rows pin down the limits, with 500 cut to 100 and 0 raised to 1, and show
// that `ranked` is ignored outside the "For you" tab.
test.each([
  [() => feedService.getFeed('foryou', 'v2.a+b', 20, true), 'feed?tab=foryou&limit=20&ranked=1&cursor=v2.a%2Bb'],
  [() => feedService.getFeed('following', null, 20, true), 'feed?tab=following&limit=20'],
  [() => feedService.getMyPosts(500), 'mine?limit=100'],
  [() => feedService.getMyPosts(0), 'mine?limit=1'],
  [() => feedService.getCreatorPosts(' @ada ', 30), 'creator/%40ada?limit=30'],
])('requests %s', async (request, path) => {
  const result = await request();
  const posts = Array.isArray(result) ? result : result.posts;
  expect(posts[0]?.id).toBe('1');
  expect(sent[0]?.path).toBe(`/api/posts/${path}`);
});

test('a blank creator id sends no request, and an error response throws', async () => {
  expect(await feedService.getCreatorPosts('  ')).toEqual([]);
  expect(sent).toEqual([]);
  fakeApi(() => errorResponse(503, 'BUSY', ''));
  await expect(feedService.getFeed()).rejects.toThrow('Could not load Home feed.');
});

test('reels are normalized, and those without a creator or media are dropped', async () => {
  const creator = { id: 'u', video_avatar_url: '/v' };
  // A poster alone is enough to keep a reel, but one with no media, one with no creator and a null
  // entry must go.
  sent = fakeApi(() => ({
    reels: [
      { id: 'whole', creator, videoUrl: '/a.mp4', categories: ['', 'Science'] },
      { id: 'picture', creator, mediaUrls: ['/a.jpg'], mediaType: 'image', category: 'NCB' },
      { id: 'poster', creator, posterUrl: '/p.jpg' },
      { id: 'empty', creator },
      { id: 'nobody', videoUrl: '/a.mp4' },
      null,
    ],
  }));
  const { reels, nextCursor } = await getReelsPage(2);
  expect(sent[0]?.path).toBe('/api/reels?category=For+You&limit=2');
  expect(nextCursor).toBeNull();
  const normalized = { creator: { ...creator, videoAvatarUrl: '/v' } };
  // A picture's first media URL also fills `videoUrl`, and blank categories are skipped before the
  // first one left becomes `category`.
  expect(reels).toMatchObject([
    { ...normalized, id: 'whole', mediaUrls: ['/a.mp4'], mediaType: 'video', category: 'Science', categories: ['Science'] },
    { ...normalized, id: 'picture', videoUrl: '/a.jpg', mediaType: 'image', category: 'NCB', categories: ['NCB'] },
    { ...normalized, id: 'poster', videoUrl: '', mediaUrls: [], category: 'General', categories: ['General'] },
  ]);
});
