// Cached lookups of Custom Like identities for the feed cards. Saving and buying are in creatorInteractionService.ts.
import type { CreatorInteractionTheme } from '#/shared/interactionCatalog.ts';
import { currentUserId } from './accountScope.ts';
import { apiClient } from './api/apiClient.ts';
import { isNotFound, lookUp } from './api/lookUp.ts';
import { readData } from './api/readData.ts';
import { windowSignal } from './lib/index.ts';

/** A creator's Custom Like identity, which replaces the plain like on their posts. */
export interface CreatorInteractionSettings extends CreatorInteractionTheme {
  /** The id of a theme in the catalogue. */
  category: string;
  /** Paid for and not expired. */
  isActive: boolean;
}

export interface CreatorInteractionAccount {
  userId: string;
  settings: CreatorInteractionSettings;
  subscription: { status: string; expiresAt: number };
}

export interface LookupOptions {
  /** Bypasses the cache and any request in flight. */
  force?: boolean;
  /** Uses the shorter cache lifetime, for a post that has just become visible. */
  refreshWhenVisible?: boolean;
}

export const DEFAULT_INTERACTION: CreatorInteractionSettings = {
  category: 'football',
  label: 'Football',
  iconEmoji: '⚽',
  accentColor: '#35C759',
  actionLabel: 'Like',
  notificationTemplate: '{actor} liked your {target}.',
  isActive: false,
};

/** Emitted when a creator's identity was fetched or saved. */
export const creatorInteractionUpdated = windowSignal<{ userId: string; settings: CreatorInteractionSettings }>(
  'kelumi:creator-interaction-updated',
);

const CACHE_MS = 30_000;
const VISIBLE_CACHE_MS = 5_000;

/** Cached identities and in-flight lookups, by user id. */
class IdentityCache {
  readonly cached = new Map<string, { value: CreatorInteractionSettings; fetchedAt: number }>();
  readonly inFlight = new Map<string, Promise<CreatorInteractionSettings>>();

  fresh(id: string, { force, refreshWhenVisible }: LookupOptions): CreatorInteractionSettings | undefined {
    const entry = this.cached.get(id);
    const lifetime = refreshWhenVisible ? VISIBLE_CACHE_MS : CACHE_MS;
    return entry && !force && Date.now() - entry.fetchedAt < lifetime ? entry.value : undefined;
  }
}

const publicIdentities = new IdentityCache();
const ownIdentities = new IdentityCache();

function cacheAndEmit(userId: string, settings: CreatorInteractionSettings, ...caches: IdentityCache[]): void {
  for (const { cached } of caches) cached.set(userId, { value: settings, fetchedAt: Date.now() });
  creatorInteractionUpdated.send({ userId, settings });
}

export function cacheOwnIdentity(userId: string | undefined, settings: CreatorInteractionSettings): void {
  const id = (userId || currentUserId()).trim();
  if (id) cacheAndEmit(id, settings, publicIdentities, ownIdentities);
}

function lookUpPublic(id: string): Promise<CreatorInteractionSettings> {
  const { cached, inFlight } = publicIdentities;
  const lookup: Promise<CreatorInteractionSettings> = (async () => {
    // A forced lookup may replace this one while it is in flight. Its response is newer and wins.
    const isReplaced = () => inFlight.get(id) !== lookup;
    try {
      const path = `/api/creator-interaction/public/${encodeURIComponent(id)}`;
      const response = await lookUp<Pick<CreatorInteractionAccount, 'settings'>>(path, apiClient.getFresh);
      const { settings } = readData(response, 'Could not load creator interaction identity.');
      if (isReplaced()) return inFlight.get(id) ?? cached.get(id)?.value ?? settings;
      cacheAndEmit(id, settings, publicIdentities);
      return settings;
    } catch (error) {
      if (!isNotFound(error)) console.warn('[Custom Like] Public identity lookup failed.', id, error);
      const newer = isReplaced() && inFlight.get(id);
      const last = cached.get(id)?.value;
      return newer || (last?.isActive ? last : DEFAULT_INTERACTION);
    } finally {
      if (!isReplaced()) inFlight.delete(id);
    }
  })();
  inFlight.set(id, lookup);
  return lookup;
}

/** Never rejects: on failure, returns the cached identity if it is active, otherwise the default. */
export async function getPublic(userId: string | null | undefined, options: LookupOptions = {}): Promise<CreatorInteractionSettings> {
  const id = String(userId ?? '').trim();
  if (!id) return DEFAULT_INTERACTION;
  const inFlight = options.force ? undefined : publicIdentities.inFlight.get(id);
  return publicIdentities.fresh(id, options) ?? inFlight ?? lookUpPublic(id);
}

export async function getOwnAccount(): Promise<CreatorInteractionAccount> {
  const response = await lookUp<CreatorInteractionAccount>('/api/creator-interaction', apiClient.getFresh);
  return readData(response, 'Could not load creator interaction settings.');
}

async function lookUpOwn(id: string, options: LookupOptions, trustAsOwn: boolean): Promise<CreatorInteractionSettings> {
  try {
    const { userId, settings } = await getOwnAccount();
    if (trustAsOwn || userId.trim() === id) {
      cacheOwnIdentity(id, settings);
      return settings;
    }
  } catch (error) {
    if (!isNotFound(error)) console.warn('[Custom Like] Authenticated creator identity lookup failed; using public settings.', error);
  }
  return getPublic(id, options);
}

/** `trustAsOwn` means that the caller knows this creator is the signed-in user. Never rejects. */
export async function getForCreator(
  userId: string | null | undefined,
  options: LookupOptions = {},
  trustAsOwn = false,
): Promise<CreatorInteractionSettings> {
  const id = String(userId ?? '').trim();
  if (!id || (!trustAsOwn && id !== currentUserId())) return getPublic(id, options);
  const { inFlight } = ownIdentities;
  const existing = ownIdentities.fresh(id, options) ?? inFlight.get(id);
  if (existing) return existing;
  const lookup = lookUpOwn(id, options, trustAsOwn).finally(() => inFlight.delete(id));
  inFlight.set(id, lookup);
  return lookup;
}
