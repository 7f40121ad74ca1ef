import { createStore } from './store.ts';

export type ToastKind = 'success' | 'gold' | 'info' | 'error';

export interface Toast {
  id: number;
  text: string;
  kind: ToastKind;
  leaving: boolean;
}

const MAX_VISIBLE = 3;
const DURATION_MS = 4000;
const ERROR_DURATION_MS = 6000;
/** The length of the fade-out. */
const FADE_MS = 200;

export const toasts = createStore<{ list: Toast[] }>({ list: [] });

let lastId = 0;

/** Shows a toast for a few seconds. At most three are visible, and a repeated toast replaces its earlier copy. */
export function notify(text: string, kind: ToastKind = 'success'): void {
  lastId += 1;
  const id = lastId;
  toasts.set(({ list }) => {
    const others = list.filter((toast) => toast.text !== text || toast.kind !== kind);
    return { list: [...others, { id, text, kind, leaving: false }].slice(-MAX_VISIBLE) };
  });
  const duration = kind === 'error' ? ERROR_DURATION_MS : DURATION_MS;
  setTimeout(
    () => toasts.set(({ list }) => ({ list: list.map((toast) => (toast.id === id ? { ...toast, leaving: true } : toast)) })),
    duration - FADE_MS,
  );
  setTimeout(() => toasts.set(({ list }) => ({ list: list.filter((toast) => toast.id !== id) })), duration);
}
