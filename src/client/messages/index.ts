// Direct messages.
import { onDemand } from '#/client/kit/index.ts';

export const MessagesSection = onDemand(() => import('./MessagesSection.tsx'));
