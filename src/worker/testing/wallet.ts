import type { createTestApp, TestPerson } from './api.ts';

export const PIN = '482915';

/** A person with a wallet PIN and money to spend. */
export async function walletPerson(
  { api, person, db }: ReturnType<typeof createTestApp>,
  username: string,
  balanceKobo = 0,
): Promise<TestPerson & { walletAuthToken: string; recoveryCode: string }> {
  const someone = await person(username, { email: `${username}@mail.test`, email_verified: 1 });
  await db.change('UPDATE wallets SET balance_kobo = ? WHERE user_id = ?', balanceKobo, someone.id);
  const { data } = await api('POST /api/wallet/pin/setup', { ...someone, body: { pin: PIN, confirmPin: PIN } });
  return { ...someone, walletAuthToken: data.walletAuthToken, recoveryCode: data.recoveryCode };
}
