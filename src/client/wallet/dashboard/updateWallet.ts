import { loadWallet } from '#/services/state/wallet.ts';
import { walletService } from '#/services/walletService.ts';

/** Has the server check pending deposits with the provider, and returns how many it credited. */
const reconcile = (): Promise<number> =>
  walletService.reconcilePendingFunding().then(
    ({ verified }) => verified,
    () => 0,
  );

/** Shows the stored balance without waiting for the provider, and loads it again if that credits a deposit. */
export async function updateWallet(options?: { quiet: boolean }): Promise<void> {
  const [credited] = await Promise.all([reconcile(), loadWallet(options)]);
  if (credited > 0) await loadWallet({ quiet: true });
}
