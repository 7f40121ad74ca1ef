import { useEffect } from 'react';
import { currentUserId, identityKey } from '../accountScope.ts';
import { keepPerAccount } from '../accountStorage.ts';
import { apiClient } from '../api/apiClient.ts';
import { createStore, optimistic, storedText, useStore } from '../lib/index.ts';
import { retentionTracker } from '../retentionTracker.ts';
import { socialService } from '../socialService.ts';
import { type ActionType, actionNotices, dismissActionNotification, emitActionNotification } from './actionNotices.ts';

/** Normalised ids of accounts. */
export interface RelationshipState {
  following: string[];
  muted: string[];
  blocked: string[];
  blockedByOthers: string[];
}

type Kind = 'following' | 'muted' | 'blocked';

/** Ids and handles are compared in lower case and without "@". */
export const normalizeAccountId = (id: string | null | undefined): string => (id ?? '').toLowerCase().replace(/^@/, '').trim();

const KEY = 'kelumi_user_relationships_v1';
const stored = storedText(KEY);

function loadRelationships(): RelationshipState {
  let found: Partial<Record<keyof RelationshipState, unknown>> | null = null;
  try {
    found = JSON.parse(stored.read() || '{}');
  } catch (error) {
    console.error('Failed to load user relationships', error);
  }
  const idsOf = (list: unknown) => (Array.isArray(list) ? list.map((id) => normalizeAccountId(String(id ?? ''))).filter(Boolean) : []);
  return {
    following: idsOf(found?.following),
    muted: idsOf(found?.muted),
    blocked: idsOf(found?.blocked),
    blockedByOthers: idsOf(found?.blockedByOthers),
  };
}

const relationships = createStore(loadRelationships());

function persistRelationships(change: Partial<RelationshipState>): void {
  relationships.set(change);
  if (!stored.write(JSON.stringify(relationships.get()))) console.error('Failed to persist user relationships');
}

/** Follows changed here since the server was asked for them: its answer does not know of these yet. */
const changedFollows = new Set<string>();

const has = (kind: Kind, id: string): boolean => relationships.get()[kind].includes(id);

function put(kind: Kind, id: string, isIn: boolean): void {
  if (kind === 'following') changedFollows.add(id);
  const others = relationships.get()[kind].filter((other) => other !== id);
  persistRelationships({ [kind]: isIn ? [...others, id] : others });
}

const PAGE_SIZE = 100;
const RETRY_AFTER_MS = 30_000;

/** At a start or a switch the token is there before the identity, and until then the stored lists are somebody else's. */
const currentSession = (): string => (currentUserId() && apiClient.getToken() ? `${currentUserId()} ${apiClient.getToken()}` : '');

/** The session whose follows have been asked for. All cards share one reading. */
let hydratedSession = '';

async function hydrateFollowing(): Promise<void> {
  const session = currentSession();
  if (!session || session === hydratedSession) return;
  hydratedSession = session;
  try {
    const following = new Set<string>();
    for (let offset = 0, isFull = true; isFull; offset += PAGE_SIZE) {
      const page = await socialService.getMyFollowing(PAGE_SIZE, offset);
      if (session !== currentSession()) return;
      for (const { id } of page) following.add(normalizeAccountId(id));
      isFull = page.length >= PAGE_SIZE;
    }
    for (const id of changedFollows) {
      if (has('following', id)) following.add(id);
      else following.delete(id);
    }
    changedFollows.clear();
    following.delete('');
    persistRelationships({ following: [...following] });
  } catch (error) {
    console.warn('Could not hydrate authoritative social graph:', error);
    setTimeout(() => {
      if (hydratedSession === session) hydratedSession = '';
    }, RETRY_AFTER_MS);
  }
}

keepPerAccount([KEY], () => {
  if (currentSession() !== hydratedSession) {
    hydratedSession = '';
    changedFollows.clear();
  }
  relationships.set(loadRelationships());
  hydrateFollowing();
});

interface Deed {
  /** Names the request as well as the notice. */
  type: Exclude<ActionType, 'bookmark' | 'unbookmark'>;
  title: string;
  /** Goes before the person's name. */
  says: string;
}

const DEEDS: Record<Kind, { on: Deed; off: Deed }> = {
  following: {
    on: { type: 'follow', title: 'Following Account', says: 'You are now following ' },
    off: { type: 'unfollow', title: 'Unfollowed Account', says: 'You have unfollowed ' },
  },
  muted: {
    on: { type: 'mute', title: 'Account Muted', says: 'Muted posts from ' },
    off: { type: 'unmute', title: 'Account Unmuted', says: 'Unmuted posts from ' },
  },
  blocked: {
    on: { type: 'block', title: 'Account Blocked', says: 'You have blocked ' },
    off: { type: 'unblock', title: 'Account Unblocked', says: 'You have unblocked ' },
  },
};

