import type { WalletSummary } from '#/shared/wire/wallet.ts';
import { apiClient } from './api/apiClient.ts';
import { readData } from './api/readData.ts';
import {
  type CreatorInteractionAccount,
  type CreatorInteractionSettings,
  cacheOwnIdentity,
  DEFAULT_INTERACTION,
  getForCreator,
  getOwnAccount,
  getPublic,
} from './creatorIdentities.ts';
import { newPaymentReference } from './paymentReference.ts';

export interface CreatorInteractionOrder {
  plan: 'weekly' | 'monthly';
  category?: string;
  /** Idempotency key: the same for every retry of one payment. */
  clientReference?: string;
}

async function refreshOwnPublic(userId?: string): Promise<CreatorInteractionSettings> {
  const id = (userId ?? (await getOwnAccount()).userId ?? '').trim();
  if (!id) throw new Error('Your signed-in account could not be identified. Please sign in again.');
  const settings = await getPublic(id, { force: true });
  // The default is only returned when the lookup failed.
  if (settings !== DEFAULT_INTERACTION) cacheOwnIdentity(id, settings);
  return settings;
}

async function save(category: string): Promise<Pick<CreatorInteractionAccount, 'userId' | 'settings'>> {
  const response = await apiClient.post<CreatorInteractionAccount>('/api/creator-interaction/settings', { category });
  const saved = readData(response, 'Could not save your interaction identity.');
  cacheOwnIdentity(saved.userId, saved.settings);
  return saved;
}

/** Buys the identity with wallet funds. Once the payment has succeeded, a failed refresh does not fail the call. */
async function checkout({ plan, category, clientReference = newPaymentReference('cii_') }: CreatorInteractionOrder) {
  const order = { plan, category, clientReference };
  const response = await apiClient.post<{ active: boolean; availableKobo: number }>('/api/creator-interaction/checkout', order);
  const bought = readData(response, 'Could not complete wallet checkout.');

  const account = await getOwnAccount().catch(() => null);
  if (account?.settings) cacheOwnIdentity(account.userId, { ...account.settings, isActive: bought.active });
  if (bought.active && account?.userId) {
    await refreshOwnPublic(account.userId).catch((error) =>
      console.warn('[Custom Like] Could not refresh public identity after checkout.', error),
    );
  }
  return bought;
}

/** Custom Like identities: the public ones for the cards, and the signed-in creator's own. */
export const creatorInteractionService = {
  getPublic,
  getForCreator,
  refreshOwnPublic,
  get: getOwnAccount,
  save,
  checkout,
  verify: async (reference: string) =>
    readData(await apiClient.post('/api/creator-interaction/verify', { reference }), 'Payment could not be verified.'),
  getWalletBalance: async () => readData(await apiClient.get<WalletSummary>('/api/wallet/me'), 'Could not load Kelumi Wallet balance.'),
};
