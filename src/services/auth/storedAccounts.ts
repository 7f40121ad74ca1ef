// The accounts stored on this device, for the switcher and for offline starts. Their session tokens are in `authState.ts`.

import { bareHandle } from '#/shared/handle.ts';
import { isOldMoodBio } from '#/shared/legendBio.ts';
import { LOGO_URL } from '#/shared/logo.ts';
import { PROFILE_FIELDS } from '#/shared/profileFields.ts';
import { createEmitter, createStore, storedText, useStore } from '../lib/index.ts';
import { clearSessionAuth } from '../walletSession.ts';
import { buildLegendBio, type StoredAccount } from './userRecord.ts';

/** Limits only account creation; any number of existing accounts can sign in. */
export const MAX_ACCOUNTS = 3;

const LIST_KEY = 'kelumi_user_accounts_v1';
const ACTIVE_KEY = 'kelumi_active_account_id_v1';
const storedList = storedText(LIST_KEY);
const activeId = storedText(ACTIVE_KEY);
/** Handles of former built-in accounts, which are filtered out of the list. */
const reserved = (import.meta.env.VITE_RESERVED_HANDLES || 'kelumi,kelumi_creator').toLowerCase().split(',').filter(Boolean);

const EMPTY_ACCOUNT: StoredAccount = {
  id: '',
  name: '',
  username: '',
  avatar: '',
  category: '',
  location: '',
  bio: '',
  statusVibe: '',
  postsCount: 0,
  followersCount: '0',
  followingCount: '0',
  isVerified: false,
  isRealUser: false,
};

function isListed(entry: Partial<StoredAccount> | null): entry is StoredAccount {
  if (!entry?.id || entry.isRealUser !== true) return false;
  const names = [String(entry.id), bareHandle(String(entry.username ?? ''))];
  return !names.some((name) => reserved.includes(name.toLowerCase()));
}

function asListed(entry: StoredAccount): StoredAccount {
  const text = (value: unknown) => String(value ?? '');
  const bio = typeof entry.bio === 'string' ? entry.bio.trim() : '';
  return {
    ...EMPTY_ACCOUNT,
    ...entry,
    name: text(entry.name),
    // Older versions stored the handle with "@".
    username: bareHandle(text(entry.username)),
    avatar: text(entry.avatar),
    category: text(entry.category),
    bio: isOldMoodBio(bio) ? buildLegendBio() : bio,
    themePreset: entry.themePreset || PROFILE_FIELDS.themePreset.default,
    buttonStyle: entry.buttonStyle || PROFILE_FIELDS.buttonStyle.default,
  };
}

function getAccounts(): StoredAccount[] {
  try {
    const list: unknown = JSON.parse(storedList.read() || '[]');
    return Array.isArray(list) ? list.filter(isListed).map(asListed) : [];
  } catch (error) {
    console.error('Failed to load accounts', error);
    return [];
  }
}

const findActive = (accounts: StoredAccount[]) => accounts.find(({ id }) => id === activeId.read());
const getActiveAccount = (): StoredAccount => findActive(getAccounts()) ?? { ...EMPTY_ACCOUNT };

const readView = () => {
  const allAccounts = getAccounts();
  return { allAccounts, activeAccount: findActive(allAccounts) ?? EMPTY_ACCOUNT };
};
/** A snapshot for components, re-read from storage after each change. */
const view = createStore(readView());
const listeners = createEmitter('AccountManager listener error:', { allowDuplicates: true });
view.subscribe(() => listeners.emit());
const refreshView = (): void => view.set(readView());
if (typeof window !== 'undefined') {
  window.addEventListener('storage', ({ key }) => {
    if (key === LIST_KEY || key === ACTIVE_KEY || key === null) refreshView();
  });
}

const sameName = (one: string, other: string): boolean => one.toLowerCase() === other.toLowerCase();

const save = (accounts: StoredAccount[], failure: string): void => {
  if (!storedList.write(JSON.stringify(accounts))) console.error(failure, 'the browser refused to keep it');
};

function updateActiveAccount(changes: Partial<StoredAccount>): void {
  const accounts = getAccounts();
  const target = findActive(accounts) ?? accounts[0];
  if (!target) return;
  save(
    accounts.map((account) => (account === target ? { ...account, ...changes } : account)),
    'Storage quota exceeded or error saving active account:',
  );
  refreshView();
}

type NewAccount = Pick<StoredAccount, 'username' | 'name'> & Partial<Pick<StoredAccount, 'avatar' | 'bio' | 'category'>>;

/** Stores a local account without a session. It is not listed and does not become active. */
function addAccount({ name, username, avatar, bio, category }: NewAccount): { success: true } | { success: false; error: string } {
  const accounts = getAccounts();
  if (accounts.length >= MAX_ACCOUNTS) return { success: false, error: 'Maximum limit of 3 accounts reached' };
  const handle = bareHandle(username);
  const id = handle.toLowerCase().replace(/[^a-z0-9_]/g, '_');
  if (accounts.some((account) => account.id === id || sameName(account.username, handle))) {
    return { success: false, error: 'An account with this username already exists' };
  }
  const account: StoredAccount = {
    ...EMPTY_ACCOUNT,
    id,
    name: name.trim(),
    username: handle,
    avatar: avatar || LOGO_URL,
    bio: bio || 'KELUMI Creator',
    category: category || 'Creator',
    location: PROFILE_FIELDS.location.fallback,
    statusVibe: PROFILE_FIELDS.statusVibe.fallback,
  };
  save([...accounts, account], 'Could not save new account to localStorage:');
  refreshView();
  return { success: true };
}

export const accountManager = {
  getAccounts,
  getActiveAccount,

  switchAccount(id: string): void {
    clearSessionAuth();
    if (!getAccounts().some((account) => account.id === id)) return;
    if (!activeId.write(id)) console.error('Could not save active account id:', id);
    refreshView();
  },

  /** Clears the active account. The list is unchanged. */
  clearActiveSession(): void {
    clearSessionAuth();
    activeId.remove();
    refreshView();
  },

  /** Stores the account that has just signed in, and makes it active. */
  syncAuthenticatedAccount(record: StoredAccount): void {
    const accounts = getAccounts();
    const isSame = ({ id, username }: StoredAccount) => id === record.id || sameName(username, record.username);
    const index = Math.max(0, accounts.findIndex(isSame));
    const known = accounts.find(({ id }) => id === record.id);
    const next = accounts.filter((account) => !isSame(account));
    next.splice(index, 0, { ...known, ...record, isRealUser: true });
    save(next, 'Failed to store authenticated account:');
    // Even if the list could not be saved: the previous account must not stay active.
    activeId.write(record.id);
    refreshView();
  },

  addAccount,
  updateActiveAccount,
  subscribe: listeners.subscribe,
};

const { switchAccount, clearActiveSession } = accountManager;
const operations = { switchAccount, addAccount, updateActiveAccount, clearActiveSession };

/** The active account, whose id is empty if there is none, and all stored accounts. */
export function useActiveAccount() {
  return { ...useStore(view, (state) => state), ...operations };
}
