import { createStore, useStore } from '../lib/index.ts';

export type ActionType = 'follow' | 'unfollow' | 'mute' | 'unmute' | 'block' | 'unblock' | 'bookmark' | 'unbookmark';

export interface ActionNotification {
  id: string;
  /** Picks the symbol. */
  type: ActionType;
  title: string;
  /** The sentence that is shown. */
  message: string;
  accountName?: string;
  accountHandle?: string;
  timestamp: number;
}

const SHOWN_FOR = 4000;

/** What was just done to an account or a post, for the one toast that tells it. */
export const actionNotices = createStore<{ current: ActionNotification | null }>({ current: null });
let hideTimer: ReturnType<typeof setTimeout> | undefined;

export function emitActionNotification(notice: Omit<ActionNotification, 'id' | 'timestamp'>): void {
  const timestamp = Date.now();
  const suffix = Math.random().toString(36).slice(2, 7).padEnd(5, '0');
  clearTimeout(hideTimer);
  actionNotices.set({ current: { ...notice, id: `act_notif_${timestamp}_${suffix}`, timestamp } });
  hideTimer = setTimeout(dismissActionNotification, SHOWN_FOR);
}

export function dismissActionNotification(): void {
  clearTimeout(hideTimer);
  actionNotices.set({ current: null });
}

export function useActionNotification() {
  return { currentNotification: useStore(actionNotices, ({ current }) => current), dismiss: dismissActionNotification };
}
