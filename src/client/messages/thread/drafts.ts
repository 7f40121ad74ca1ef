// What the user has typed in each chat. It outlives the screen, a reload and an account switch, but not the browser tab.
import { createStore, type Store, storedText } from '#/services/lib/index.ts';

export type Draft = Store<{
  text: string;
  /** The start of `text` that failed sends put there. */
  restored: string;
}>;

const drafts = new Map<string, Draft>();

export function draftOf(ownId: string, partnerId: string): Draft {
  const key = `kelumi_chat_draft:${ownId}:${partnerId}`;
  const existing = drafts.get(key);
  if (existing) return existing;
  const stored = storedText(key, 'session');
  const draft = createStore({ text: stored.read(), restored: '' });
  draft.subscribe(({ text }) => (text ? stored.write(text) : stored.remove()));
  drafts.set(key, draft);
  return draft;
}

/** Puts back a text that could not be sent: after any that failed before it, and before what the user has typed since. */
export function restoreText(draft: Draft, failed: string): void {
  const { text, restored } = draft.get();
  const earlier = text.startsWith(restored) ? restored : '';
  const head = `${earlier} ${failed}`.trim();
  const typed = text.slice(earlier.length).trimStart();
  draft.set({ text: typed ? `${head} ${typed}` : head, restored: head });
}
