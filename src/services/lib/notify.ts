import { createStore } from './store.ts';

export type NoticeKind = 'success' | 'gold' | 'info' | 'error';

export interface Notice {
  id: number;
  text: string;
  kind: NoticeKind;
  leaving: boolean;
}

const SHOWN = 3;
const TIME = 4000;
const ERROR_TIME = 6000;
/** As long as a notice takes to fade. */
const LEAVE_TIME = 200;

export const notices = createStore<{ list: Notice[] }>({ list: [] });

let lastId = 0;

/** Tells the user something. The newest three stay on screen for a few seconds; the same words do not stand there twice. */
export function notify(text: string, kind: NoticeKind = 'success'): void {
  lastId += 1;
  const id = lastId;
  notices.set(({ list }) => {
    const others = list.filter((notice) => notice.text !== text || notice.kind !== kind);
    return { list: [...others, { id, text, kind, leaving: false }].slice(-SHOWN) };
  });
  const time = kind === 'error' ? ERROR_TIME : TIME;
  setTimeout(
    () => notices.set(({ list }) => ({ list: list.map((notice) => (notice.id === id ? { ...notice, leaving: true } : notice)) })),
    time - LEAVE_TIME,
  );
  setTimeout(() => notices.set(({ list }) => ({ list: list.filter((notice) => notice.id !== id) })), time);
}
