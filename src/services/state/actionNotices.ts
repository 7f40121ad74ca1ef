import { createStore, useStore } from '../lib/index.ts';

export type ActionType = 'follow' | 'unfollow' | 'mute' | 'unmute' | 'block' | 'unblock' | 'bookmark' | 'unbookmark';

export interface ActionNotification {
  id: string;
  /** Selects the icon. */
  type: ActionType;
  title: string;
  message: string;
  accountName?: string;
  accountHandle?: string;
  timestamp: number;
}

const TOAST_MS = 4000;

/** The toast that confirms the latest action on an account or post. Only one shows at a time. */
export const actionNotices = createStore<{ current: ActionNotification | null }>({ current: null });
let hideTimer: ReturnType<typeof setTimeout> | undefined;

export function emitActionNotification(notice: Omit<ActionNotification, 'id' | 'timestamp'>): void {
  const timestamp = Date.now();
  const suffix = Math.random().toString(36).slice(2, 7).padEnd(5, '0');
  clearTimeout(hideTimer);
  actionNotices.set({ current: { ...notice, id: `act_notif_${timestamp}_${suffix}`, timestamp } });
  hideTimer = setTimeout(dismissActionNotification, TOAST_MS);
}

export function dismissActionNotification(): void {
  clearTimeout(hideTimer);
  actionNotices.set({ current: null });
}

export function useActionNotification() {
  return { currentNotification: useStore(actionNotices, ({ current }) => current), dismiss: dismissActionNotification };
}
