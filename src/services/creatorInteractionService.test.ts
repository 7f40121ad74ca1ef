/*
 * Checks how creator identities are looked up, cached and bought against a faked API, and how
 * Comment Creator lookups are batched. Each test loads the service modules afresh, so nothing
 * cached carries over to the next. `open` sets the user, installs a responder and returns the
 * service with two logs: requests sent and updates announced. Many assertions count requests,
 * because a cache hit shows only as a request that was not made.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { errorResponse, fakeApi, fakePage } from './testing/fakePage.ts';

type Responder = Parameters<typeof fakeApi>[0];

const identity = (category: string, isActive = true) => ({ category, isActive, label: category });

beforeEach(() => {
  // Affects only later `import()` calls, so the services must not be imported at the top of the
  // file.
  vi.resetModules();
  // Only `Date` is faked: it stands still until `advanceClock` moves it, while promises and timers
  // run normally.
  vi.useFakeTimers({ toFake: ['Date'] });
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  fakePage();
  return () => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  };
});

async function open(respond: Responder, signedIn = '') {
  const { setIdentity } = await import('./accountScope.ts');
  setIdentity(signedIn, '');
  const sent = fakeApi(respond);
  const { creatorInteractionService: service } = await import('./creatorInteractionService.ts');
  const { creatorInteractionUpdated } = await import('./creatorIdentities.ts');
  const events: string[] = [];
  creatorInteractionUpdated.listen(({ userId, settings }) => events.push(`${userId} ${settings.category}`));
  return { service, sent, events };
}

/**
 * Calls add up: 4 and then 2 leave the clock 6 seconds after the start.
 */
const advanceClock = (seconds: number) => vi.setSystemTime(Date.now() + seconds * 1000);

test('caches an identity until it expires', async () => {
  const { service, sent, events } = await open(() => ({ settings: identity('music') }));
  expect(await service.getPublic('  ')).toMatchObject({ category: 'football', isActive: false });
  await Promise.all([service.getPublic('ada'), service.getPublic(' ada ')]);
  // At 4 seconds the cached answer still satisfies `refreshWhenVisible`, at 6 it no longer does.
  // The last step tries a plain call 31 seconds after the second request.
  advanceClock(4);
  await service.getPublic('ada', { refreshWhenVisible: true });
  expect(sent.map(({ path }) => path)).toEqual(['/api/creator-interaction/public/ada']);
  expect(events).toEqual(['ada music']);
  advanceClock(2);
  await service.getPublic('ada', { refreshWhenVisible: true });
  expect(sent).toHaveLength(2);
  advanceClock(31);
  await service.getPublic('ada');
  expect(sent).toHaveLength(3);
});

test('a failed lookup falls back to the cached identity only if it is active', async () => {
  const { service } = await open(({ path }) => ({ settings: identity('music', path.endsWith('ada')) }));
  await Promise.all([service.getPublic('ada'), service.getPublic('obi')]);
  // Swaps the responder but keeps the service's cache. The forced lookups now fail, so ada's
  // active identity is reused while obi's inactive one gives way to the default.
  fakeApi(() => Promise.reject(new TypeError('Failed to fetch')));
  expect(await service.getPublic('ada', { force: true })).toMatchObject({ category: 'music' });
  expect(await service.getPublic('obi', { force: true })).toMatchObject({ category: 'football' });
});

// Both rows answer with the same status and code; only the message tells a missing endpoint from
// an unknown creator.
test.each([
  ['a missing endpoint is requested once for all creators', 'Endpoint GET /api/creator-interaction/public/ada not found on Kelumi API.', 1],
  ['an unknown creator does not stop the next lookup', 'No such creator.', 2],
])('%s, without a warning', async (_name, message, times) => {
  const { service, sent } = await open(() => errorResponse(404, 'NOT_FOUND', message));
  const found = await Promise.all([service.getPublic('ada'), service.getPublic('obi')]);
  expect(found.map(({ category }) => category)).toEqual(['football', 'football']);
  expect(sent).toHaveLength(times);
  expect(console.warn).not.toHaveBeenCalled();
  advanceClock(30);
  await service.getPublic('ada');
  expect(sent).toHaveLength(times + 1);
});

test('an older response never replaces that of a forced lookup', async () => {
  const responses = ['old', 'new'].map((category) => ({ category, ...Promise.withResolvers<object>() }));
  let requestCount = 0;
  const { service, events } = await open(({ path }) =>
    path.endsWith('ada') ? responses[requestCount++]?.promise : { settings: identity('chess') },
  );
  await service.getPublic('obi');
  const results = [service.getPublic('ada'), service.getPublic('ada', { force: true })];
  // Both requests must be under way before either is answered, otherwise the responses could not
  // overtake each other.
  await vi.waitFor(() => expect(requestCount).toBe(2));
  // Answers the second request first. The late 'old' response must change neither result nor
  // announce an update.
  for (const { category, resolve } of responses.toReversed()) resolve({ settings: identity(category) });
  expect((await Promise.all(results)).map(({ category }) => category)).toEqual(['new', 'new']);
  expect(events).toEqual(['obi chess', 'ada new']);
});

test("uses the private route for the user's own identity and the public one for others", async () => {
  const { service, sent } = await open(
    ({ path }) => (path.endsWith('/creator-interaction') ? { userId: 'me', settings: identity('chess') } : { settings: identity('music') }),
    'me',
  );
  expect(await service.getForCreator('me')).toMatchObject({ category: 'chess' });
  expect(await service.getForCreator('ada')).toMatchObject({ category: 'music' });
  expect(sent).toHaveLength(2);
});

test('a paid order succeeds even if the refresh after it fails', async () => {
  // Everything but the payment fails. `checkout` turns the failed account lookup into null, skips
  // the refresh and still returns the payment's answer.
  const { service, sent } = await open(({ method }) =>
    method === 'POST' ? { active: true, availableKobo: 5 } : errorResponse(500, 'BUSY'),
  );
  expect(await service.checkout({ plan: 'weekly', category: 'chess' })).toEqual({ active: true, availableKobo: 5 });
  expect(sent[0]?.body).toEqual({ plan: 'weekly', category: 'chess', clientReference: expect.stringMatching(/^cii_[0-9a-f]{32}$/) });
});

test('looks up Comment Creators in batches of fifty', async () => {
  const { kelumiSubscriptionService } = await import('./subscriptionService.ts');
  const sent = fakeApi(({ path }) => ({ activeUserIds: [new URL(path, 'http://x').searchParams.get('userIds')?.split(',')[0]] }));
  const ids = Array.from({ length: 120 }, (_, index) => `u${index}`);
  // The 120 ids make batches starting at u0, u50 and u100, and the responder echoes the first id
  // of each. The padded, empty and null entries add no request.
  const { activeUserIds } = await kelumiSubscriptionService.getPublicCommentCreatorStatus([...ids, ' u0 ', '', null]);
  expect(activeUserIds).toEqual(['u0', 'u50', 'u100']);
  expect(sent).toHaveLength(3);
  expect(await kelumiSubscriptionService.getPublicCommentCreatorStatus([' '])).toEqual({ activeUserIds: [] });
  expect(sent).toHaveLength(3);
});
