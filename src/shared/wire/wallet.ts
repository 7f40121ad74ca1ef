// Wire types for the wallet. Fields named "...Kobo" are whole kobo, "...Naira" are naira.

export interface WalletPinStatus {
  userId: string;
  hasPin: boolean;
  hasRecoveryCode: boolean;
  isLocked: boolean;
  remainingLockSeconds: number;
  failedAttempts: number;
  authVersion: number;
}

export interface SetupPinResult {
  configured: boolean;
  /** Shown to the user once: the server keeps only its hash. */
  recoveryCode: string;
  walletAuthToken?: string;
  expiresInSeconds?: number;
  message: string;
}

export interface AuthorizePinResult {
  authorized: boolean;
  walletAuthToken: string;
  expiresInSeconds?: number;
  message: string;
}

export interface RecoverCodeResult {
  recovered: boolean;
  newRecoveryCode: string;
  walletAuthToken?: string;
  message: string;
}

export interface PinRecoveryRequestResult {
  challengeSent: boolean;
  channel: 'email' | 'sms';
  targetMasked: string;
  expiresInSeconds: number;
  message: string;
}

export type LedgerStatus = 'pending' | 'successful' | 'failed' | 'reversed';

/** "failed" after a declined card, "abandoned" when nobody has paid for long. */
export type UnpaidOutcome = 'failed' | 'abandoned';

export interface WalletPerson {
  id: string;
  username: string;
  name: string;
  avatar: string;
}

export interface LedgerTransaction {
  id: string;
  reference: string;
  /** Such as "tip" or "deposit". A tip has the same type for sender and recipient. */
  type: string;
  /** "in" when the viewer received the money. */
  direction: 'in' | 'out';
  /** Who sent or received the money. Null for deposits, and when the account no longer exists. */
  person: WalletPerson | null;
  /** This and the next two fields are in naira, and positive in both directions. */
  amount: number;
  netAmount: number;
  platformFee: number;
  status: LedgerStatus;
  /** Why a pending deposit has probably ended without money. If money still arrives, it is credited. */
  unpaid?: UnpaidOutcome;
  /** ISO 8601 in UTC. */
  date: string;
  narration: string | null;
}

export interface WalletSummary {
  userId: string;
  availableKobo: number;
  lockedKobo: number;
  availableNaira: number;
  /** All tips ever received, net of fees. */
  tipsReceivedKobo: number;
  currency: 'NGN';
  recentTransactions: LedgerTransaction[];
}

export interface TipRequest {
  creatorId: string;
  amountNaira: number;
  narration?: string;
  /** The same for every retry of one tip, so that it moves money once. */
  clientReference?: string;
  pin?: string;
  walletAuthToken?: string;
  commentId?: string;
}

export interface TipResult {
  transferred: boolean;
  reference: string;
  grossAmountNaira: number;
  netCreatorNaira: number;
  platformCommissionNaira: number;
  commissionRatePercent: number;
  amountNaira: number;
  /** Missing when the money moved but the new balance could not be read. */
  newAvailableNaira?: number;
  walletAuthToken?: string;
}

export type PaymentProvider = 'paystack' | 'flutterwave';

export interface FundingRequest {
  amountNaira: number;
  provider?: PaymentProvider;
  clientReference?: string;
}

export interface FundingInitialization {
  initialized: boolean;
  reference: string;
  amountNaira: number;
  currency: 'NGN';
  provider: PaymentProvider;
  authorizationUrl: string;
  accessCode: string | null;
}

export interface FundingReconciliation {
  checked: number;
  verified: number;
  stillPending: number;
}
