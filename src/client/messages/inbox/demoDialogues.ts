/*
 * Holds four fixed inbox rows as plain data: three creators and one store. Times and follower
 * counts are ready-made display strings, so nothing here is computed. The first row takes its id,
 * name and avatar from the demo account, the store row only its avatar.
 */
import type { ChatDialogue } from '#/services/chatDialogue.ts';
import { DEMO_ACCOUNT } from '#/services/demo/account.ts';

/**
 * Spread first in a row, so a field that the row sets itself would win over it.
 */
const CREATOR = { isVerified: true, roleBadge: 'Creator' };

/** The fan inbox of a device on which nobody is signed in. */
export const DEMO_DIALOGUES: ChatDialogue[] = [
  {
    ...CREATOR,
    id: `viewer_${DEMO_ACCOUNT.id}`,
    name: DEMO_ACCOUNT.name,
    avatar: DEMO_ACCOUNT.avatar,
    time: '2m',
    previewText: 'Thank you for subscribing! 💛',
    unreadCount: 1,
    activeNow: true,
    followers: '1.2M',
  },
  {
    ...CREATOR,
    id: 'viewer_tobi',
    name: 'Tobi Ade',
    avatar: '/avatars/tobi.jpg',
    time: '3:45 PM',
    previewText: 'I sent you the drum preset 🎧',
    followers: '48K',
  },
  {
    ...CREATOR,
    id: 'viewer_kwame',
    name: 'Kwame Mensah',
    avatar: '/avatars/kwame.jpg',
    time: '1:45 PM',
    previewText: 'Here is the tutorial you asked for 🎬',
    activeNow: true,
    followers: '120K',
  },
  {
    id: 'viewer_store',
    name: 'Kelumi Store 🛍️',
    avatar: DEMO_ACCOUNT.avatar,
    time: 'Yesterday',
    previewText: 'Order #4821 has shipped 📦',
    isStore: true,
    roleBadge: 'Official Store',
    followers: '10K',
  },
];
