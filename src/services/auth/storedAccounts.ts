// The accounts that this device remembers, for the switcher and for times without a connection. Their session tokens are
// the auth service's.

import { isOldMoodBio } from '#/shared/legendBio.ts';
import { createStore, storedText, useStore } from '../lib/index.ts';
import { walletService } from '../walletService.ts';
import { createListeners } from './listeners.ts';
import { bareHandle, buildLegendBio, DEFAULT_PICTURE, type StoredAccount } from './userRecord.ts';

const MOST_CREATED = 3;

const LIST_KEY = 'kelumi_user_accounts_v1';
const ACTIVE_KEY = 'kelumi_active_account_id_v1';
const storedList = storedText(LIST_KEY);
const activeId = storedText(ACTIVE_KEY);
/** Handles of accounts that once came with the app and belong to nobody. */
const reserved = (import.meta.env.VITE_RESERVED_HANDLES || 'kelumi,kelumi_creator').toLowerCase().split(',').filter(Boolean);

const NOBODY: StoredAccount = {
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
  hasActiveStatus: false,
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
    ...NOBODY,
    ...entry,
    name: text(entry.name),
    username: text(entry.username),
    avatar: text(entry.avatar),
    category: text(entry.category),
    bio: isOldMoodBio(bio) ? buildLegendBio() : bio,
    postsCount: Number(entry.postsCount) || 0,
    followersCount: entry.followersCount ?? '0',
    followingCount: entry.followingCount ?? '0',
    hasActiveStatus: entry.hasActiveStatus === true,
    bannerUrl: entry.bannerUrl || undefined,
    videoAvatarUrl: entry.videoAvatarUrl || undefined,
    headerVideoUrl: entry.headerVideoUrl || undefined,
    audioIntroUrl: entry.audioIntroUrl || undefined,
    audioIntroDuration: typeof entry.audioIntroDuration === 'number' ? entry.audioIntroDuration : undefined,
    themePreset: entry.themePreset || 'default',
    buttonStyle: entry.buttonStyle || 'solid',
    subscriptionTier: entry.subscriptionTier || 'free',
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
const getActiveAccount = (): StoredAccount => findActive(getAccounts()) ?? { ...NOBODY };

const readView = () => {
  const allAccounts = getAccounts();
  return { allAccounts, activeAccount: findActive(allAccounts) ?? NOBODY };
};
/** What is drawn. Read anew after each change. */
const view = createStore(readView());
const listeners = createListeners('AccountManager listener error:');
view.subscribe(listeners.tell);
const tell = (): void => view.set(readView());
if (typeof window !== 'undefined') {
  window.addEventListener('storage', ({ key }) => {
    if (key === LIST_KEY || key === ACTIVE_KEY || key === null) tell();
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
  tell();
}

type NewAccount = Pick<StoredAccount, 'username' | 'name'> & Partial<Pick<StoredAccount, 'avatar' | 'bio' | 'category'>>;

/** Notes an account that nobody has signed in to. It is not listed, and does not take the place of the active one. */
function addAccount({ name, username, avatar, bio, category }: NewAccount): { success: true } | { success: false; error: string } {
  const accounts = getAccounts();
  if (accounts.length >= MOST_CREATED) return { success: false, error: 'Maximum limit of 3 accounts reached' };
  const handle = `@${bareHandle(username.trim())}`;
  const id = bareHandle(handle)
    .toLowerCase()
    .replace(/[^a-z0-9_]/g, '_');
  if (accounts.some((account) => account.id === id || sameName(account.username, handle))) {
    return { success: false, error: 'An account with this username already exists' };
  }
  const account: StoredAccount = {
    ...NOBODY,
    id,
    name: name.trim(),
    username: handle,
    avatar: avatar || DEFAULT_PICTURE,
    bio: bio || 'KELUMI Creator',
    category: category || 'Creator',
    location: 'Lagos, Nigeria',
    statusVibe: 'Just joined...',
  };
  save([...accounts, account], 'Could not save new account to localStorage:');
  tell();
  return { success: true };
}

export const accountManager = {
  getAccounts,
  getActiveAccount,

  switchAccount(id: string): void {
    walletService.clearSessionAuth();
    if (!getAccounts().some((account) => account.id === id)) return;
    if (!activeId.write(id)) console.error('Could not save active account id:', id);
    tell();
  },

  /** Nobody is active any more. The accounts stay in the list. */
  clearActiveSession(): void {
    walletService.clearSessionAuth();
    activeId.remove();
    tell();
  },

  /** Remembers who has just signed in, and makes them the active account. */
  syncAuthenticatedAccount(record: StoredAccount): void {
    const accounts = getAccounts();
    const isSame = ({ id, username }: StoredAccount) => id === record.id || sameName(username, record.username);
    const place = Math.max(0, accounts.findIndex(isSame));
    const known = accounts.find(({ id }) => id === record.id);
    save(
      accounts.filter((account) => !isSame(account)).toSpliced(place, 0, { ...known, ...record, isRealUser: true }),
      'Failed to store authenticated account:',
    );
    // Also when the list did not fit: nobody may go on under the account before.
    activeId.write(record.id);
    tell();
  },

  addAccount,
  updateActiveAccount,

  setHasActiveStatus: (hasActiveStatus: boolean, statusVibe?: string): void =>
    updateActiveAccount({ hasActiveStatus, ...(statusVibe && { statusVibe }) }),

  subscribe: listeners.subscribe,
};

const { switchAccount, clearActiveSession, setHasActiveStatus } = accountManager;
const operations = { switchAccount, addAccount, updateActiveAccount, setHasActiveStatus, clearActiveSession };

/** The account in use, with an empty id when there is none, and all that the device remembers. */
export function useActiveAccount() {
  return { ...useStore(view, (state) => state), ...operations };
}
