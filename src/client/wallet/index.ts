// Tipping, the wallet, the store and subscriptions.
import { onDemand } from '#/client/kit/index.ts';

export { isFundingReturn } from './fundingReturn.ts';

export const FounderQALab = onDemand(() => import('./FounderQALab.tsx'));
export const StoreSection = onDemand(() => import('./StoreSection.tsx'));
export const SubscriptionsHub = onDemand(() => import('./subscriptions/SubscriptionsHub.tsx'));
export const TipModal = onDemand(() => import('./tip/TipModal.tsx'));
export const WalletDashboard = onDemand(() => import('./dashboard/WalletDashboard.tsx'));
