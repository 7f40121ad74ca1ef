// Tipping, the wallet, the store and subscriptions.
import { onDemand } from '#/client/kit/index.ts';

export const StoreSection = onDemand(() => import('./StoreSection.tsx'));
export const SubscriptionsHub = onDemand(() => import('./subscriptions/SubscriptionsHub.tsx'));
export const WalletDashboard = onDemand(() => import('./WalletDashboard.tsx'));
