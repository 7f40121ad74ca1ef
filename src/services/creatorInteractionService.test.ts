import { beforeEach, expect, test, vi } from 'vitest';
import { fakeApi, fakePage, refusal } from './testing/fakePage.ts';

type Answer = Parameters<typeof fakeApi>[0];

const identity = (category: string, isActive = true) => ({ category, isActive, label: category });

beforeEach(() => {
  vi.resetModules();
  vi.useFakeTimers({ toFake: ['Date'] });
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  fakePage();
  return () => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  };
});

async function open(answer: Answer, signedIn = '') {
  const { setIdentity } = await import('./accountScope.ts');
  setIdentity(signedIn, '');
  const sent = fakeApi(answer);
  const { creatorInteractionService: service, creatorInteractionUpdated } = await import('./creatorInteractionService.ts');
  const told: string[] = [];
  creatorInteractionUpdated.listen(({ userId, settings }) => told.push(`${userId} ${settings.category}`));
  return { service, sent, told };
}

const later = (seconds: number) => vi.setSystemTime(Date.now() + seconds * 1000);

test('an identity is asked for once, and again when it has grown old', async () => {
  const { service, sent, told } = await open(() => ({ settings: identity('music') }));
  expect(await service.getPublic('  ')).toMatchObject({ category: 'football', isActive: false });
  await Promise.all([service.getPublic('ada'), service.getPublic(' ada ')]);
  later(4);
  await service.getPublic('ada', { refreshWhenVisible: true });
  expect(sent.map(({ path }) => path)).toEqual(['/api/creator-interaction/public/ada']);
  expect(told).toEqual(['ada music']);
  later(2);
  await service.getPublic('ada', { refreshWhenVisible: true });
  expect(sent).toHaveLength(2);
  later(31);
  await service.getPublic('ada');
  expect(sent).toHaveLength(3);
});

test('a failed look-up shows what was known of a paid identity', async () => {
  const { service } = await open(({ path }) => ({ settings: identity('music', path.endsWith('ada')) }));
  await Promise.all([service.getPublic('ada'), service.getPublic('obi')]);
  fakeApi(() => Promise.reject(new TypeError('Failed to fetch')));
  expect(await service.getPublic('ada', { force: true })).toMatchObject({ category: 'music' });
  expect(await service.getPublic('obi', { force: true })).toMatchObject({ category: 'football' });
});

test.each([
  [
    'that the API does not have is asked once for everybody',
    'Endpoint GET /api/creator-interaction/public/ada not found on Kelumi API.',
    1,
  ],
  ['that does not know one creator is asked for the next', 'No such creator.', 2],
])('a service %s, and in silence', async (_name, message, times) => {
  const { service, sent } = await open(() => refusal(404, 'NOT_FOUND', message));
  const found = await Promise.all([service.getPublic('ada'), service.getPublic('obi')]);
  expect(found.map(({ category }) => category)).toEqual(['football', 'football']);
  expect(sent).toHaveLength(times);
  expect(console.warn).not.toHaveBeenCalled();
  later(30);
  await service.getPublic('ada');
  expect(sent).toHaveLength(times + 1);
});

test('an older answer never replaces that of a forced look-up', async () => {
  const answers = ['old', 'new'].map((category) => ({ category, ...Promise.withResolvers<object>() }));
  let asked = 0;
  const { service, told } = await open(({ path }) => (path.endsWith('ada') ? answers[asked++]?.promise : { settings: identity('chess') }));
  await service.getPublic('obi');
  const results = [service.getPublic('ada'), service.getPublic('ada', { force: true })];
  await vi.waitFor(() => expect(asked).toBe(2));
  for (const { category, resolve } of answers.toReversed()) resolve({ settings: identity(category) });
  expect((await Promise.all(results)).map(({ category }) => category)).toEqual(['new', 'new']);
  expect(told).toEqual(['obi chess', 'ada new']);
});

test('one sees the own identity as saved, others as public', async () => {
  const { service, sent } = await open(
    ({ path }) => (path.endsWith('/creator-interaction') ? { userId: 'me', settings: identity('chess') } : { settings: identity('music') }),
    'me',
  );
  expect(await service.getForCreator('me')).toMatchObject({ category: 'chess' });
  expect(await service.getForCreator('ada')).toMatchObject({ category: 'music' });
  expect(sent).toHaveLength(2);
});

test('a paid order stands whatever fails after it', async () => {
  const { service, sent } = await open(({ method }) => (method === 'POST' ? { active: true, availableKobo: 5 } : refusal(500, 'BUSY')));
  expect(await service.checkout({ plan: 'weekly', category: 'chess' })).toEqual({ active: true, availableKobo: 5 });
  expect(sent[0]?.body).toEqual({ plan: 'weekly', category: 'chess', clientReference: expect.stringMatching(/^cii_[0-9a-f]{32}$/) });
});

test('Comment Creators are asked for in groups of fifty', async () => {
  const { kelumiSubscriptionService } = await import('./subscriptionService.ts');
  const sent = fakeApi(({ path }) => ({ activeUserIds: [new URL(path, 'http://x').searchParams.get('userIds')?.split(',')[0]] }));
  const ids = Array.from({ length: 120 }, (_, index) => `u${index}`);
  const { activeUserIds } = await kelumiSubscriptionService.getPublicCommentCreatorStatus([...ids, ' u0 ', '', null]);
  expect(activeUserIds).toEqual(['u0', 'u50', 'u100']);
  expect(sent).toHaveLength(3);
  expect(await kelumiSubscriptionService.getPublicCommentCreatorStatus([' '])).toEqual({ activeUserIds: [] });
  expect(sent).toHaveLength(3);
});
