import { useEffect } from 'react';
import type { RealtimeEvent } from '#/shared/wire/messages.ts';
import { identityKey, onAccountChange, StaleResponse, whileCurrent } from '../accountScope.ts';
import { apiClient } from '../api/apiClient.ts';
import { createStore, useStore, windowSignal } from '../lib/index.ts';
import { messagingService } from '../messagingService.ts';
import {
  getLocalUnreadNotificationCount,
  isNotificationListWhole,
  notificationService,
  notificationsChanged,
  refreshNotificationList,
} from '../notificationService.ts';
import { getLocalUnreadTotal, messagesChanged } from './localDialogueStore.ts';

const MESSAGES_EVERY_MS = 15_000;
const NOTIFICATIONS_EVERY_MS = 3_000;

interface UnreadCounts {
  messages: number;
  notifications: number;
}

export const unreadCounts = createStore<UnreadCounts>({ messages: getLocalUnreadTotal(), notifications: 0 });

/** Tells the conversation lists that something in them is new or has been read. */
export const inboxUpdated = windowSignal('kelumi:inbox-update');

let isCounting = false;
let isCountOutdated = false;

async function countMessages(): Promise<void> {
  if (!apiClient.getToken()) return unreadCounts.set({ messages: 0 });
  if (document.hidden) return;
  isCountOutdated = isCounting;
  if (isCounting) return;
  isCounting = true;
  try {
    unreadCounts.set({ messages: await whileCurrent(messagingService.getUnreadCount()) });
  } catch (error) {
    if (!(error instanceof StaleResponse)) unreadCounts.set({ messages: getLocalUnreadTotal() });
  }
  isCounting = false;
  // However often it was asked for meanwhile, once more is enough.
  if (isCountOutdated) countMessages();
}

function hearInbox({ type }: RealtimeEvent): void {
  if (type !== 'inbox:message:new' && type !== 'inbox:messages:read') return;
  inboxUpdated.send();
  countMessages();
}

/** The session that the inbox socket belongs to. */
let token = apiClient.getToken();
let closeInbox: (() => void) | null = null;

/** Counts the messages, and listens for more in the name of whoever is signed in now. */
function followInbox(): void {
  if (!identityKey()) return;
  if (token !== apiClient.getToken()) {
    token = apiClient.getToken();
    closeInbox?.();
    closeInbox = null;
    unreadCounts.set({ messages: 0, notifications: 0 });
  }
  countMessages();
  if (token) closeInbox ??= messagingService.connectInboxRealtime(hearInbox);
}

async function countNotifications(): Promise<void> {
  if (!identityKey()) return;
  if (!apiClient.getToken()) return unreadCounts.set({ notifications: 0 });
  try {
    const notifications = await whileCurrent(notificationService.getUnreadCount());
    unreadCounts.set({ notifications });
    // The list is there, up to date, when the bell is pressed.
    if (notifications !== getLocalUnreadNotificationCount()) refreshNotificationList();
  } catch (error) {
    if (!(error instanceof StaleResponse)) unreadCounts.set({ notifications: getLocalUnreadNotificationCount() });
  }
}

async function pollNotifications(): Promise<void> {
  await countNotifications();
  setTimeout(pollNotifications, NOTIFICATIONS_EVERY_MS);
}

function adoptNotificationList(): void {
  const notifications = getLocalUnreadNotificationCount();
  if (notifications === 0 || isNotificationListWhole()) unreadCounts.set({ notifications });
}

let isWatching = false;

/** Begins with the first reader and lasts as long as the page: other screens need the inbox while no badge is drawn. */
export function watchUnreadCounts(): void {
  if (isWatching) return;
  isWatching = true;
  followInbox();
  setInterval(followInbox, MESSAGES_EVERY_MS);
  document.addEventListener('visibilitychange', followInbox);
  onAccountChange(followInbox);
  messagesChanged.listen(countMessages);
  window.addEventListener('storage', countMessages);

  pollNotifications();
  onAccountChange(countNotifications);
  notificationsChanged.listen(adoptNotificationList);
}

/** The numbers on the header's badges. */
export function useUnreadCounts(): UnreadCounts {
  useEffect(watchUnreadCounts, []);
  return useStore(unreadCounts, (state) => state);
}
