import type { UserSearchResult } from '#/shared/wire/social.ts';
import { currentUserId } from '../accountScope.ts';
import { keepPerAccount } from '../accountStorage.ts';
import { createStore, failureText, latestOnly, storedJson } from '../lib/index.ts';
import { socialService } from '../socialService.ts';

const MOST_RECENT = 10;
const MOST_ACCOUNTS = 20;
const TYPING_PAUSE_MS = 220;

/** Shown until somebody has searched. */
const SAMPLE_TERMS = ['Afrobeats', 'Lagos food', 'Ankara style', 'Amapiano dance', 'Street football'];

/** Long enough to look for accounts by. */
export const isAccountName = (text: string): boolean => text.trim().length >= 2;

const isTermList = (value: unknown): value is string[] => Array.isArray(value) && value.every((term) => typeof term === 'string');
const RECENT_KEY = 'kelumi_recent_searches';
const storedTerms = storedJson(RECENT_KEY, isTermList, SAMPLE_TERMS);

interface SearchState {
  /** What the header's field shows. It also filters the Home feed. */
  text: string;
  isOpen: boolean;
  /** Most recent first. */
  recent: string[];
  accounts: UserSearchResult[];
  /** The accounts for what was typed last are still on their way. */
  isLooking: boolean;
  error: string | null;
}

export const search = createStore<SearchState>({
  text: '',
  isOpen: false,
  recent: storedTerms.read(),
  accounts: [],
  isLooking: false,
  error: null,
});

const lookups = latestOnly();
let pause: ReturnType<typeof setTimeout> | undefined;

keepPerAccount([RECENT_KEY], () => {
  setSearchText('');
  search.set({ recent: storedTerms.read() });
});

export function setSearchText(text: string): void {
  clearTimeout(pause);
  const isLatest = lookups.start();
  const name = text.trim();
  if (!isAccountName(name) || !currentUserId()) {
    search.set({ text, accounts: [], isLooking: false, error: null });
    return;
  }
  search.set({ text, isLooking: true });
  pause = setTimeout(async () => {
    try {
      const accounts = await socialService.searchUsers(name, MOST_ACCOUNTS);
      if (isLatest()) search.set({ accounts, isLooking: false, error: null });
    } catch (error) {
      if (isLatest()) search.set({ accounts: [], isLooking: false, error: failureText(error, 'Could not search Kelumi accounts.') });
    }
  }, TYPING_PAUSE_MS);
}

export const clearSearchText = (): void => setSearchText('');

export const openSearch = (): void => search.set({ isOpen: true });
export const closeSearch = (): void => search.set({ isOpen: false });

function keepRecent(recent: string[]): void {
  search.set({ recent });
  if (!storedTerms.write(recent)) console.warn('[KELUMI] Recent searches could not be stored.');
}

const otherThan = (term: string) => (other: string) => other.toLowerCase() !== term.toLowerCase();

export function rememberSearch(text: string): void {
  const term = text.trim();
  if (term) keepRecent([term, ...search.get().recent.filter(otherThan(term))].slice(0, MOST_RECENT));
}

export const forgetSearch = (term: string): void => keepRecent(search.get().recent.filter(otherThan(term)));

/** The next start shows the samples again. */
export function forgetSearches(): void {
  search.set({ recent: [] });
  storedTerms.remove();
}

const bareHandle = (text: string): string => text.replace(/^@/, '').toLowerCase();

/** The found accounts whose name or handle holds what was typed. */
export function matchingAccounts({ text, accounts }: Pick<SearchState, 'text' | 'accounts'>): UserSearchResult[] {
  const query = bareHandle(text.trim());
  return accounts.filter(({ username, name }) => bareHandle(username ?? '').includes(query) || (name ?? '').toLowerCase().includes(query));
}
