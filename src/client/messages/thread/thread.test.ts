import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { errorResponse, fakeApi, fakePage } from '#/services/testing/fakePage.ts';

const { stored, document } = fakePage();
// A token without claims stands for its owner.
stored.set('kelumi_token', 'amara');
const { setIdentity } = await import('#/services/accountScope.ts');
const { watchUnauthorized } = await import('#/services/api/envelope.ts');
const { toasts } = await import('#/services/lib/notify.ts');
const { messagingService } = await import('#/services/messagingService.ts');
const { FAN_VARIANT } = await import('../variants.ts');
const { startEdit, submitEdit, toggleReaction } = await import('./actions.ts');
const { sendDraft, sendQuickReply } = await import('./sending.ts');
const { loadEarlier, signalTyping, startSync } = await import('./sync.ts');
const { createThread } = await import('./thread.ts');

const openThread = (backendConversationId?: string) =>
  createThread({ id: 'chat', name: 'Tobi', avatar: '', backendRecipientId: 'tobi', backendConversationId }, FAN_VARIANT);
const toastTexts = () => toasts.get().list.map(({ text }) => text);
/** The default of one second is too short on a busy machine. */
const PATIENT = { timeout: 20_000 };
const MESSAGE = { id: 'msg_1', serverMessageId: 'msg_1', sender: 'me', time: '', text: 'old' };

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  setIdentity('amara', 'amara');
  stored.set('kelumi_token', 'amara');
  openThread().draft.reset();
  toasts.reset();
});
afterEach(() => vi.useRealTimers());

test('sends share one request to open the conversation, and leave in order', async () => {
  const opened = Promise.withResolvers();
  const sent = fakeApi(({ path }) => (path.endsWith('/tobi') ? opened.promise : { id: `msg_${sent.length}`, createdAt: sent.length }));
  const thread = openThread();
  const sends = [sendQuickReply(thread, 'one'), sendQuickReply(thread, 'two')];
  await vi.advanceTimersByTimeAsync(0);
  expect(thread.store.get().messages.map(({ status }) => status)).toEqual(['sending', 'sending']);

  opened.resolve({ id: 'conv' });
  expect(await Promise.all(sends)).toEqual([true, true]);
  expect(sent.map(({ body }) => body)).toEqual([{}, { type: 'text', text: 'one' }, { type: 'text', text: 'two' }]);
});

test.each([
  ['', 'one two', ['one', 'two']],
  ['typed since', 'one two typed since', ['one two typed since']],
])('two failed texts turn the draft "%s" into "%s", also if the chat was reopened meanwhile', async (typed, expected, sentAgain) => {
  fakeApi(() => errorResponse(500, 'INTERNAL'));
  const thread = openThread('conv');
  for (const text of ['one', 'two']) {
    thread.draft.set({ text });
    sendDraft(thread);
  }
  const reopened = openThread('conv');
  reopened.draft.set({ text: typed });
  await vi.waitFor(() => expect(reopened.draft.get().text).toBe(expected), PATIENT);
  expect(thread.store.get().messages).toEqual([]);

  sendDraft(reopened);
  expect(reopened.store.get().messages.map(({ text }) => text)).toEqual(sentAgain);
  await vi.waitFor(() => expect(reopened.draft.get().text).toBe(expected), PATIENT);
  setIdentity('yaw', 'yaw');
  expect(openThread('conv').draft.get().text).toBe('');
});

test('a text sent after the session has ended returns to the draft without a toast', async () => {
  watchUnauthorized(async () => true);
  onTestFinished(() => watchUnauthorized(async () => false));
  fakeApi(() => errorResponse(401, 'UNAUTHORIZED'));
  const thread = openThread('conv');
  thread.draft.set({ text: 'Half a thought' });
  sendDraft(thread);
  await vi.waitFor(() => expect(thread.draft.get().text).toBe('Half a thought'), PATIENT);
  expect(toastTexts()).toEqual([]);
});

