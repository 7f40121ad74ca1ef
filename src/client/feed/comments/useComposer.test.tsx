// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { FeedPost } from '#/services/records.ts';
import { fakeApi, refusal } from '#/services/testing/fakePage.ts';
import { createCommentList } from './commentList.ts';
import { type ComposerProps, type ComposerState, useComposer } from './useComposer.ts';
import { opensVoiceComments } from './useVoiceComment.ts';

const post = { id: 'post_1', creator: { id: 'usr_1' } } as FeedPost;
const zainab = { id: 'cmt_1', creatorName: 'Zainab' };

beforeEach(() => vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true));
afterEach(() => vi.unstubAllGlobals());

function Host({ props, onState }: { props: ComposerProps; onState(state: ComposerState): void }) {
  onState(useComposer(props));
  return null;
}

async function setUp(props: Partial<ComposerProps> = {}) {
  const told: string[] = [];
  let composer = {} as ComposerState;
  const onAddToast = (text: string) => told.push(text);
  const given = { post, comments: createCommentList(), replyTarget: undefined, onPosted: vi.fn(), onAddToast, ...props };
  const follow = (state: ComposerState) => {
    composer = state;
  };
  await act(async () => createRoot(document.createElement('div')).render(<Host props={given} onState={follow} />));
  return { told, given, now: () => composer, type: (text: string) => act(async () => composer.setText(text)) };
}

test('one press or many send one comment, and what is typed meanwhile stays', async () => {
  let answer = () => {};
  const sent = fakeApi(() => new Promise((resolve) => (answer = () => resolve({ postId: 'post_1', comments: [{ id: 'cmt_2' }] }))));
  const { told, given, now, type } = await setUp({ replyTarget: zainab });
  await type('  Hello ');
  await act(async () => void now().postComment());
  await act(async () => void now().postComment());
  expect(now().canPost).toBe(false);
  await type('The next one');
  await act(async () => answer());
  expect(sent.map(({ body }) => body)).toEqual([{ action: 'comment', text: 'Hello', parentId: 'cmt_1' }]);
  expect(now()).toMatchObject({ text: 'The next one', isPosting: false });
  expect(given.onPosted).toHaveBeenCalledWith('cmt_2', zainab);
  expect(told).toEqual(['Reply posted to @Zainab']);

  await act(async () => void now().postComment());
  await act(async () => answer());
  expect(now().text).toBe('');
});

test('a refusal keeps the text and says why', async () => {
  fakeApi(() => refusal(400, 'COMMENT_TOO_LONG', 'Comments must be 2,000 characters or fewer.'));
  const { told, given, now, type } = await setUp();
  await type('Long');
  await act(async () => now().postComment());
  expect(now()).toMatchObject({ text: 'Long', canPost: true });
  expect(told).toEqual(['Comments must be 2,000 characters or fewer.']);
  expect(given.onPosted).not.toHaveBeenCalled();
});

test.each([
  ['comment_creator', 'comment_creator_pro', {}, true],
  ['comment_creator', 'comment_creator_plus', {}, false],
  ['creator_tools', 'creator_pro', {}, true],
  ['creator_tools', 'creator_elite', { startsAt: undefined }, true],
  ['creator_tools', 'creator_badge', {}, false],
  ['creator_tools', 'creator_pro', { status: 'expired' }, false],
  ['creator_tools', 'creator_pro', { startsAt: 101 }, false],
  ['creator_tools', 'creator_pro', { expiresAt: 100 }, false],
] as const)('%s with %s %j opens voice comments: %s', (productType, planId, more, expected) => {
  const plan = { productType, planId, status: 'active', startsAt: 1, expiresAt: 200, isTest: false, ...more };
  expect(opensVoiceComments([plan], 100)).toBe(expected);
});
