// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setIdentity } from '#/services/accountScope.ts';
import type { FeedPost } from '#/services/records.ts';
import { errorResponse, fakeApi } from '#/services/testing/fakePage.ts';
import { createCommentList } from './commentList.ts';
import { type ComposerProps, type ComposerState, useComposer } from './useComposer.ts';
import { allowsVoiceComments } from './useVoiceComment.ts';

/**
 * The cast lets a partial object stand in for a post. The composer reads its id for the draft and
 * the requests, and creator.id for the tracking event; category is simply undefined here.
 */
const post = { id: 'post_1', creator: { id: 'usr_1' } } as FeedPost;
/**
 * Her id should come back as parentId in the request, and her name in the toast after the reply.
 */
const zainab = { id: 'cmt_1', creatorName: 'Zainab' };

// The event must return a promise, because the composer calls catch on the result after a comment
// is saved.
vi.mock('#/services/retentionTracker.ts', () => ({ retentionTracker: { event: async () => {} } }));

/**
 * Holds the resolver of the latest picture check, so a test decides when the check ends. Until a
 * check has started, calling it does nothing.
 */
let finishCheck = () => {};
vi.mock('#/services/device/canOpenPicture.ts', () => ({
  canOpenPicture: () => new Promise((resolve) => (finishCheck = () => resolve(true))),
}));

/**
 * Mock factories are hoisted above ordinary declarations, so the array they write to has to be
 * created by vi.hoisted.
 */
const toasts = vi.hoisted((): string[] => []);
vi.mock('#/services/lib/notify.ts', () => ({ notify: (text: string) => toasts.push(text) }));

// The toasts are emptied in place because the mock keeps pushing to the same array. The identity
// passes through null so that setting usr_me is a change even when the previous test ended with
// that account.
beforeEach(() => {
  toasts.length = 0;
  setIdentity(null, null);
  setIdentity('usr_me', 'me');
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
});
afterEach(() => vi.unstubAllGlobals());

/**
 * A hook can only run inside a component. This one renders nothing and hands out the hook's result
 * on each render.
 */
function Host({ props, onState }: { props: ComposerProps; onState(state: ComposerState): void }) {
  onState(useComposer(props));
  return null;
}

/**
 * Mounts a composer in a fresh root. The state is returned through a getter because each render
 * creates new functions that close over that render's text and canPost; a stored copy would go on
 * working with old values.
 */
async function setUp(props: Partial<ComposerProps> = {}) {
  let composer = {} as ComposerState;
  const allProps = { post, comments: createCommentList(), replyTarget: undefined, onPosted: vi.fn(), ...props };
  const onState = (state: ComposerState) => {
    composer = state;
  };
  await act(async () => createRoot(document.createElement('div')).render(<Host props={allProps} onState={onState} />));
  return { allProps, current: () => composer, type: (text: string) => act(async () => composer.setText(text)) };
}

// The first submit sends the trimmed "Hello"; the second finds canPost false and returns. When the
// answer arrives, the field holds "The next one", which differs from what was sent, so it stays.
// Posting that text as well then empties the field.
test('repeated submits send one comment, and text typed meanwhile is kept', async () => {
  let respond = () => {};
  // Each request stays open until respond is called, which leaves time to act while a comment is
  // being sent.
  const sent = fakeApi(() => new Promise((resolve) => (respond = () => resolve({ postId: 'post_1', comments: [{ id: 'cmt_2' }] }))));
  const { allProps, current, type } = await setUp({ replyTarget: zainab });
  await type('  Hello ');
  // The promise is dropped with void: waiting for it here would block the test, since the answer
  // only comes from respond further down.
  await act(async () => void current().postComment());
  await act(async () => void current().postComment());
  expect(current().canPost).toBe(false);
  await type('The next one');
  await act(async () => respond());
  expect(sent.map(({ body }) => body)).toMatchObject([{ action: 'comment', text: 'Hello', parentId: 'cmt_1' }]);
  expect(current()).toMatchObject({ text: 'The next one', isBusy: false });
  expect(allProps.onPosted).toHaveBeenCalledWith('cmt_2', zainab);
  expect(toasts).toEqual(['Reply posted to @Zainab']);

  await act(async () => void current().postComment());
  await act(async () => respond());
  expect(current().text).toBe('');
});

// After a failure the text is still there and the busy state has ended, so the user can submit
// again at once. onPosted must not run, because nothing was saved.
test("a rejected comment keeps the text and shows the server's message", async () => {
  fakeApi(() => errorResponse(400, 'COMMENT_TOO_LONG', 'Comments must be 2,000 characters or fewer.'));
  const { allProps, current, type } = await setUp();
  await type('Long');
  await act(async () => current().postComment());
  expect(current()).toMatchObject({ text: 'Long', canPost: true });
  expect(toasts).toEqual(['Comments must be 2,000 characters or fewer.']);
  expect(allProps.onPosted).not.toHaveBeenCalled();
});

test('a comment is not posted while its attachment is being checked', async () => {
  // Stands in for the browser's file dialog: a click supplies the file and fires change. It is a
  // regular function because it needs the clicked input as its this.
  vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(function (this: HTMLInputElement) {
    Object.defineProperty(this, 'files', { value: [new File(['GIF89a'], 'dance.gif', { type: 'image/gif' })] });
    this.dispatchEvent(new Event('change'));
  });
  // An upload is told apart from the comment itself by its FormData body.
  const sent = fakeApi(({ body }) => (body instanceof FormData ? { mediaUrl: '/dance.gif', mediaType: 'gif' } : { comments: [] }));
  const { current, type } = await setUp();
  await type('Look');
  await act(async () => void current().attachFromGallery());
  await act(async () => current().postComment());
  // No request may have gone out by now, not even the upload: the comment would otherwise be saved
  // without the GIF.
  expect([sent, current().canPost]).toEqual([[], false]);
  await act(async () => finishCheck());
  await act(async () => current().postComment());
  expect(sent.at(-1)?.body).toMatchObject({ text: 'Look', mediaUrl: '/dance.gif' });
});

// The second composer is mounted in a new root, so the text it shows must come from a store
// outside the component. Changing the identity then has to empty it while it is still mounted.
test('a draft outlives the drawer, but not the account', async () => {
  await (await setUp()).type('Half a thought');
  const reopened = await setUp();
  expect(reopened.current().text).toBe('Half a thought');
  await act(async () => setIdentity('usr_other', 'other'));
  expect(reopened.current().text).toBe('');
});

// The clock is fixed at 100. A plan that starts at 101 has not begun, and one that expires at
// exactly 100 is already over. A missing start counts as begun.
test.each([
  ['comment_creator', 'comment_creator_pro', {}, true],
  ['comment_creator', 'comment_creator_plus', {}, false],
  ['creator_tools', 'creator_pro', {}, true],
  ['creator_tools', 'creator_elite', { startsAt: undefined }, true],
  ['creator_tools', 'creator_badge', {}, false],
  ['creator_tools', 'creator_pro', { status: 'expired' }, false],
  ['creator_tools', 'creator_pro', { startsAt: 101 }, false],
  ['creator_tools', 'creator_pro', { expiresAt: 100 }, false],
] as const)('%s with %s %j allows voice comments: %s', (productType, planId, more, expected) => {
  // The case's own fields are spread last so that they replace the defaults; an explicit undefined
  // for startsAt also replaces the 1.
  const plan = { productType, planId, status: 'active', startsAt: 1, expiresAt: 200, isTest: false, ...more };
  expect(allowsVoiceComments([plan], 100)).toBe(expected);
});
