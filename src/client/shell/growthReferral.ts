import { accountManager, authService } from '#/services/auth/index.ts';
import { growthService } from '#/services/growthService.ts';
import { latestOnly, storedText } from '#/services/lib/index.ts';

const CODE = /^[0-9a-f]{24}$/i;

const pendingCode = storedText('kelumi_pending_growth_code');
/** Whose code it is. Empty when nobody was signed in as it came. */
const pendingAccount = storedText('kelumi_growth_pending_user');

const runs = latestOnly();

function forget(): void {
  pendingCode.remove();
  pendingAccount.remove();
}

/** Takes a referral code out of the address. */
function captureCode(accountId: string): boolean {
  const address = new URL(window.location.href);
  const code = address.searchParams.get('growth') ?? '';
  if (!CODE.test(code) || !pendingCode.write(code)) return false;
  if (accountId) pendingAccount.write(accountId);
  growthService.trackClick(code).catch(() => undefined);
  address.searchParams.delete('growth');
  window.history.replaceState({}, '', address.pathname + address.search + address.hash);
  return true;
}

/** Credits whoever sent the link that brought somebody here, as soon as it is known who came. */
export async function captureGrowthReferral(): Promise<void> {
  const isLatest = runs.start();
  const accountId = authService.isAuthenticated() ? accountManager.getActiveAccount().id : '';
  const isNew = captureCode(accountId);
  const code = pendingCode.read();
  if (!accountId || !CODE.test(code)) return;
  const heldFor = pendingAccount.read();
  // A code is never credited to somebody else than the account that it came to.
  if (!isNew && heldFor && heldFor !== accountId) return forget();
  pendingAccount.write(accountId);
  try {
    await growthService.attribute(code);
    if (isLatest()) forget();
  } catch {
    // The next start tries again.
  }
}
