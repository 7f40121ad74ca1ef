/*
 * Checks that reposts and quotes land at the top of Home with the right author, media, counts and
 * banner. The modules are imported once, so `homeFeed` is reset before each test. Nobody signs in,
 * which makes `DEMO_ACCOUNT` the acting user.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { DEMO_ACCOUNT } from '../../demo/account.ts';
import type { PostComment } from '../../records.ts';
import { post } from '../../testing/posts.ts';
import { homeFeed, putPostFirst } from '../homeFeed.ts';
import { publishing } from '../publishing.ts';
import { quoteComment, quotePost, repostComment, repostPost } from './localPosts.ts';

vi.mock('../feedScroll.ts', () => ({}));

beforeEach(() => {
  // The banner is removed by a timer, which the first test advances by hand.
  vi.useFakeTimers();
  homeFeed.reset();
});

const newest = () => homeFeed.get().posts[0];

test('a repost goes to the top, counts as a share of the original and shows a banner', () => {
  // Shaped like a reel: no `mediaUrls`, just a `videoUrl`. The shares go from 2 to 3 on the
  // original and on the repost alike.
  const original = { ...post('a', { shares: 2, likes: 9 }), mediaUrls: undefined as unknown as string[], videoUrl: '/clip.mp4' };
  putPostFirst(original);
  repostPost(original);
  expect(newest()).toMatchObject({ mediaUrls: ['/clip.mp4'], mediaType: 'video', shares: 3, likes: 9, repostedBy: DEMO_ACCOUNT });
  expect(homeFeed.get().posts[1]?.shares).toBe(3);
  expect(publishing.get().feedNotice).toMatchObject({ message: 'Reposted successfully', type: 'repost', targetPostId: newest()?.id });
  vi.advanceTimersByTime(4000);
  expect(publishing.get().feedNotice).toBeNull();
});

test.each([
  ['blob:https://kelumi.test/1', 'image', 'image'],
  ['blob:https://kelumi.test/1', 'video', 'video'],
  ['blob:https://kelumi.test/1', undefined, 'video'],
  ['/voice.MP3', undefined, 'audio'],
  [undefined, 'image', 'image'],
])('a quote with %s of declared type %s is shown as %s', (url, named, shown) => {
  // A blob URL declared as an image stays an image, though the same URL without a declared type is
  // taken for a video.
  quotePost(post('a'), 'Look', url, named);
  expect(newest()).toMatchObject({ caption: 'Look', mediaUrls: url ? [url] : [], mediaType: shown, isVideo: shown === 'video' });
});

test('a reposted comment is authored by the commenter, a quoted one by the quoting user', () => {
  const comment = {
    id: 'c',
    creatorName: 'Zainab B. Bello',
    authorId: 'usr_z',
    username: 'zainab',
    commentText: 'Yes!',
    replies: [{}],
    likesCount: 4,
  } as PostComment;
  repostComment(comment, post('a'));
  expect(newest()).toMatchObject({
    creator: { id: 'usr_z', username: 'zainab' },
    caption: 'Yes!',
    commentsCount: 1,
    parentPostId: 'a',
  });
  quoteComment(comment, post('a'), 'She is right');
  expect(newest()).toMatchObject({ creator: DEMO_ACCOUNT, location: DEMO_ACCOUNT.location, quotedComment: comment, isCommentQuote: true });
});
