import { bareHandle } from '#/shared/handle.ts';
import type { UserSearchResult } from '#/shared/wire/social.ts';
import { currentUserId } from '../accountScope.ts';
import { keepPerAccount } from '../accountStorage.ts';
import { createStore, failureText, latestOnly, storedList, textFilter } from '../lib/index.ts';
import { searchUsers } from '../socialRequests.ts';

const MAX_RECENT = 10;
const MAX_ACCOUNTS = 20;
const DEBOUNCE_MS = 220;

/** Shown until the user has searched. */
const SAMPLE_TERMS = ['Lagos', 'Accra', 'Durban', 'Market', 'Drum'];

/** Whether the text is long enough for an account search. */
export const isAccountName = (text: string): boolean => text.trim().length >= 2;

const RECENT_KEY = 'kelumi_recent_searches';
const storedTerms = storedList(RECENT_KEY, SAMPLE_TERMS);

interface SearchState {
  /** The text in the header's search field. It also filters the Home feed. */
  text: string;
  isOpen: boolean;
  /** Most recent first. */
  recent: string[];
  accounts: UserSearchResult[];
  /** The account search for the latest text is pending. */
  isSearching: boolean;
  error: string | null;
}

export const search = createStore<SearchState>({
  text: '',
  isOpen: false,
  recent: storedTerms.read(),
  accounts: [],
  isSearching: false,
  error: null,
});

const lookups = latestOnly();
let debounce: ReturnType<typeof setTimeout> | undefined;

keepPerAccount([RECENT_KEY], () => {
  setSearchText('');
  search.set({ recent: storedTerms.read() });
});

export function setSearchText(text: string): void {
  clearTimeout(debounce);
  const isLatest = lookups.start();
  const name = text.trim();
  if (!isAccountName(name) || !currentUserId()) {
    search.set({ text, accounts: [], isSearching: false, error: null });
    return;
  }
  search.set({ text, isSearching: true });
  debounce = setTimeout(async () => {
    try {
      const accounts = await searchUsers(name, MAX_ACCOUNTS);
      if (isLatest()) search.set({ accounts, isSearching: false, error: null });
    } catch (error) {
      if (isLatest()) search.set({ accounts: [], isSearching: false, error: failureText(error, 'Could not search Kelumi accounts.') });
    }
  }, DEBOUNCE_MS);
}

export const clearSearchText = (): void => setSearchText('');

export const openSearch = (): void => search.set({ isOpen: true });
export const closeSearch = (): void => search.set({ isOpen: false });

function saveRecent(recent: string[]): void {
  search.set({ recent });
  if (!storedTerms.write(recent)) console.warn('[KELUMI] Recent searches could not be stored.');
}

const otherThan = (term: string) => (other: string) => other.toLowerCase() !== term.toLowerCase();

export function rememberSearch(text: string): void {
  const term = text.trim();
  if (term) saveRecent([term, ...search.get().recent.filter(otherThan(term))].slice(0, MAX_RECENT));
}

export const forgetSearch = (term: string): void => saveRecent(search.get().recent.filter(otherThan(term)));

/** Removes the stored list, so the samples show again after a reload. */
export function forgetSearches(): void {
  search.set({ recent: [] });
  storedTerms.remove();
}

/** The results whose name or handle contains the search text. */
export function matchingAccounts({ text, accounts }: Pick<SearchState, 'text' | 'accounts'>): UserSearchResult[] {
  const matches = textFilter(bareHandle(text));
  return accounts.filter(({ username, name }) => matches(username, name));
}
