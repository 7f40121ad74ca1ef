import { useEffect } from 'react';
import type { RealtimeEvent } from '#/shared/wire/messages.ts';
import { identityKey, onAccountChange, whileCurrent } from '../accountScope.ts';
import { apiClient } from '../api/apiClient.ts';
import { createStore, singleFlight, useStore, windowSignal } from '../lib/index.ts';
import { getUnreadMessageCount, getUnreadNotificationCount } from '../unreadService.ts';
import { getLocalUnreadTotal, messagesChanged } from './localDialogueLists.ts';
import { getLocalUnreadNotificationCount, isNotificationListComplete, notificationsChanged } from './notifications.ts';

const MESSAGES_POLL_MS = 15_000;
const NOTIFICATIONS_POLL_MS = 3_000;

interface UnreadCounts {
  messages: number;
  notifications: number;
}

/** A count that cannot be loaded stays as it was. */
export const unreadCounts = createStore<UnreadCounts>({ messages: getLocalUnreadTotal(), notifications: 0 });

/** Emitted when a message arrives or is read, so that conversation lists can refresh. */
export const inboxUpdated = windowSignal('kelumi:inbox-update');

/** Loaded at sign-in rather than on first use: by then, a new release may have removed these chunks from the server. */
async function loadSignedInCode() {
  const [{ connectInboxRealtime }, { refreshNotificationList }] = await Promise.all([
    import('../messagingRealtime.ts'),
    import('./notificationActions.ts'),
  ]);
  return { connectInboxRealtime, refreshNotificationList };
}

const countMessages = singleFlight(async () => {
  if (!apiClient.getToken()) return unreadCounts.set({ messages: 0 });
  if (document.hidden) return;
  try {
    unreadCounts.set({ messages: await whileCurrent(getUnreadMessageCount()) });
  } catch {
    // The next poll tries again.
  }
});

function onInboxEvent({ type }: RealtimeEvent): void {
  if (type !== 'inbox:message:new' && type !== 'inbox:messages:read') return;
  inboxUpdated.send();
  countMessages();
}

/** The session token that the inbox socket belongs to. */
let token = apiClient.getToken();
let identity = identityKey();
let closeInbox: (() => void) | null = null;

/** Refreshes the message count and keeps the inbox socket connected for the current session. */
function syncInbox(): void {
  if (!identityKey()) return;
  if (token !== apiClient.getToken()) {
    token = apiClient.getToken();
    closeInbox?.();
    closeInbox = null;
  }
  // Not on every new token, because a profile save issues one.
  if (identity && identity !== identityKey()) unreadCounts.set({ messages: getLocalUnreadTotal(), notifications: 0 });
  identity = identityKey();
  countMessages();
  if (token && !closeInbox) openInbox();
}

async function openInbox(): Promise<void> {
  // Without the socket, polling still updates the badge, and the next poll tries again.
  const code = await loadSignedInCode().catch(() => null);
  if (code && token) closeInbox ??= code.connectInboxRealtime(onInboxEvent);
}

async function prefetchNotificationList(): Promise<void> {
  // A failure is ignored, because the list also loads when it is opened.
  const code = await whileCurrent(loadSignedInCode()).catch(() => null);
  code?.refreshNotificationList();
}

async function countNotifications(): Promise<void> {
  if (!identityKey()) return;
  if (!apiClient.getToken()) return unreadCounts.set({ notifications: 0 });
  try {
    const notifications = await whileCurrent(getUnreadNotificationCount());
    const hasChanged = notifications !== unreadCounts.get().notifications;
    unreadCounts.set({ notifications });
    // Prefetches the list, so that it is up to date when the user opens it.
    if (hasChanged) prefetchNotificationList();
  } catch {
    // The next poll tries again.
  }
}

async function pollNotifications(): Promise<void> {
  await countNotifications();
  setTimeout(pollNotifications, NOTIFICATIONS_POLL_MS);
}

function countFromNotificationList(): void {
  const notifications = getLocalUnreadNotificationCount();
  if (notifications === 0 || isNotificationListComplete()) unreadCounts.set({ notifications });
}

let isWatching = false;

/** Starts on first use and never stops: other screens need the inbox events even while no badge is mounted. */
export function watchUnreadCounts(): void {
  if (isWatching) return;
  isWatching = true;
  syncInbox();
  setInterval(syncInbox, MESSAGES_POLL_MS);
  document.addEventListener('visibilitychange', syncInbox);
  onAccountChange(syncInbox);
  messagesChanged.listen(countMessages);
  window.addEventListener('storage', countMessages);

  pollNotifications();
  onAccountChange(countNotifications);
  notificationsChanged.listen(countFromNotificationList);
}

/** The numbers on the header's badges. */
export function useUnreadCounts(): UnreadCounts {
  useEffect(watchUnreadCounts, []);
  return useStore(unreadCounts, (state) => state);
}
