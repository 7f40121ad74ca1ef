import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { errorResponse, fakeApi, fakePage } from '#/services/testing/fakePage.ts';

const { stored, window, document } = fakePage();
// A token without claims stands for its owner.
stored.set('kelumi_token', 'amara');
const { setIdentity } = await import('#/services/accountScope.ts');
const { toasts } = await import('#/services/lib/notify.ts');
const { messagingService } = await import('#/services/messagingService.ts');
const { countUnsent, discardUnsent, unsentMessages } = await import('#/services/unsentMessages.ts');
const { FAN_VARIANT } = await import('../variants.ts');
const { deleteMessage, startEdit, submitEdit, toggleReaction } = await import('./actions.ts');
const { dropUnsent, unsentIn } = await import('./outbox.ts');
const { sendDraft, sendMedia, sendQuickReply, showUnsent } = await import('./sending.ts');
const { loadEarlier, signalTyping, startSync } = await import('./sync.ts');
const { createThread } = await import('./thread.ts');
type Thread = ReturnType<typeof createThread>;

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
  for (const { message } of unsentIn(openThread())) dropUnsent(openThread(), message.key);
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

const offline = () => {
  throw new TypeError('Failed to fetch');
};
const sendTexts = (thread: Thread, ...texts: string[]) => {
  for (const text of texts) {
    thread.draft.set({ text });
    sendDraft(thread);
  }
};
const shown = ({ store }: Thread) => store.get().messages.map(({ text, status }) => `${text} ${status}`);

test.each([
  ['without a network', offline],
  ['behind a gateway that fails', () => new Response('Bad gateway', { status: 502 })],
  ['behind the sign-in page of a public network', () => new Response('<html>')],
  ['of a server that fails', () => errorResponse(500, 'SERVER_ERROR')],
  ['after the session has ended', () => errorResponse(401, 'UNAUTHORIZED')],
])('texts %s wait for each other, each with its key, and are shown again when the chat is reopened', async (_, fail) => {
  let respond: () => unknown = fail;
  const sent = fakeApi(() => respond());
  sendTexts(openThread('conv'), 'one', 'two');
  await vi.advanceTimersByTimeAsync(60_000);
  const keys = sent.flatMap(({ headers }) => headers.get('Idempotency-Key') ?? []);
  expect([...new Set(keys)]).toEqual([expect.stringMatching(/^pending_/)]);
  expect(keys.length > 5 && keys.length < 15).toBe(true);

  const reopened = openThread('conv');
  showUnsent(reopened);
  sendTexts(reopened, 'three');
  expect(shown(reopened)).toEqual(['one sending', 'two sending', 'three sending']);
  await vi.advanceTimersByTimeAsync(0);
  sent.length = 0;
  respond = () => ({ id: `msg_${sent.length}`, createdAt: sent.length, type: 'text', text: Object(sent.at(-1)?.body).text });
  window.dispatchEvent(new Event('online'));
  await vi.advanceTimersByTimeAsync(0);
  expect(sent.map(({ body }) => Object(body).text)).toEqual(['one', 'two', 'three']);
  expect(shown(reopened)).toEqual(['one sent', 'two sent', 'three sent']);
  expect([reopened.draft.get().text, toastTexts()]).toEqual(['', []]);
});

test.each([
  [errorResponse(400, 'INVALID_REQUEST', 'Too long.'), 'To Tobi: Too long.'],
  [errorResponse(403, 'FORBIDDEN', 'This conversation is unavailable.'), 'To Tobi: This conversation is unavailable.'],
  [new Response('Payload Too Large', { status: 413 }), 'To Tobi: This message is too long.'],
])('refused texts return to the composer in order, before what was typed since: %#', async (response, toast) => {
  const answer = Promise.withResolvers<void>();
  fakeApi(() => answer.promise.then(() => response.clone()));
  const thread = openThread('conv');
  sendTexts(thread, 'one', 'two');
  thread.draft.set({ text: 'typed since' });
  answer.resolve();
  await vi.waitFor(() => expect(thread.draft.get().text).toBe('one two typed since'), PATIENT);
  expect([shown(thread), toastTexts()]).toEqual([[], [toast]]);
});

