import type { CreatorInteractionTheme } from '#/shared/interactionCatalog.ts';
import type { WalletSummary } from '#/shared/wire/wallet.ts';
import { currentUserId } from './accountScope.ts';
import { apiClient } from './api/apiClient.ts';
import { isNotFound, lookUp } from './api/lookUp.ts';
import { readData } from './api/readData.ts';
import { windowSignal } from './lib/index.ts';
import { newPaymentReference } from './paymentReference.ts';

/** A creator's Custom Like identity: what stands in place of the plain like. */
export interface CreatorInteractionSettings extends CreatorInteractionTheme {
  /** A theme of the catalogue. */
  category: string;
  /** Paid for and in force. */
  isActive: boolean;
}

export interface CreatorInteractionAccount {
  userId: string;
  settings: CreatorInteractionSettings;
  subscription: { status: string; expiresAt: number };
}

export interface CreatorInteractionOrder {
  plan: 'weekly' | 'monthly';
  category?: string;
  /** The same for every retry of one payment. */
  clientReference?: string;
}

export interface LookupOptions {
  /** Past everything held here. */
  force?: boolean;
  /** Anew when the last look was more than a moment ago. */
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

/** Tells cards that a creator's identity was fetched or saved. */
export const creatorInteractionUpdated = windowSignal<{ userId: string; settings: CreatorInteractionSettings }>(
  'kelumi:creator-interaction-updated',
);

const LIFETIME = 30_000;
const VISIBLE_LIFETIME = 5_000;

/** Identities by user id, and the look-ups that are on their way. */
class Identities {
  readonly held = new Map<string, { value: CreatorInteractionSettings; fetchedAt: number }>();
  readonly running = new Map<string, Promise<CreatorInteractionSettings>>();

  fresh(id: string, { force, refreshWhenVisible }: LookupOptions): CreatorInteractionSettings | undefined {
    const entry = this.held.get(id);
    const lifetime = refreshWhenVisible ? VISIBLE_LIFETIME : LIFETIME;
    return entry && !force && Date.now() - entry.fetchedAt < lifetime ? entry.value : undefined;
  }
}

const publicIdentities = new Identities();
const ownIdentities = new Identities();

function hold(userId: string, settings: CreatorInteractionSettings, ...caches: Identities[]): void {
  for (const { held } of caches) held.set(userId, { value: settings, fetchedAt: Date.now() });
  creatorInteractionUpdated.send({ userId, settings });
}

function remember(userId: string | undefined, settings: CreatorInteractionSettings): void {
  const id = (userId || currentUserId()).trim();
  if (id) hold(id, settings, publicIdentities, ownIdentities);
}

function lookUpPublic(id: string): Promise<CreatorInteractionSettings> {
  const { held, running } = publicIdentities;
  const lookup: Promise<CreatorInteractionSettings> = (async () => {
    // A forced look-up may take this one's place meanwhile. Its answer is the newer one.
    const isReplaced = () => running.get(id) !== lookup;
    try {
      const path = `/api/creator-interaction/public/${encodeURIComponent(id)}`;
      const answer = await lookUp<Pick<CreatorInteractionAccount, 'settings'>>(path, apiClient.getFresh);
      const { settings } = readData(answer, 'Could not load creator interaction identity.');
      if (isReplaced()) return running.get(id) ?? held.get(id)?.value ?? settings;
      hold(id, settings, publicIdentities);
      return settings;
    } catch (error) {
      if (!isNotFound(error)) console.warn('[Custom Like] Public identity lookup failed.', id, error);
      const newer = isReplaced() && running.get(id);
      const last = held.get(id)?.value;
      return newer || (last?.isActive ? last : DEFAULT_INTERACTION);
    } finally {
      if (!isReplaced()) running.delete(id);
    }
  })();
  running.set(id, lookup);
  return lookup;
}

/** Never fails: without an answer it gives what was known, else the plain like. */
async function getPublic(userId: string | null | undefined, options: LookupOptions = {}): Promise<CreatorInteractionSettings> {
  const id = String(userId ?? '').trim();
  if (!id) return DEFAULT_INTERACTION;
  const running = options.force ? undefined : publicIdentities.running.get(id);
  return publicIdentities.fresh(id, options) ?? running ?? lookUpPublic(id);
}

async function get(): Promise<CreatorInteractionAccount> {
  const answer = await lookUp<CreatorInteractionAccount>('/api/creator-interaction', apiClient.getFresh);
  return readData(answer, 'Could not load creator interaction settings.');
}

async function lookUpOwn(id: string, options: LookupOptions, trustAsOwn: boolean): Promise<CreatorInteractionSettings> {
  try {
    const { userId, settings } = await get();
    if (trustAsOwn || userId.trim() === id) {
      remember(id, settings);
      return settings;
    }
  } catch (error) {
    if (!isNotFound(error)) console.warn('[Custom Like] Authenticated creator identity lookup failed; using public settings.', error);
  }
  return getPublic(id, options);
}

/** `trustAsOwn` says that the caller knows this creator to be the signed-in user. Never fails. */
async function getForCreator(
  userId: string | null | undefined,
  options: LookupOptions = {},
  trustAsOwn = false,
): Promise<CreatorInteractionSettings> {
  const id = String(userId ?? '').trim();
  if (!id || (!trustAsOwn && id !== currentUserId())) return getPublic(id, options);
  const { running } = ownIdentities;
  const known = ownIdentities.fresh(id, options) ?? running.get(id);
  if (known) return known;
  const lookup = lookUpOwn(id, options, trustAsOwn).finally(() => running.delete(id));
  running.set(id, lookup);
  return lookup;
}

async function refreshOwnPublic(userId?: string): Promise<CreatorInteractionSettings> {
  const id = (userId ?? (await get()).userId ?? '').trim();
  if (!id) throw new Error('Your signed-in account could not be identified. Please sign in again.');
  const settings = await getPublic(id, { force: true });
  // The default only means that the look-up failed.
  if (settings !== DEFAULT_INTERACTION) remember(id, settings);
  return settings;
}

async function save(category: string): Promise<Pick<CreatorInteractionAccount, 'userId' | 'settings'>> {
  const answer = await apiClient.post<CreatorInteractionAccount>('/api/creator-interaction/settings', { category });
  const saved = readData(answer, 'Could not save your interaction identity.');
  remember(saved.userId, saved.settings);
  return saved;
}

/** Buys the identity from the wallet. Once that is done, nothing that follows can fail the call. */
async function checkout({ plan, category, clientReference = newPaymentReference('cii_') }: CreatorInteractionOrder) {
  const order = { plan, category, clientReference };
  const answer = await apiClient.post<{ active: boolean; availableKobo: number }>('/api/creator-interaction/checkout', order);
  const bought = readData(answer, 'Could not complete wallet checkout.');

  const account = await get().catch(() => null);
  if (account?.settings) remember(account.userId, { ...account.settings, isActive: bought.active });
  if (bought.active && account?.userId) {
    await refreshOwnPublic(account.userId).catch((error) =>
      console.warn('[Custom Like] Could not refresh public identity after checkout.', error),
    );
  }
  return bought;
}

/** Custom Like identities: everybody's for the cards, and the signed-in creator's own. */
export const creatorInteractionService = {
  getPublic,
  getForCreator,
  refreshOwnPublic,
  get,
  save,
  checkout,
  verify: async (reference: string) =>
    readData(await apiClient.post('/api/creator-interaction/verify', { reference }), 'Payment could not be verified.'),
  getWalletBalance: async () => readData(await apiClient.get<WalletSummary>('/api/wallet/me'), 'Could not load Kelumi Wallet balance.'),
};
