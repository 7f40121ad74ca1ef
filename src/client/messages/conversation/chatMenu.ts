import { Bell, BellOff, Clock3, Images, Palette, Search, Trash2, UserRound } from 'lucide-react';
import type { MenuItem } from '#/client/kit/index.ts';
import type { ChatDialogue } from '#/services/chatDialogue.ts';
import { notAvailable, notify } from '#/services/lib/index.ts';
import { openProfile } from '#/services/state/navigation.ts';
import { getPartnerCreatorProfile } from '../partnerProfile.ts';
import { openTool, type Thread } from '../thread/thread.ts';
import type { DisappearingTimer } from '../tools/types.ts';

const NEXT_TIMER: Record<DisappearingTimer, DisappearingTimer> = {
  Off: '24 Hours',
  '24 Hours': '7 Days',
  '7 Days': 'Off',
  '90 Days': 'Off',
};

export function viewProfile(chat: ChatDialogue): void {
  const profile = getPartnerCreatorProfile(chat);
  openProfile(profile);
  notify(`Opening profile of ${profile.name}`, 'success', { isOpening: true });
}

export const openSearch = ({ store }: Thread): void => store.set(({ search }) => ({ search: search ?? '' }));

/** A handler for a control that only pretends. In a real conversation it says that nothing happened instead. */
export const demoOnly = (thread: Thread, pretend: () => void, action?: 'send') => (): void =>
  thread.isPersistent ? notAvailable(action) : pretend();

export function chatMenu(thread: Thread, chat: ChatDialogue, isMuted: boolean): MenuItem[] {
  const { store } = thread;
  return [
    { label: 'View profile', icon: UserRound, onSelect: () => viewProfile(chat) },
    { label: 'Search', icon: Search, onSelect: () => openSearch(thread) },
    { label: 'Media, links, and docs', icon: Images, onSelect: () => openTool(thread, { kind: 'gallery' }) },
    {
      label: isMuted ? 'Unmute notifications' : 'Mute notifications',
      icon: isMuted ? Bell : BellOff,
      onSelect: demoOnly(thread, () => {
        store.set({ isMuted: !isMuted });
        notify(isMuted ? 'Notifications unmuted' : 'Notifications muted', 'success', { subject: 'chat setting' });
      }),
    },
    {
      label: 'Disappearing messages',
      icon: Clock3,
      onSelect: demoOnly(thread, () => {
        const disappearing = NEXT_TIMER[store.get().disappearing];
        store.set({ disappearing });
        notify(`Disappearing messages: ${disappearing}`, 'gold', { subject: 'chat setting' });
      }),
    },
    { label: 'Chat theme', icon: Palette, onSelect: () => openTool(thread, { kind: 'theme' }) },
    {
      label: 'Clear chat',
      icon: Trash2,
      danger: true,
      onSelect: demoOnly(thread, () => {
        store.set({ messages: [], pinnedKeys: [] });
        notify('Chat cleared');
      }),
    },
  ];
}
