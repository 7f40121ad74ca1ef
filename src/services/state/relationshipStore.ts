import { useEffect } from 'react';
import { bareHandle } from '#/shared/handle.ts';
import { currentUserId, identityKey } from '../accountScope.ts';
import { keepPerAccount } from '../accountStorage.ts';
import { apiClient } from '../api/apiClient.ts';
import { createStore, optimistic, storedText, useStore } from '../lib/index.ts';
import { retentionTracker } from '../retentionTracker.ts';
import { getMyFollowing, getRelationship, relationshipRequests } from '../socialRequests.ts';
import { type ActionType, actionNotices, dismissActionNotification, emitActionNotification } from './actionNotices.ts';
import { requireAccount } from './onboarding.ts';

/** Lists of normalised account ids. */
export interface RelationshipState {
  following: string[];
  muted: string[];
  blocked: string[];
  blockedByOthers: string[];
}

type Kind = 'following' | 'muted' | 'blocked';

/** Ids and handles are compared in lower case and without "@". */
export const normalizeAccountId = (id: string | null | undefined): string => bareHandle(id).toLowerCase();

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

/** Follows toggled since the list was requested, which the server's response may not include yet. */
const changedFollows = new Set<string>();

const has = (kind: Kind, id: string): boolean => relationships.get()[kind].includes(id);

function setMembership(kind: Kind, id: string, isIn: boolean): void {
  if (kind === 'following') changedFollows.add(id);
  const others = relationships.get()[kind].filter((other) => other !== id);
  persistRelationships({ [kind]: isIn ? [...others, id] : others });
}

const PAGE_SIZE = 100;
const RETRY_AFTER_MS = 30_000;

/** Empty until both are set: during start-up or a switch the token arrives first, while the stored lists still belong to another user. */
const currentSession = (): string => (currentUserId() && apiClient.getToken() ? `${currentUserId()} ${apiClient.getToken()}` : '');

/** The session whose follows have been requested, so that all cards share one load. */
let hydratedSession = '';