/** Tells the server, again and again while the user changes their mind. `server` keeps what it holds by now. */
async function settle(kind: Kind, id: string, server: { isIn: boolean }): Promise<void> {
  const asker = identityKey();
  while (asker === identityKey() && server.isIn !== has(kind, id)) {
    const isIn = !server.isIn;
    const { type } = DEEDS[kind][isIn ? 'on' : 'off'];
    try {
      await socialService[type](id);
    } catch (error) {
      if (asker !== identityKey()) return;
      throw error;
    }
    server.isIn = isIn;
    if (type === 'follow' || type === 'unfollow')
      retentionTracker.event({ event: type, entityId: id, creatorId: id }).catch(() => undefined);
  }
}

/** Changes that are on their way. They take later ones to the same account along, so that all arrive in order. */
const settling = new Set<string>();

function change(kind: Kind, isIn: boolean, account: string, name = account, failure?: string): void {
  const id = normalizeAccountId(account);
  if (!id || has(kind, id) === isIn) return;
  const { type, title, says } = DEEDS[kind][isIn ? 'on' : 'off'];
  const wasFollowed = has('following', id);
  const apply = () => {
    put(kind, id, isIn);
    if (kind === 'blocked' && isIn && wasFollowed) put('following', id, false);
  };

  const key = `${identityKey()} ${kind} ${id}`;
  if (!apiClient.getToken() || settling.has(key)) apply();
  else {
    const server = { isIn: !isIn };
    settling.add(key);
    optimistic({
      apply,
      send: () => settle(kind, id, server),
      failure: failure ?? `Could not ${type} this account.`,
      undo() {
        put(kind, id, server.isIn);
        if (kind === 'blocked' && !server.isIn && wasFollowed) put('following', id, true);
        // It still says that this was done.
        if (actionNotices.get().current?.accountHandle === id) dismissActionNotification();
      },
    }).finally(() => settling.delete(key));
  }

  emitActionNotification({ type, title, message: `${says}${name}.`, accountName: name, accountHandle: id });
}

type Id = string | null | undefined;

/** What screens ask of every account. An empty id belongs to nobody and is let through. */
const questionsTo = ({ following, muted, blocked, blockedByOthers }: RelationshipState) => {
  const isIn = (id: Id, ...lists: string[][]) => lists.some((list) => list.includes(normalizeAccountId(id)));
  return {
    isFollowing: (id: Id): boolean => isIn(id, following),
    isMuted: (id: Id): boolean => isIn(id, muted),
    isBlocked: (id: Id): boolean => isIn(id, blocked),
    isMutuallyBlocked: (id: Id): boolean => isIn(id, blocked, blockedByOthers),
    canShowInFeed: (id: Id): boolean => !id || !isIn(id, muted, blocked, blockedByOthers),
    canAccessProfileContent: (id: Id): boolean => !id || !isIn(id, blocked, blockedByOthers),
  };
};

type Operation = (id: string, displayName?: string) => void;
const to =
  (kind: Kind, isIn: boolean): Operation =>
  (id, displayName) =>
    change(kind, isIn, id, displayName);

/** What the user does to accounts. It shows at once; what the server refuses is taken back and said. */
const operations = {
  follow: to('following', true),
  unfollow: to('following', false),
  mute: to('muted', true),
  unmute: to('muted', false),
  block: to('blocked', true),
  unblock: to('blocked', false),
  /** True when the account is followed now. `failure` is said when it fails without the server's words. */
  toggleFollow(id: string, displayName?: string, failure?: string): boolean {
    const isIn = !has('following', normalizeAccountId(id));
    change('following', isIn, id, displayName, failure);
    return isIn;
  },
};

const ask = (question: keyof ReturnType<typeof questionsTo>) => (id: Id) => questionsTo(relationships.get())[question](id);

/** The user's own follows, mutes and blocks. */
export const relationshipStore = {
  getState: relationships.get,
  isFollowing: ask('isFollowing'),
  isMuted: ask('isMuted'),
  isBlocked: ask('isBlocked'),
  isMutuallyBlocked: ask('isMutuallyBlocked'),
  canShowInFeed: ask('canShowInFeed'),
  canAccessProfileContent: ask('canAccessProfileContent'),
  ...operations,
};

function useHydration(): void {
  useEffect(() => void hydrateFollowing(), []);
}

/** Draws anew at every change of any account; who only shows one follow takes `useIsFollowing`. */
export function useRelationships() {
  useHydration();
  const state = useStore(relationships, (current) => current);
  return { relationships: state, ...questionsTo(state), ...operations };
}

export function useIsFollowing(id: string): boolean {
  useHydration();
  return useStore(relationships, ({ following }) => following.includes(normalizeAccountId(id)));
}
