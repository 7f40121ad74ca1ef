/*
 * Prepares a user for wallet tests: the balance is written straight to the database, while the PIN
 * goes through the real route, which supplies the token and recovery code.
 */
import type { createTestApp, TestPerson } from './api.ts';

export const PIN = '482915';

/** Creates a user with a wallet PIN and a balance. */
export async function walletPerson(
  { api, person, db }: ReturnType<typeof createTestApp>,
  username: string,
  balanceKobo = 0,
): Promise<TestPerson & { walletAuthToken: string; recoveryCode: string }> {
  const user = await person(username, { email: `${username}@mail.test`, email_verified: 1 });
  // An UPDATE adds no row, so `person` must already have created the wallet.
  await db.change('UPDATE wallets SET balance_kobo = ? WHERE user_id = ?', balanceKobo, user.id);
  const { data } = await api('POST /api/wallet/pin/setup', { ...user, body: { pin: PIN, confirmPin: PIN } });
  return { ...user, walletAuthToken: data.walletAuthToken, recoveryCode: data.recoveryCode };
}
