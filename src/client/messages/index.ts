// Direct messages.
import { onDemand } from '#/client/kit/index.ts';
import { currentUserId, initPerAccount } from '#/services/accountScope.ts';
import { unsentMessages } from '#/services/unsentMessages.ts';

export const MessagesSection = onDemand(() => import('./MessagesSection.tsx'));

/** Sends what was still waiting for the network when the app was closed, without the user having to open the chat. */
export const resumeUnsentMessages = (): void =>
  initPerAccount(() => {
    if (unsentMessages(currentUserId()).list().length > 0) import('./thread/outbox.ts').catch(() => {});
  });
