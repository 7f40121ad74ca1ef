/*
 * Shows a notice where the wallet's own content would be.
 */
import { NotHereYet } from '#/client/kit/index.ts';

export default function WalletDashboard() {
  return <NotHereYet area="The wallet" />;
}