test('a text that fails while other requests succeed returns to the composer, and the next one is sent', async () => {
  const sent = fakeApi(({ path, body }) => {
    if (path.endsWith('/tobi')) return { id: 'conv' };
    return Object(body).text === 'odd'
      ? new Response('<html>', { status: 403 })
      : { id: 'msg_1', createdAt: 1, type: 'text', text: 'next' };
  });
  const thread = openThread('conv');
  sendTexts(thread, 'odd', 'next');
  await vi.advanceTimersByTimeAsync(20_000);
  expect([shown(thread), thread.draft.get().text]).toEqual([['next sent'], 'odd']);
  expect(toastTexts()).toEqual(['To Tobi: Message was not sent. Please try again.']);
  expect(sent.filter(({ body }) => Object(body).text === 'odd')).toHaveLength(5);
});

test("after a log-out, the user's texts, draft and uploads are gone from memory, too", async () => {
  vi.stubGlobal('createImageBitmap', async () => null);
  const uploaded = Promise.withResolvers();
  const sent = fakeApi(({ path }) => (path.endsWith('/media') ? uploaded.promise : offline()));
  const thread = openThread('conv');
  sendTexts(thread, 'one');
  const isSent = sendMedia(thread, { type: 'image', file: new Blob(['photo']), name: 'photo.png' });
  thread.draft.set({ text: 'typed' });
  await vi.advanceTimersByTimeAsync(0);
  expect([countUnsent('amara'), countUnsent('tobi')]).toEqual([2, 0]);
  discardUnsent('amara');
  const reopened = openThread('conv');
  showUnsent(reopened);
  expect(shown(reopened)).toEqual([]);
  uploaded.resolve({ mediaUrl: 'photo.png', mediaType: 'image' });
  expect(await isSent).toBe(false);
  sent.length = 0;
  await vi.advanceTimersByTimeAsync(60_000);
  expect([sent, shown(thread), thread.draft.get().text, countUnsent('amara')]).toEqual([[], [], '', 0]);
});

test('an upload that never ends does not hold back the next one for good', async () => {
  vi.stubGlobal('createImageBitmap', async () => null);
  const sent = fakeApi(() => new Promise(() => {}));
  const thread = openThread('conv');
  for (const name of ['one.png', 'two.png']) sendMedia(thread, { type: 'image', file: new Blob(['photo']), name });
  await vi.advanceTimersByTimeAsync(59_000);
  expect(sent).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(2000);
  expect(sent).toHaveLength(2);
  discardUnsent('amara');
});

test('deleting a photo aborts its upload, and does not let the next one start early', async () => {
  onTestFinished(() => discardUnsent('amara'));
  vi.stubGlobal('createImageBitmap', async () => null);
  const signals: (AbortSignal | null | undefined)[] = [];
  vi.stubGlobal('fetch', (_path: string, { signal }: RequestInit) => {
    signals.push(signal);
    return new Promise(() => {});
  });
  const thread = openThread('conv');
  for (const caption of ['one', 'two', 'three']) sendMedia(thread, { type: 'image', file: new Blob(['photo']), name: 'a.png', caption });
  const aborted = async (deleted: string) => {
    for (const message of thread.store.get().messages.filter(({ text }) => text === deleted)) deleteMessage(thread, message);
    await vi.advanceTimersByTimeAsync(0);
    return signals.map((signal) => signal?.aborted);
  };
  expect(await aborted('')).toEqual([false]);
  expect(await aborted('two')).toEqual([false]);
  expect(await aborted('one')).toEqual([true, false]);
});

test.each([
  ['without a network', false, offline],
  ['during an outage of the server', true, () => new Response('Bad gateway', { status: 502 })],
])('photos sent %s wait for its end, and arrive in order', async (_, onLine, fail) => {
  vi.stubGlobal('createImageBitmap', async () => null);
  const network = { onLine };
  vi.stubGlobal('navigator', network);
  let hasFailed = true;
  let lostOnReturn = 2;
  const sent = fakeApi(() =>
    hasFailed || lostOnReturn-- > 0 ? fail() : { id: `msg_${sent.length}`, createdAt: sent.length, mediaUrl: 'a' },
  );
  const thread = openThread('conv');
  const photos = ['deleted', 'one', 'two'].map((caption) =>
    sendMedia(thread, { type: 'image', file: new Blob(['photo']), name: 'a.png', caption }),
  );
  await vi.advanceTimersByTimeAsync(300_000);
  // Every attempt costs the user as much data as the file.
  expect(sent.filter(({ path }) => path.endsWith('/media'))).toHaveLength(1);
  for (const message of thread.store.get().messages.slice(0, 1)) deleteMessage(thread, message);
  await vi.advanceTimersByTimeAsync(0);
  expect([shown(thread), toastTexts()]).toEqual([['one sending', 'two sending'], ['Message deleted']]);
  hasFailed = false;
  network.onLine = true;
  window.dispatchEvent(new Event('online'));
  await vi.advanceTimersByTimeAsync(60_000);
  // The gallery counts only the true ones as sent, and offers only the false ones again.
  expect(await Promise.all(photos)).toEqual([undefined, true, true]);
  expect(sent.flatMap(({ body }) => Object(body).text ?? [])).toEqual(['one', 'two']);
});

