import { createStore } from './store.ts';

export type ToastKind = 'success' | 'gold' | 'info' | 'error';

export interface Toast {
  id: number;
  text: string;
  kind: ToastKind;
  subject?: string;
  isOpening: boolean;
  leaving: boolean;
}

const MAX_VISIBLE = 3;
const DURATION_MS = 4000;
const ERROR_DURATION_MS = 6000;
const OPENING_DURATION_MS = 1000;
/** The length of the fade-out. */
const FADE_MS = 200;

export const toasts = createStore<{ list: Toast[] }>({ list: [] });

let lastId = 0;

interface ToastOptions {
  /** What the toast is about, such as "like". It replaces an older toast with the same subject. */
  subject?: string;
  /** Set if the toast only says which screen is opening. It leaves early, and stays clear of that screen's first lines. */
  isOpening?: boolean;
}

/** Shows a toast for a few seconds. At most three are visible, and a repeated toast replaces its earlier copy. */
export function notify(text: string, kind: ToastKind = 'success', { subject, isOpening = false }: ToastOptions = {}): void {
  lastId += 1;
  const id = lastId;
  const isReplaced = (toast: Toast) => toast.text === text || (subject !== undefined && toast.subject === subject);
  toasts.set(({ list }) => ({
    list: [...list.filter((toast) => !isReplaced(toast)), { id, text, kind, subject, isOpening, leaving: false }].slice(-MAX_VISIBLE),
  }));
  const duration = isOpening ? OPENING_DURATION_MS : kind === 'error' ? ERROR_DURATION_MS : DURATION_MS;
  setTimeout(
    () => toasts.set(({ list }) => ({ list: list.map((toast) => (toast.id === id ? { ...toast, leaving: true } : toast)) })),
    duration - FADE_MS,
  );
  setTimeout(() => toasts.set(({ list }) => ({ list: list.filter((toast) => toast.id !== id) })), duration);
}

export const dismissToasts = (subject: string): void =>
  toasts.set(({ list }) => ({ list: list.filter((toast) => toast.subject !== subject) }));
