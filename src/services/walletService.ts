import type {
  AuthorizePinResult,
  FundingInitialization,
  FundingReconciliation,
  FundingRequest,
  RecoverCodeResult,
  SetupPinResult,
  TipRequest,
  TipResult,
  WalletPinStatus,
  WalletSummary,
} from '#/shared/wire/wallet.ts';
import { onAccountChange } from './accountScope.ts';
import { apiClient, type Envelope } from './api/apiClient.ts';
import { readData } from './api/readData.ts';
import { latestOnly } from './lib/index.ts';

/** Lets somebody who gave the PIN tip again without it. Held in memory only, and only while the page is in view. */
let activeWalletAuthToken: string | null = null;
const holds = latestOnly();

function clearSessionAuth(): void {
  activeWalletAuthToken = null;
  // A token that is still on its way must not undo this.
  holds.start();
}

onAccountChange(clearSessionAuth);
if (typeof window !== 'undefined') {
  document.addEventListener('visibilitychange', () => {
    if (document.visibilityState === 'hidden') clearSessionAuth();
  });
  window.addEventListener('pagehide', clearSessionAuth);
}

async function keepingToken<Result extends { walletAuthToken?: string }>(
  request: Promise<Envelope<Result>>,
  failure: string,
): Promise<Result> {
  const mayHold = holds.join();
  const result = readData(await request, failure);
  if (result.walletAuthToken && mayHold()) activeWalletAuthToken = result.walletAuthToken;
  return result;
}

/** The client's only road to the wallet. Failures throw with the server's `code` and `attemptsRemaining`. */
export const walletService = {
  getSessionAuthToken: (): string | null => activeWalletAuthToken,
  hasActiveSessionAuth: (): boolean => activeWalletAuthToken !== null,
  clearSessionAuth,

  getPinStatus: async () => readData(await apiClient.get<WalletPinStatus>('/api/wallet/pin/status'), 'Failed to check wallet PIN status.'),

  /** The present PIN is needed to change it. */
  setupPin: (pin: string, confirmPin: string, currentPin?: string) =>
    keepingToken(apiClient.post<SetupPinResult>('/api/wallet/pin/setup', { pin, confirmPin, currentPin }), 'Failed to setup wallet PIN.'),

  authorizeSession: (pin: string) =>
    keepingToken(apiClient.post<AuthorizePinResult>('/api/wallet/pin/authorize', { pin }), 'Invalid wallet PIN.'),

  /** Never fails: the token is gone from here, and soon runs out by itself. */
  async deauthorizeSession(): Promise<void> {
    clearSessionAuth();
    await apiClient.post('/api/wallet/pin/deauthorize', {}).catch(() => undefined);
  },

  recoverWithInAppCode: (recoveryCode: string, newPin: string, confirmNewPin: string) =>
    keepingToken(
      apiClient.post<RecoverCodeResult>('/api/wallet/pin/recovery/use-code', { recoveryCode, newPin, confirmNewPin }),
      'Failed to recover PIN with code.',
    ),

  /** Without a token, given or held, the server asks for the PIN. */
  sendTip: (request: TipRequest) =>
    keepingToken(
      apiClient.post<TipResult>('/api/wallet/tip', {
        ...request,
        walletAuthToken: request.walletAuthToken || activeWalletAuthToken || undefined,
      }),
      'Failed to send tip.',
    ),

  getWalletMe: async () => readData(await apiClient.get<WalletSummary>('/api/wallet/me'), 'Failed to fetch wallet information.'),

  initializeFunding: async (request: FundingRequest) =>
    readData(await apiClient.post<FundingInitialization>('/api/wallet/fund/initialize', request), 'Failed to initialize wallet funding.'),

  reconcilePendingFunding: async () =>
    readData(await apiClient.post<FundingReconciliation>('/api/wallet/fund/reconcile', {}), 'Failed to check pending wallet payments.'),

  withdraw: async (request: Record<string, unknown>) =>
    readData(await apiClient.post('/api/wallet/withdraw', request), 'Failed to process payout.'),
};