test('a text whose responses were all lost is sent again with its key, and leaves the draft once the thread shows it', async () => {
  let isOnline = false;
  const sent = fakeApi(() => {
    if (!isOnline) throw new TypeError('Failed to fetch');
    return [{ id: 'msg_1', sender_id: 'amara', message_text: 'lost', created_at: 1, idempotency_key: [...keys()][0] }];
  });
  const keys = () => new Set(sent.flatMap(({ method, headers }) => (method === 'POST' ? (headers.get('Idempotency-Key') ?? []) : [])));
  const thread = openThread('conv');
  thread.draft.set({ text: 'lost' });
  for (const expectedCount of [3, 6]) {
    sendDraft(thread);
    expect(thread.draft.get().text).toBe('');
    await vi.advanceTimersByTimeAsync(5000);
    expect([thread.draft.get().text, sent.length, keys().size]).toEqual(['lost', expectedCount, 1]);
  }

  thread.draft.set({ text: 'lost and found' });
  isOnline = true;
  onTestFinished(startSync(thread, 'conv'));
  await vi.advanceTimersByTimeAsync(0);
  expect([thread.store.get().messages.length, thread.draft.get()]).toEqual([1, { text: 'and found', unsent: [], sending: [] }]);
});

const ids = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, index) => `msg_${from + index}`);

/** Serves a conversation of the messages "msg_1" to `msg_${newest()}`. */
const fakeConversation = (newest: () => number, textOf = (id: string) => id) =>
  fakeApi(({ path }) => {
    const before = Number(new URL(path, 'https://kelumi.test').searchParams.get('before') ?? newest() + 1);
    return ids(Math.max(1, before - 100), before - 1).map((id) => ({
      id,
      sender_id: 'tobi',
      message_text: textOf(id),
      created_at: Number(id.slice(4)),
    }));
  });

test('earlier pages are added, and a list that has fallen more than a page behind starts again', async () => {
  let newest = 250;
  fakeConversation(() => newest);
  const thread = openThread('conv');
  const shown = () => thread.store.get().messages.map(({ id }) => id);
  onTestFinished(startSync(thread, 'conv'));
  await vi.waitFor(() => expect(shown()).toEqual(ids(151, 250)), PATIENT);
  for (const first of [52, 1]) {
    expect(thread.store.get().hasEarlier).toBe(true);
    newest += 1;
    await Promise.all([loadEarlier(thread), thread.refreshThread()]);
    await vi.waitFor(() => expect(shown()).toEqual(ids(first, newest)), PATIENT);
  }
  expect(thread.store.get().hasEarlier).toBe(false);

  newest = 500;
  thread.refreshThread();
  await vi.waitFor(() => expect(shown()).toEqual(ids(401, 500)), PATIENT);
  expect(thread.store.get().hasEarlier).toBe(true);
});

test('what changed while the page was hidden is updated in the whole list, or dropped if that is very long', async () => {
  let text = 'old';
  const sent = fakeConversation(
    () => 1250,
    () => text,
  );
  const thread = openThread('conv');
  onTestFinished(startSync(thread, 'conv'));
  await vi.waitFor(() => expect(thread.store.get().messages).toHaveLength(100), PATIENT);
  const show = async (isVisible: boolean) => {
    document.hidden = !isVisible;
    document.dispatchEvent(new Event('visibilitychange'));
    await vi.advanceTimersByTimeAsync(0);
  };
  for (const [earliest, kept] of [
    ['msg_900', 400],
    ['msg_1', 1000],
  ] as const) {
    await loadEarlier(thread, earliest);
    await show(false);
    text += ', edited';
    sent.length = 0;
    await show(true);
    await vi.waitFor(() => expect(thread.store.get().messages.map((message) => message.text)).toEqual(Array(kept).fill(text)), PATIENT);
    expect(thread.store.get().hasEarlier).toBe(true);
    expect(sent.filter(({ method }) => method === 'GET').length).toBeLessThanOrEqual(kept / 100 + 1);
  }
});