async function hydrateFollowing(): Promise<void> {
  const session = currentSession();
  if (!session || session === hydratedSession) return;
  hydratedSession = session;
  try {
    const following = new Set<string>();
    for (let offset = 0, isFull = true; isFull; offset += PAGE_SIZE) {
      const page = await getMyFollowing(PAGE_SIZE, offset);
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

interface RelationshipAction {
  /** Selects both the request and the toast. */
  type: Exclude<ActionType, 'bookmark' | 'unbookmark'>;
  title: string;
  /** The message up to the account's name. */
  messagePrefix: string;
}

const ACTIONS: Record<Kind, { on: RelationshipAction; off: RelationshipAction }> = {
  following: {
    on: { type: 'follow', title: 'Following Account', messagePrefix: 'You are now following ' },
    off: { type: 'unfollow', title: 'Unfollowed Account', messagePrefix: 'You have unfollowed ' },
  },
  muted: {
    on: { type: 'mute', title: 'Account Muted', messagePrefix: 'Muted posts from ' },
    off: { type: 'unmute', title: 'Account Unmuted', messagePrefix: 'Unmuted posts from ' },
  },
  blocked: {
    on: { type: 'block', title: 'Account Blocked', messagePrefix: 'You have blocked ' },
    off: { type: 'unblock', title: 'Account Unblocked', messagePrefix: 'You have unblocked ' },
  },
};

/** Sends requests until the server matches the local state, which may change meanwhile. `server` tracks the confirmed value. */
async function syncToServer(kind: Kind, id: string, server: { isIn: boolean }): Promise<void> {
  const requestedBy = identityKey();
  while (requestedBy === identityKey() && server.isIn !== has(kind, id)) {
    const isIn = !server.isIn;
    const { type } = ACTIONS[kind][isIn ? 'on' : 'off'];
    try {
      await relationshipRequests[type](id);
    } catch (error) {
      if (requestedBy !== identityKey()) return;
      throw error;
    }
    server.isIn = isIn;
    if (type === 'follow' || type === 'unfollow')
      retentionTracker.event({ event: type, entityId: id, creatorId: id }).catch(() => undefined);
  }
}

/** Changes in flight. A later toggle of the same relationship joins the running sync, so requests stay in order. */
const syncing = new Map<string, Promise<boolean>>();

/** Resolves when no follow or unfollow of the account is in flight. */
export const followSettled = async (account: string): Promise<unknown> =>
  syncing.get(`${identityKey()} following ${normalizeAccountId(account)}`);

async function change(kind: Kind, isIn: boolean, account: string, name = account, failure?: string): Promise<boolean> {
  const id = normalizeAccountId(account);
  const { type, title, messagePrefix } = ACTIONS[kind][isIn ? 'on' : 'off'];
  if (!id || !requireAccount(`Sign in to ${type} people.`)) return false;
  const requestedBy = identityKey();
  const key = `${requestedBy} ${kind} ${id}`;
  const isConfirmed = async () => {
    await syncing.get(key);
    return requestedBy === identityKey() && has(kind, id) === isIn;
  };
  if (has(kind, id) === isIn) return isConfirmed();

  const wasFollowed = has('following', id);
  const apply = () => {
    setMembership(kind, id, isIn);
    if (kind === 'blocked' && isIn && wasFollowed) setMembership('following', id, false);
  };
  if (syncing.has(key)) apply();
  else {
    const server = { isIn: !isIn };
    const sync = optimistic({
      apply,
      send: () => syncToServer(kind, id, server),
      failure: failure ?? `Could not ${type} this account.`,
      subject: kind === 'following' ? 'follow' : undefined,
      undo() {
        setMembership(kind, id, server.isIn);
        if (kind === 'blocked' && !server.isIn && wasFollowed) setMembership('following', id, true);
        // Remove the success toast if it is still showing.
        if (actionNotices.get().current?.accountHandle === id) dismissActionNotification();
      },
    }).finally(() => syncing.delete(key));
    syncing.set(key, sync);
  }

  const announce = () => emitActionNotification({ type, title, message: `${messagePrefix}${name}.`, accountName: name, accountHandle: id });
  // Users rely on mutes and blocks for their safety, so those are announced only once the server has them.
  if (kind === 'following') announce();
  const confirmed = await isConfirmed();
  if (confirmed && kind !== 'following') announce();
  return confirmed;
}

/** Adopts the server's view of one account, which may have changed on another device. A change made here meanwhile wins. */
export async function refreshRelationship(account: string): Promise<void> {
  const id = normalizeAccountId(account);
  const session = currentSession();
  if (!id || !session) return;
  const settled = (kind: Kind) => (syncing.has(`${identityKey()} ${kind} ${id}`) ? undefined : has(kind, id));
  const before = (Object.keys(ACTIONS) as Kind[]).map((kind) => [kind, settled(kind)] as const);
  const status = await getRelationship(id).catch(() => null);
  if (!status || session !== currentSession()) return;
  for (const [kind, wasIn] of before) {
    if (wasIn === !status[kind] && settled(kind) === wasIn) setMembership(kind, id, status[kind]);
  }
}

type Id = string | null | undefined;

/** Predicates over the lists. An empty id is never muted or blocked. */
const predicatesFor = ({ following, muted, blocked, blockedByOthers }: RelationshipState) => {
  const isIn = (id: Id, ...lists: string[][]) => lists.some((list) => list.includes(normalizeAccountId(id)));
  return {
    isFollowing: (id: Id): boolean => isIn(id, following),
    isMuted: (id: Id): boolean => isIn(id, muted),
    isBlocked: (id: Id): boolean => isIn(id, blocked),
    isMutuallyBlocked: (id: Id): boolean => isIn(id, blocked, blockedByOthers),
    canShowInFeed: (id: Id): boolean => !id || !isIn(id, muted, blocked, blockedByOthers),
  };
};

type Operation = (id: string, displayName?: string) => Promise<boolean>;
const operation =
  (kind: Kind, isIn: boolean): Operation =>
  (id, displayName) =>
    change(kind, isIn, id, displayName);

/**
 * Applied optimistically. Each resolves to true once the server has the change; a failed request rolls it back and shows a
 * toast.
 */
const operations = {
  mute: operation('muted', true),
  unmute: operation('muted', false),
  block: operation('blocked', true),
  unblock: operation('blocked', false),
  /** Returns whether the account is now followed. `failure` is the error text if the server sends none. */
  toggleFollow(id: string, displayName?: string, failure?: string): boolean {
    const isFollowed = () => has('following', normalizeAccountId(id));
    change('following', !isFollowed(), id, displayName, failure);
    return isFollowed();
  },
};

const predicate = (name: keyof ReturnType<typeof predicatesFor>) => (id: Id) => predicatesFor(relationships.get())[name](id);

/** The user's own follows, mutes and blocks. */
export const relationshipStore = {
  isFollowing: predicate('isFollowing'),
  canShowInFeed: predicate('canShowInFeed'),
  ...operations,
};

function useHydration(): void {
  useEffect(() => void hydrateFollowing(), []);
}

/** Re-renders on any relationship change. Use `useIsFollowing` to show a single follow state. */
export function useRelationships() {
  useHydration();
  const state = useStore(relationships, (current) => current);
  return { relationships: state, ...predicatesFor(state), ...operations };
}

export function useIsFollowing(id: string): boolean {
  useHydration();
  return useStore(relationships, ({ following }) => following.includes(normalizeAccountId(id)));
}
