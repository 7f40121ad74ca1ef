import type { WalletSummary } from '#/shared/wire/wallet.ts';
import { apiClient } from './api/apiClient.ts';
import { readData } from './api/readData.ts';

/** Separate from `walletService` so that the first screen loads only this call. */
export const getWalletMe = async (): Promise<WalletSummary> =>
  readData(await apiClient.get<WalletSummary>('/api/wallet/me'), 'Failed to fetch wallet information.');
