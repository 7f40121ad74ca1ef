// What the user has typed in each chat. It outlives the screen, a reload and an account switch, but neither the browser tab nor a log-out.
import { createStore, type Store } from '#/services/lib/index.ts';
import { storedDraft, unsentDiscarded } from '#/services/unsentMessages.ts';

interface DraftState {
  text: string;
  /** The start of `text` if the server refused it. */
  refused: string;
}

export type Draft = Store<DraftState>;

const drafts = new Map<string, Draft>();

const join = (...texts: string[]): string => texts.filter(Boolean).join(' ');

export function draftOf(ownId: string, partnerId: string): Draft {
  const key = `${ownId} ${partnerId}`;
  const existing = drafts.get(key);
  if (existing) return existing;
  const stored = storedDraft(ownId, partnerId);
  const draft = createStore<DraftState>({ text: stored.read(), refused: '' });
  draft.subscribe(({ text }) => {
    if (text) stored.write(text);
    else stored.remove();
  });
  unsentDiscarded.listen((userId) => userId === ownId && draft.set({ text: '', refused: '' }));
  drafts.set(key, draft);
  return draft;
}

/** Puts back a refused text: after any that were refused before it, and before what the user has typed since. */
export const restoreText = (draft: Draft, restored: string): void =>
  draft.set(({ text, refused }) => {
    const earlier = text.startsWith(refused) ? refused : '';
    const head = join(earlier, restored);
    return { text: join(head, text.slice(earlier.length).trimStart()), refused: head };
  });
