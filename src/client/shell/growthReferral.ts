import { currentUserId } from '#/services/accountScope.ts';
import { growthService } from '#/services/growthService.ts';
import { latestOnly, replaceUrl, storedText } from '#/services/lib/index.ts';

const CODE = /^[0-9a-f]{24}$/i;

const pendingCode = storedText('kelumi_pending_growth_code');
/** The account that the pending code belongs to. Empty if it was captured for a guest. */
const pendingAccount = storedText('kelumi_growth_pending_user');

const runs = latestOnly();

function clearPendingCode(): void {
  pendingCode.remove();
  pendingAccount.remove();
}

/** Moves a referral code from the URL to storage. Returns whether there was one. */
function captureCode(accountId: string): boolean {
  const url = new URL(window.location.href);
  const code = url.searchParams.get('growth') ?? '';
  if (!CODE.test(code) || !pendingCode.write(code)) return false;
  if (accountId) pendingAccount.write(accountId);
  growthService.trackClick(code).catch(() => undefined);
  url.searchParams.delete('growth');
  replaceUrl(url.pathname + url.search + url.hash);
  return true;
}

/** Captures a referral code from the URL, and attributes it as soon as a user is signed in. */
export async function captureGrowthReferral(): Promise<void> {
  const isLatest = runs.start();
  const accountId = currentUserId();
  const isNew = captureCode(accountId);
  const code = pendingCode.read();
  if (!accountId || !CODE.test(code)) return;
  const capturedFor = pendingAccount.read();
  // A code captured for one account is never attributed to another.
  if (!isNew && capturedFor && capturedFor !== accountId) return clearPendingCode();
  pendingAccount.write(accountId);
  try {
    await growthService.attribute(code);
    if (isLatest()) clearPendingCode();
  } catch {
    // The code stays stored, so the next start retries.
  }
}