test('nothing is sent or marked as read with the token of an account that another tab switched to', async () => {
  const sent = fakeApi(() => {
    stored.set('kelumi_token', 'tobi');
    return { id: 'msg_1', createdAt: 1 };
  });
  const thread = openThread('conv');
  expect(await Promise.all([sendQuickReply(thread, 'one'), sendQuickReply(thread, 'two')])).toEqual([true, false]);
  expect(await sendQuickReply(openThread(), 'three')).toBe(false);
  signalTyping(thread, false);
  onTestFinished(startSync(thread, 'conv'));
  expect(sent.filter(({ path }) => !path.endsWith('ticket'))).toHaveLength(1);
});

test("the partner's reaction is not mistaken for the user's own, and shows again when that is removed", async () => {
  const sent = fakeApi(() => ({ active: sent.length === 1 }));
  const thread = openThread('conv');
  thread.store.set({ messages: [{ ...MESSAGE, reaction: '🔥', reactions: [{ reaction: 'love', userId: 'tobi' }] }] });
  const message = () => thread.store.get().messages[0] ?? MESSAGE;
  for (const ownReaction of ['🔥', undefined]) {
    const toggled = toggleReaction(thread, message(), '🔥');
    expect(message()).toMatchObject({ reaction: '🔥', ownReaction });
    expect(await toggled).toBe(Boolean(ownReaction));
  }
});

test.each([
  ['', 'msg_1', ''],
  ['typed', null, 'new typed'],
])('a refused edit is rolled back, and neither its text nor the draft "%s" is lost', async (typed, editingKey, draft) => {
  fakeApi(() => errorResponse(403, 'FORBIDDEN'));
  const thread = openThread('conv');
  thread.draft.set({ text: typed });
  startEdit(thread, MESSAGE);
  thread.store.set({ messages: [MESSAGE], editText: 'new' });
  await submitEdit(thread);
  expect(thread.store.get()).toMatchObject({ messages: [MESSAGE], editingKey, editText: 'new' });
  expect(thread.draft.get().text).toBe(draft);
  expect(toastTexts()).toEqual(['Message could not be edited. Please try again.']);
});

test('a load that fails while the socket is up is repeated', async () => {
  vi.spyOn(messagingService, 'connectRealtime').mockImplementationOnce((_id, _onEvent, onConnection) => {
    onConnection?.(true);
    return () => {};
  });
  const sent = fakeApi(() => (sent.length === 1 ? errorResponse(500, 'INTERNAL') : []));
  const thread = openThread('conv');
  onTestFinished(startSync(thread, 'conv'));
  await vi.waitFor(() => expect(thread.store.get().status).toBe('ready'), PATIENT);
});

test('without a socket the thread polls, complains once, and goes quiet for good when it is refused', async () => {
  let respond = () => errorResponse(500, 'INTERNAL');
  const sent = fakeApi(() => respond());
  const thread = openThread('conv');
  onTestFinished(startSync(thread, 'conv'));
  await vi.waitFor(() => expect(toastTexts()).toEqual(['Messages could not be loaded. Check your connection.']), PATIENT);
  toasts.reset();
  await vi.advanceTimersByTimeAsync(3000);
  expect(sent.filter(({ method }) => method === 'GET').length).toBeGreaterThan(1);
  expect(toastTexts()).toEqual([]);

  respond = () => errorResponse(403, 'FORBIDDEN', 'This conversation is unavailable.');
  await vi.advanceTimersByTimeAsync(3000);
  expect(thread.store.get().refusal).toBe('This conversation is unavailable.');
  sent.length = 0;
  await vi.advanceTimersByTimeAsync(30_000);
  expect(sent).toEqual([]);
});
