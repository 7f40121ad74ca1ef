/*
 * Introduces the partner at the head of the thread, with avatar, handle, follower count and mutual
 * line, and offers creators a panel of supporter figures. For a chat with a backend user id, the
 * relationship and counts come from the server; other chats use what their own record holds. The
 * figures in the panel come from the chat record, with samples for whatever it lacks.
 */
import { Crown, TrendingUp } from 'lucide-react';
import { useState } from 'react';
import { Button, DemoNote, FigureTiles } from '#/client/kit/index.ts';
import type { ChatDialogue } from '#/services/chatDialogue.ts';
import { formatCount, formatHandle, notify, useRequest, useStore } from '#/services/lib/index.ts';
import { socialService } from '#/services/socialService.ts';
import { RoleBadge } from '../inbox/InboxRow.tsx';
import { PartnerAvatar } from '../PartnerAvatar.tsx';
import type { Thread } from '../thread/thread.ts';
import { demoOnly } from './chatMenu.ts';

interface CardProps {
  thread: Thread;
  chat: ChatDialogue;
}

/** Asks the server about a real account, because the record that opened the chat may hold placeholders. */
function useFollows({ backendRecipientId: userId = '', followers }: ChatDialogue, refusal: string) {
  // Asks again after a block, which ends the follows.
  const { data } = useRequest(userId && `${userId} ${refusal}`, async () => {
    // Both requests run side by side. If either fails there is no partial result, so the fallback
    // below stays in use.
    const [{ following, followsYou }, counts] = await Promise.all([socialService.getRelationship(userId), socialService.getCounts(userId)]);
    // Mutual means that both sides follow each other; one direction is not enough.
    return { isMutual: following && followsYou, followers: formatCount(counts.followers, { upper: true }) };
  });
  // Without a user id, the chat counts as mutual and shows its own follower figure. With one,
  // nothing is claimed until the answer arrives: not mutual, and no count rather than one that may
  // be a placeholder.
  return data ?? { isMutual: !userId, followers: userId ? undefined : followers };
}

/** The head of the thread. */
export function PartnerCard({ thread: { store, variant, isPersistent }, chat }: CardProps) {
  // The variant is part of the condition, so a fan does not see the timer mark on this card,
  // although the header shows it for either variant.
  const hasTimer = useStore(store, ({ disappearing }) => variant.hasCreatorTools && disappearing !== 'Off');
  const refusal = useStore(store, (state) => state.refusal);
  const { isMutual, followers } = useFollows(chat, refusal);
  // The count is already formatted text, so the singular is chosen by comparing with '1', and '0'
  // is still shown because it is not an empty string. The mutual line keeps a minimum height, so
  // the messages below do not jump when the answer arrives.
  return (
    <div className="flex flex-col items-center px-6 pt-7 text-center">
      <PartnerAvatar chat={chat} size={80} hasTimer={hasTimer} />
      <h2 dir="auto" className="mt-3 max-w-full text-xl font-extrabold text-white">
        {chat.name}
      </h2>
      <p className="max-w-full text-sm text-soft">
        {formatHandle(chat.username || 'creator')}
        {followers && ` • ${followers}\u00A0${followers === '1' ? 'follower' : 'followers'}`}
      </p>
      <p className="mt-1 min-h-4 text-xs text-muted">{isMutual && (chat.mutuals ?? variant.mutualsLine)}</p>
      {!isPersistent && <DemoNote className="mt-2">Demonstration: messages in this chat reach nobody.</DemoNote>}
    </div>
  );
}

export function SupporterInsights({ thread, chat }: CardProps) {
  const [isOpen, setOpen] = useState(false);
  // Defaults replace only undefined fields, one by one, so a record with just some of these values
  // shows them beside samples. The note at the bottom of the panel is displayed even while it is
  // collapsed.
  const { name, roleBadge = 'Subscriber', lifetimeSupport = '₦42,000', orders = 3, followerSince = 'Jan 2026', engagement = 92 } = chat;
  // The keys are the visible labels and their order is the display order. An `orders` value of 3
  // reads "3 Purchases".
  const figures = { 'Lifetime Tips': lifetimeSupport, 'Store Orders': `${orders} Purchases`, 'Fan Since': followerSince };
  return (
    <div className="surface mx-3 mt-3">
      <button
        type="button"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
        className="flex h-11 w-full items-center gap-2 rounded-card px-3.5 text-sm font-bold text-white"
      >
        <TrendingUp aria-hidden size={16} className="text-amber" />
        Supporter Insights
        <RoleBadge label={roleBadge} colours={chat.roleBadgeColor} />
        <span className="ml-auto text-xs text-amber">{isOpen ? 'Hide' : 'Expand'}</span>
      </button>
      {isOpen && (
        <div className="px-3.5 pb-3">
          <FigureTiles figures={figures} className="text-center *:px-1 [&_dd]:text-sm" />
          <div className="mt-3 flex items-center justify-between text-sm text-soft">
            Engagement: {engagement}%
            <Button size="small" icon={Crown} onClick={demoOnly(thread, () => notify(`Granted VIP Perk to ${name}!`, 'gold'))}>
              Grant VIP Perk
            </Button>
          </div>
        </div>
      )}
      <DemoNote className="px-3.5 pb-3">Demonstration: the badge and figures are samples.</DemoNote>
    </div>
  );
}
