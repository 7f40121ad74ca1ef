/*
 * Maps the wallet paths under /api/wallet to their handlers: PIN setup and recovery, the summary,
 * tips, funding and reconciliation. Most of the POST handlers are wrapped with an error code and
 * message of their own. The options apply to the table as a whole and name tokenSecret as the step
 * before the handlers, which throws when JWT_SECRET is not set. Withdrawals and the virtual
 * account are answered here, without reading or changing wallet data.
 */
import { defineMemberRoutes, type MemberCall } from '../memberRoutes.ts';
import { HttpError } from '../router.ts';
import { successResponse } from '../utils.ts';
import { withErrorCode } from '../withErrorCode.ts';
import { tokenSecret } from './wallet/access.ts';
import { initializeFunding } from './wallet/funding.ts';
import { authorizePin, deauthorizePin, setupPin, showPinStatus, verifyPin } from './wallet/pin.ts';
import { recoverWithCode, recoverWithOneTimeCode, requestRecoveryCode } from './wallet/pinRecovery.ts';
import { reconcileFunding } from './wallet/reconcile.ts';
import { showWallet } from './wallet/summary.ts';
import { sendTip } from './wallet/tip.ts';

/**
 * The return type never tells TypeScript that this handler only throws. Callers get status 503
 * with a code that clients can recognize.
 */
function withdraw(): never {
  throw new HttpError(
    503,
    'PAYOUTS_UNAVAILABLE',
    'Bank withdrawals are temporarily unavailable while secure payout processing is completed. Your wallet balance has not been changed.',
  );
}

/**
 * Apart from the caller's id the answer is fixed: hasAssignedAccount is false for everyone.
 */
const showVirtualAccount = ({ userId }: MemberCall) =>
  successResponse({
    userId,
    hasAssignedAccount: false,
    message: 'Dedicated Virtual Account assignment ready. Connects to Paystack in Phase 8.',
  });

/**
 * The summary route is a pattern because it answers on the bare prefix as well as on "/me"; the
 * alternatives match "/me", "/" and an empty rest of the path.
 */
export const handleWalletRoutes = defineMemberRoutes(
  '/api/wallet',
  [
    ['GET', '/pin/status', showPinStatus],
    ['POST', '/pin/setup', withErrorCode('PIN_SETUP_ERROR', 'Failed to configure wallet PIN.', setupPin)],
    ['POST', '/pin/authorize', withErrorCode('AUTHORIZE_ERROR', 'Authorization error.', authorizePin)],
    ['POST', '/pin/deauthorize', withErrorCode('DEAUTHORIZE_ERROR', 'Failed to deauthorize.', deauthorizePin)],
    ['POST', '/pin/recovery/use-code', withErrorCode('RECOVERY_ERROR', 'Failed to recover PIN.', recoverWithCode)],
    ['POST', '/pin/verify', withErrorCode('VERIFY_ERROR', 'Verification error.', verifyPin)],
    ['POST', '/pin/recovery/request', withErrorCode('RECOVERY_REQUEST_ERROR', 'Failed to initiate PIN recovery.', requestRecoveryCode)],
    ['POST', '/pin/recovery/reset', withErrorCode('RECOVERY_RESET_ERROR', 'Failed to reset PIN.', recoverWithOneTimeCode)],
    // Unlike the other routes, "/me" takes no trailing slash.
    ['GET', /^(?:\/me|\/?)$/, showWallet],
    ['POST', '/tip', withErrorCode('INTERNAL_ERROR', 'Internal error processing tip.', sendTip)],
    ['POST', '/fund/initialize', withErrorCode('FUNDING_INITIALIZATION_ERROR', 'Unable to initialize wallet funding.', initializeFunding)],
    [
      'POST',
      '/fund/reconcile',
      withErrorCode('FUNDING_RECONCILIATION_ERROR', 'Could not reconcile pending wallet payments.', reconcileFunding),
    ],
    ['POST', '/withdraw', withdraw],
    ['GET', '/dva', showVirtualAccount],
  ],
  {
    trailingSlash: true,
    before: tokenSecret,
    signedOutMessage: 'Authentication required to access wallet endpoints.',
    allowDevelopmentUser: true,
  },
);
