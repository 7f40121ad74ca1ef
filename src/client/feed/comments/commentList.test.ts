/*
 * Runs the comment list against a faked API to check paging, merging, request order and failures.
 * Each test gets a newly imported list module through open(), together with a helper that reads
 * the top-level ids. Each test then loads post_1, because the list only shows responses that carry
 * the id of the loaded post.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { errorResponse, fakeApi, fakePage } from '#/services/testing/fakePage.ts';
import type { EngagementSummary } from '#/shared/wire/comments.ts';
import { record } from '../testing/comments.ts';
import { editComment } from './commentTree.ts';

beforeEach(() => {
  // Works together with the dynamic import in open(): the list module is evaluated again for each
  // test, after fakePage() has run. A static import would be evaluated once, before it.
  vi.resetModules();
  fakePage();
});

/**
 * `to` is exclusive: page(0, 3) gives cmt_0, cmt_1 and cmt_2.
 */
const page = (from: number, to: number) => Array.from({ length: to - from }, (_, index) => record(`cmt_${from + index}`, from + index));
const summary = (comments: object[], postId = 'post_1') => ({ postId, comments }) as EngagementSummary;

async function open() {
  const { createCommentList } = await import('./commentList.ts');
  const comments = createCommentList();
  return { comments, ids: () => comments.store.get().list.map(({ id }) => id) };
}

test('loads all pages, each from the cursor of the previous one', async () => {
  const sent = fakeApi(({ path }) => {
    const after = new URL(path, 'http://host').searchParams.get('after');
    // A cursor that ends in cmt_99 starts the next page at 100, and a request without one starts
    // at 0.
    const from = after ? Number(after.split('cmt_')[1]) + 1 : 0;
    return summary(page(from, Math.min(from + 100, 230)));
  });
  const { comments, ids } = await open();
  await comments.load('post_1');
  // The 230 comments arrive as 100, 100 and 30.
  expect(sent).toHaveLength(3);
  expect(comments.store.get()).toMatchObject({ isLoading: false, hasFailed: false, hasMore: false });
  expect(ids()).toEqual(page(0, 230).map(({ id }) => id));

  // The response to a new comment has the first page and that comment. The pages in between are kept.
  await comments.send(async () => summary([...page(0, 99), record('cmt_new', 999)]));
  // The response holds 99 known comments and the new one, which is a full page, so it is merged
  // into the loaded list instead of replacing it: 230 + 1 = 231.
  expect(ids().slice(-2)).toEqual(['cmt_229', 'cmt_new']);
  expect(ids()).toHaveLength(231);

  // The response to a like does not include later pages either.
  await comments.saveLike('cmt_229', true);
  expect(comments.store.get().list[229]).toMatchObject({ isLikedByMe: true, likesCount: 1 });
});

test('stops after ten pages, and loads more until a requested comment is found', async () => {
  const sent = fakeApi(({ path }) => {
    // This fake never runs out of comments. A path without a cursor gives -1 + 1 = 0.
    const from = Number(path.split('cmt_')[1] ?? -1) + 1;
    return summary(page(from, from + 100));
  });
  const { comments, ids } = await open();
  await comments.load('post_1');
  expect([sent.length, comments.store.get().hasMore]).toEqual([10, true]);
  await comments.loadMore('cmt_2150');
  expect(ids()).toContain('cmt_2150');
  // The first ten pages end at cmt_999. The next ten end at cmt_1999 without the wanted comment,
  // so two more follow, the last with cmt_2100 to cmt_2199: 10 + 10 + 2.
  expect(sent).toHaveLength(22);
});

test("the server's list discards local edits, and a response for another post is ignored", async () => {
  fakeApi(() => summary([record('cmt_1')]));
  const { comments, ids } = await open();
  await comments.load('post_1');
  comments.edit((list) => editComment(list, 'cmt_1', (found) => ({ ...found, isPinned: true })));
  expect(comments.store.get().list[0]?.isPinned).toBe(true);
  await comments.send(async () => summary([record('cmt_other')], 'post_0'));
  expect(comments.store.get().list[0]?.isPinned).toBe(true);
  // Local edits change only the store, not the list that the server's responses are kept in, so
  // showing a new response drops the pin.
  await comments.send(async () => summary([record('cmt_1'), record('cmt_2', 1)]));
  expect(ids()).toEqual(['cmt_1', 'cmt_2']);
  expect(comments.store.get().list[0]?.isPinned).toBeUndefined();
});

test('sends requests one at a time, and continues after a failure', async () => {
  fakeApi(() => summary([]));
  const { comments } = await open();
  await comments.load('post_1');
  const order: string[] = [];
  let fail = () => {};
  // Keeps the reject function, so that the test decides when the first request ends. It is
  // assigned when the queue runs the request, not when send() is called.
  const first = comments.send(() => new Promise((_, reject) => (fail = () => reject(new Error('No.')))));
  const second = comments.send(async () => {
    order.push('second');
    return summary([]);
  });
  await vi.waitFor(fail);
  await Promise.resolve();
  expect(order).toEqual([]);
  fail();
  // The caller still gets the rejection, while the queue swallows it so that the second request
  // can run.
  await expect(first).rejects.toThrow('No.');
  await second;
  expect(order).toEqual(['second']);
});

test.each([
  ['a post that the server does not know has no comments', () => errorResponse(404, 'NOT_FOUND'), false],
  ['a network error sets the failed state', () => Promise.reject(new Error('offline')), true],
])('%s', async (_, respond, hasFailed) => {
  // load() logs a warning in both cases.
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  fakeApi(respond);
  const { comments } = await open();
  await comments.load('post_1');
  expect(comments.store.get()).toMatchObject({ list: [], isLoading: false, hasFailed });
});