test.each([
  [5, true, 6],
  [11, false, 10],
])('if the phone loses its network during %d uploads of a video, it arrives: %s', async (lossCount, isExpected, uploads) => {
  const network = { onLine: true };
  vi.stubGlobal('navigator', network);
  let losses = lossCount;
  const sent = fakeApi(({ path }) => {
    if (!path.endsWith('/media') || losses-- <= 0) return { id: 'msg_1', createdAt: 1, mediaUrl: 'a' };
    network.onLine = false;
    window.dispatchEvent(new Event('offline'));
    return offline();
  });
  const isSent = sendMedia(openThread('conv'), { type: 'video', file: new Blob(['video']), name: 'a.mp4' });
  for (let attempt = 1; attempt <= 13; attempt += 1) {
    network.onLine = true;
    window.dispatchEvent(new Event('online'));
    await vi.advanceTimersByTimeAsync(10_000);
  }
  expect([await isSent, sent.filter(({ path }) => path.endsWith('/media')).length]).toEqual([isExpected, uploads]);
});

test.each([
  ['a gateway', new Response('Payload Too Large', { status: 413 }), 'To Tobi: This file is too large to upload.'],
  ['a full server', errorResponse(507, 'INSUFFICIENT_STORAGE', 'No room.'), 'To Tobi: No room.'],
])('a video that %s refuses is sent only once', async (_, response, toast) => {
  const sent = fakeApi(() => response.clone());
  const isSent = sendMedia(openThread('conv'), { type: 'video', file: new Blob(['video']), name: 'a.mp4' });
  await vi.advanceTimersByTimeAsync(5000);
  expect([await isSent, sent.length, toastTexts()]).toEqual([false, 1, [toast]]);
});

test('texts written in two tabs by turns are sent in order', async () => {
  let respond: () => unknown = offline;
  const sent = fakeApi(() => respond());
  const thread = openThread('conv');
  sendTexts(thread, 'one');
  const [first] = unsentMessages('amara').list();
  if (!first) throw new Error('Nothing was stored.');
  await vi.advanceTimersByTimeAsync(10);
  const key = 'pending_other_tab';
  unsentMessages('amara')
    .entry(key)
    .write({ ...first, key, timestamp: Date.now(), content: { type: 'text', text: 'two' } });
  await vi.advanceTimersByTimeAsync(10);
  sendTexts(thread, 'three');
  await vi.advanceTimersByTimeAsync(0);
  sent.length = 0;
  respond = () => ({ id: `msg_${sent.length}`, createdAt: sent.length });
  await vi.advanceTimersByTimeAsync(10_000);
  expect(sent.map(({ body }) => Object(body).text)).toEqual(['one', 'two', 'three']);
});

test('a waiting text can be deleted, also if it turns out after a reload to have arrived', async () => {
  let respond: () => unknown = offline;
  const sent = fakeApi(() => respond());
  const thread = openThread('conv');
  sendTexts(thread, 'one', 'two');
  await vi.advanceTimersByTimeAsync(0);
  const [key] = sent.map(({ headers }) => headers.get('Idempotency-Key'));
  for (const message of thread.store.get().messages) await deleteMessage(thread, message);
  await vi.advanceTimersByTimeAsync(10_000);
  expect([shown(thread), sent.length]).toEqual([[], 1]);

  respond = () => [{ id: 'msg_1', sender_id: 'amara', message_text: 'one', created_at: 1, idempotency_key: key }];
  vi.resetModules();
  (await import('#/services/accountScope.ts')).setIdentity('amara', 'amara');
  const reloaded = await import('./sync.ts');
  onTestFinished(reloaded.startSync(openThread('conv'), 'conv'));
  await vi.waitFor(() => expect(sent.map(({ method }) => method)).toContain('DELETE'), PATIENT);
});

