import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { errorResponse, fakeApi, fakePage } from '../testing/fakePage.ts';

let page: ReturnType<typeof fakePage>;
beforeEach(() => {
  vi.useFakeTimers();
  vi.resetModules();
  page = fakePage();
});
afterEach(() => {
  vi.useRealTimers();
});

const KEY = 'kelumi_recent_searches';

async function load() {
  const { setIdentity } = await import('../accountScope.ts');
  const store = await import('./search.ts');
  return { setIdentity, ...store };
}

const person = (username: string, name: string) => ({ id: username, username, name, avatar: '', bio: '', isVerified: false });

test('keeps at most ten recent searches, newest first, without case-insensitive duplicates', async () => {
  const { forgetSearch, forgetSearches, rememberSearch, search } = await load();
  expect(search.get().recent).toHaveLength(5);
  forgetSearches();
  for (const term of ['a', 'b', 'c', 'd', 'e', 'f', 'g', 'h', 'i', 'j', ' ', ' B ', 'k']) rememberSearch(term);
  expect(search.get().recent).toEqual(['k', 'B', 'j', 'i', 'h', 'g', 'f', 'e', 'd', 'c']);
  for (const term of search.get().recent) forgetSearch(term);
  // Removing terms one by one stores an empty list. Only clearing all of them brings the samples back.
  expect(page.stored.get(KEY)).toBe('[]');
  forgetSearches();
  expect(page.stored.has(KEY)).toBe(false);
});

test('recent searches are stored per account', async () => {
  const { rememberSearch, search, setIdentity } = await load();
  setIdentity('usr_1', 'usr_1');
  rememberSearch('Ada Obi');
  setIdentity('usr_2', 'usr_2');
  expect(search.get().recent).not.toContain('Ada Obi');
  setIdentity('usr_1', 'usr_1');
  expect(search.get().recent[0]).toBe('Ada Obi');
});

test('debounces the account search and drops stale responses', async () => {
  const found = [person('ada', 'Ada Obi'), person('bola', 'Adaeze')];
  const sent = fakeApi(() => found);
  const { matchingAccounts, search, setIdentity, setSearchText } = await load();
  setSearchText('ad');
  await vi.runAllTimersAsync();
  expect(sent).toEqual([]);

  setIdentity('usr_1', 'usr_1');
  for (const text of ['a', 'ad', '@Ada']) setSearchText(text);
  expect(search.get().isSearching).toBe(true);
  await vi.runAllTimersAsync();
  expect(sent.map(({ path }) => path)).toEqual(['/api/social/search?q=%40Ada&limit=20']);
  expect(matchingAccounts(search.get())).toEqual(found);

  fakeApi(() => errorResponse(500, 'SERVER_ERROR', 'The search is resting.'));
  setSearchText('bol');
  await vi.runAllTimersAsync();
  expect(search.get()).toMatchObject({ accounts: [], isSearching: false, error: 'The search is resting.' });

  setSearchText('ada');
  vi.advanceTimersByTime(300);
  setIdentity('usr_2', 'usr_2');
  await vi.runAllTimersAsync();
  expect(search.get()).toMatchObject({ text: '', accounts: [], error: null });
});
