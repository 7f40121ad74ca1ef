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
} from '#/shared/wire/wallet.ts';
import { apiClient, type Envelope } from './api/apiClient.ts';
import { readData } from './api/readData.ts';
import { clearSessionAuth, getSessionAuthToken, keepSessionAuth } from './walletSession.ts';
import { getWalletMe } from './walletSummary.ts';

const readAndKeepToken = <Result extends { walletAuthToken?: string }>(request: Promise<Envelope<Result>>, failure: string) =>
  keepSessionAuth(request.then((response) => readData(response, failure)));

/** The wallet API. Failures throw with the server's `code` and `attemptsRemaining`. */
export const walletService = {
  getSessionAuthToken,
  hasActiveSessionAuth: (): boolean => getSessionAuthToken() !== null,
  clearSessionAuth,

  getPinStatus: async () => readData(await apiClient.get<WalletPinStatus>('/api/wallet/pin/status'), 'Failed to check wallet PIN status.'),

  /** `currentPin` is required to change an existing PIN. */
  setupPin: (pin: string, confirmPin: string, currentPin?: string) =>
    readAndKeepToken(
      apiClient.post<SetupPinResult>('/api/wallet/pin/setup', { pin, confirmPin, currentPin }),
      'Failed to setup wallet PIN.',
    ),

  authorizeSession: (pin: string) =>
    readAndKeepToken(apiClient.post<AuthorizePinResult>('/api/wallet/pin/authorize', { pin }), 'Invalid wallet PIN.'),

  /** Never rejects: the token is cleared locally either way, and soon expires on the server. */
  async deauthorizeSession(): Promise<void> {
    clearSessionAuth();
    await apiClient.post('/api/wallet/pin/deauthorize', {}).catch(() => undefined);
  },

  recoverWithInAppCode: (recoveryCode: string, newPin: string, confirmNewPin: string) =>
    readAndKeepToken(
      apiClient.post<RecoverCodeResult>('/api/wallet/pin/recovery/use-code', { recoveryCode, newPin, confirmNewPin }),
      'Failed to recover PIN with code.',
    ),

  /** Uses the given token or the stored one. With neither, the server requires the PIN. */
  sendTip: (request: TipRequest) =>
    readAndKeepToken(
      apiClient.post<TipResult>('/api/wallet/tip', {
        ...request,
        walletAuthToken: request.walletAuthToken || getSessionAuthToken() || undefined,
      }),
      'Failed to send tip.',
    ),

  getWalletMe,

  initializeFunding: async (request: FundingRequest) =>
    readData(await apiClient.post<FundingInitialization>('/api/wallet/fund/initialize', request), 'Failed to initialize wallet funding.'),

  reconcilePendingFunding: async () =>
    readData(await apiClient.post<FundingReconciliation>('/api/wallet/fund/reconcile', {}), 'Failed to check pending wallet payments.'),

  withdraw: async (request: Record<string, unknown>) =>
    readData(await apiClient.post('/api/wallet/withdraw', request), 'Failed to process payout.'),
};