test('a text that is deleted while its request is in flight is deleted on the server, too, even if that fails at first', async () => {
  const sent = fakeApi(async ({ method }) => {
    if (method === 'GET') return [{ id: 'msg_1', sender_id: 'amara', message_text: 'one', created_at: 1, idempotency_key: key }];
    if (method === 'DELETE') return offline();
    await new Promise((resolve) => setTimeout(resolve, 5000));
    return { id: 'msg_1', conversationId: 'conv', createdAt: 1 };
  });
  const thread = openThread('conv');
  const isSent = sendQuickReply(thread, 'one');
  await vi.advanceTimersByTimeAsync(1000);
  const key = sent[0]?.headers.get('Idempotency-Key');
  for (const message of thread.store.get().messages) await deleteMessage(thread, message);
  await vi.advanceTimersByTimeAsync(5000);
  // False would offer to send it again.
  expect(await isSent).toBeUndefined();
  expect(sent.map(({ method, path }) => [method, path.split('/').at(-1)])).toEqual([
    ['POST', 'messages'],
    ['DELETE', 'msg_1'],
  ]);
  onTestFinished(startSync(thread, 'conv'));
  await vi.waitFor(() => expect(sent.filter(({ method }) => method === 'DELETE')).toHaveLength(2), PATIENT);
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

test('what changed while the page was hidden is updated with one pass over the list, and a very long one keeps its start', async () => {
  let text = 'old';
  const sent = fakeConversation(
    () => 1250,
    () => text,
  );
  const { promise: connecting, resolve: onConnect } = Promise.withResolvers<(isUp: boolean) => void>();
  vi.spyOn(messagingService, 'connectRealtime').mockImplementationOnce((_id, onEvent, onConnection) => {
    onConnect((isUp) => {
      onConnection?.(isUp);
      if (isUp) onEvent({ type: 'connection:ready', conversationId: 'conv', emittedAt: 0 });
    });
    return () => {};
  });
  const thread = openThread('conv');
  onTestFinished(startSync(thread, 'conv'));
  const setConnected = await connecting;
  await vi.waitFor(() => expect(thread.store.get().messages).toHaveLength(100), PATIENT);
  const show = async (isVisible: boolean) => {
    document.hidden = !isVisible;
    if (!isVisible) setConnected(false);
    document.dispatchEvent(new Event('visibilitychange'));
    if (isVisible) setConnected(true);
    await vi.advanceTimersByTimeAsync(0);
  };
  for (const earliest of ['msg_900', 'msg_100']) {
    await loadEarlier(thread, earliest);
    const loaded = thread.store.get().messages.length;
    // Whole pages, of which there are at most ten.
    const updated = Math.min(100 * Math.ceil(loaded / 100), 1000);
    await show(false);
    const before = text;
    text += ', edited';
    sent.length = 0;
    await show(true);
    const expected = [...Array(Math.max(0, loaded - updated)).fill(before), ...Array(updated).fill(text)];
    await vi.waitFor(() => expect(thread.store.get().messages.map((message) => message.text)).toEqual(expected), PATIENT);
    await vi.advanceTimersByTimeAsync(5000);
    expect(thread.store.get().hasEarlier).toBe(true);
    expect(sent.length).toBeLessThanOrEqual(updated / 100 + 2);
  }
});

test('nothing is sent or marked as read with the token of an account that another tab switched to', async () => {
  const sent = fakeApi(({ body }) => {
    stored.set('kelumi_token', 'tobi');
    return { id: Object(body).text, createdAt: sent.length, type: 'text', text: Object(body).text };
  });
  const thread = openThread('conv');
  sendTexts(thread, 'one', 'two');
  await vi.advanceTimersByTimeAsync(0);
  signalTyping(thread, false);
  onTestFinished(startSync(thread, 'conv'));
  await vi.advanceTimersByTimeAsync(20_000);
  expect(sent.filter(({ path }) => !path.endsWith('ticket'))).toHaveLength(1);
  setIdentity('tobi', 'tobi');
  showUnsent(openThread('conv'));
  expect(shown(openThread('conv'))).toEqual([]);

  stored.set('kelumi_token', 'amara');
  setIdentity('amara', 'amara');
  await vi.advanceTimersByTimeAsync(0);
  expect(shown(thread)).toEqual(['one sent', 'two sent']);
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
  expect(toastTexts()).toEqual(['No.']);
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
