/*
 * Exercises the draft store of the Promote screen through its own functions: which creative ends
 * up selected, how typed text is taken in, and how the coach answers. Each test that needs a draft
 * creates its own, so no state passes from one to the next. The clock is the exception: the coach
 * test fakes it, and the hook after each test puts the real one back.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { normalizePost } from '#/services/normalizePost.ts';
import { type Advertiser, creativeFromPost } from './creatives.ts';
import { addCreative, addInterest, addPosts, askCoach, createDraft, type Draft, promoteItem, selectedCreative } from './draft.ts';

const AMARA: Advertiser = { name: 'Amara Okafor', username: 'amara', avatar: '/amara.jpg', isVerified: true };
const ITEM = { type: 'post', id: 'post_1', title: 'Ring light', creatorName: 'Amara Okafor', mediaUrl: '' } as const;
const SAMPLES = ['creative_1', 'creative_2', 'creative_3'];

const ids = (draft: Draft) => draft.get().creatives.map(({ id }) => id);

afterEach(() => vi.useRealTimers());

test('a promoted post is selected, and stays so when the own posts arrive', () => {
  const draft = createDraft(AMARA, ITEM);
  expect(ids(draft)).toEqual(['post_1', ...SAMPLES]);
  expect(selectedCreative(draft.get())).toMatchObject({ id: 'post_1', views: 150, mediaUrl: '/kelumi_the_commander.jpeg' });
  // Promoting post_1 again adds nothing, post_9 is new and goes to the front, and the last call
  // only moves the selection back to post_1.
  promoteItem(draft, ITEM);
  promoteItem(draft, { ...ITEM, id: 'post_9' });
  promoteItem(draft, ITEM);

  // The arriving post_1 replaces the promoted one, so its views go from 150 to 7. The arrivals
  // come first in their own order, and post_9, which is not among them, is kept.
  const posts = [{ id: 'post_2' }, { id: 'post_1', viewsCount: 7, likes: 3 }].map(normalizePost);
  addPosts(
    draft,
    posts.map((post) => creativeFromPost(post, AMARA)),
  );
  expect(ids(draft)).toEqual(['post_2', 'post_1', 'post_9', ...SAMPLES]);
  expect(selectedCreative(draft.get())).toMatchObject({ id: 'post_1', title: 'Kelumi Content', views: 7, likesCount: 3 });
});

test.each([
  [{ mediaUrls: ['/a.mp4'], posterUrl: '/a.jpg', isVideo: true }, '/a.jpg', 'reel'],
  [{ mediaUrls: ['/a.jpg', '/b.jpg'] }, '/a.jpg', 'post'],
  [{ mediaType: 'video' }, '/amara.jpg', 'reel'],
])('the picture of the post %o is %s', (post, mediaUrl, type) => {
  expect(creativeFromPost(normalizePost(post), AMARA)).toMatchObject({ mediaUrl, type });
});

test('adding a creative or an interest trims it, and ignores blanks and duplicates', () => {
  const draft = createDraft(AMARA, null);
  draft.set({ newTitle: '  ', newInterest: ' Music ' });
  addCreative(draft, AMARA);
  addInterest(draft);
  expect([ids(draft), draft.get().interests.length, draft.get().newInterest]).toEqual([SAMPLES, 3, ' Music ']);

  // In lower case the interest no longer equals 'Music', so this time it is added.
  draft.set({ newTitle: ' My new song ', newInterest: ' music ' });
  addCreative(draft, AMARA);
  addInterest(draft);
  expect(selectedCreative(draft.get())).toMatchObject({ title: 'My new song', views: 1, mediaUrl: '/amara.jpg' });
  expect(draft.get()).toMatchObject({ newTitle: '', newInterest: '', interests: ['Art & Design', 'Music', 'Creator Culture', 'music'] });
});

test('the coach replies to each question in turn, by its first known word', () => {
  vi.useFakeTimers();
  const draft = createDraft(AMARA, null);
  // The first question holds two known words, and the budget reply wins. The blank one sends
  // nothing, so with the welcome message there are four coach texts, not five.
  for (const question of ['Which BUDGET for followers?', 'More followers, please', '  ', 'Hello']) {
    draft.set({ question });
    askCoach(draft);
  }
  vi.runAllTimers();
  const replies = draft.get().messages.filter(({ sender }) => sender === 'coach');
  expect(replies.map(({ text }) => /Hello Amara!|cold-start|'More Followers'|2\.4x/.exec(text)?.[0])).toEqual([
    'Hello Amara!',
    'cold-start',
    "'More Followers'",
    '2.4x',
  ]);
});
