// What the user has typed in each chat. It outlives the screen, a reload and an account switch, but not the browser tab.
import { createStore, type Store, storedJson, storedText } from '#/services/lib/index.ts';
import { newSendKey } from '../chatMessage.ts';

/** A text with the `clientPendingId` of its message. That may have arrived although no response said so, and a repeat needs the same one. */
export interface Unsent {
  text: string;
  key: string;
}

interface DraftState {
  text: string;
  /** The texts at the start of `text` that could not be sent. */
  unsent: Unsent[];
  /** Texts that are being sent. A reload puts them back into the draft. */
  sending: Unsent[];
}

export type Draft = Store<DraftState>;

const isList = (value: unknown): value is Unsent[] => Array.isArray(value);

const drafts = new Map<string, Draft>();

const join = (...texts: string[]): string => texts.filter(Boolean).join(' ');

/** The draft with other unsent texts, followed by what the user has typed after them. */
function withUnsent({ text, unsent }: DraftState, change: (unsent: Unsent[]) => Unsent[]): Pick<DraftState, 'text' | 'unsent'> {
  const head = join(...unsent.map((one) => one.text));
  const isIntact = text.startsWith(head);
  const next = change(isIntact ? unsent : []);
  const typed = isIntact ? text.slice(head.length).trimStart() : text;
  return { text: join(...next.map((one) => one.text), typed), unsent: next };
}

export function draftOf(ownId: string, partnerId: string): Draft {
  const key = `kelumi_chat_draft:${ownId}:${partnerId}`;
  const existing = drafts.get(key);
  if (existing) return existing;
  const storedDraft = storedText(key, 'session');
  const storedUnsent = storedJson(`${key}:unsent`, isList, [], 'session');
  const draft = createStore<DraftState>({ text: storedDraft.read(), unsent: storedUnsent.read(), sending: [] });
  draft.subscribe((state) => {
    const { text, unsent } = withUnsent(state, (list) => [...list, ...state.sending]);
    if (text) storedDraft.write(text);
    else storedDraft.remove();
    if (unsent.length > 0) storedUnsent.write(unsent);
    else storedUnsent.remove();
  });
  drafts.set(key, draft);
  return draft;
}

/** Puts back a text that could not be sent: after any that failed before it, and before what the user has typed since. */
export const restoreText = (draft: Draft, text: string, key = newSendKey()): void =>
  draft.set((state) => withUnsent(state, (unsent) => [...unsent, { text, key }]));

/** Keeps the text until `send` settles, and puts it back if that resolves to false. */
export async function sendFrom(draft: Draft, { text, key }: Unsent, send: () => Promise<boolean>): Promise<boolean> {
  draft.set(({ sending }) => ({ sending: [...sending, { text, key }] }));
  const isSent = await send();
  draft.set(({ sending }) => ({ sending: sending.filter((one) => one.key !== key) }));
  if (!isSent) restoreText(draft, text, key);
  return isSent;
}

/** Takes the texts out of the draft that arrived although no response said so. */
export function removeArrived(draft: Draft, arrivedKeys: ReadonlySet<unknown>): void {
  if (draft.get().unsent.some(({ key }) => arrivedKeys.has(key)))
    draft.set((state) => withUnsent(state, (unsent) => unsent.filter(({ key }) => !arrivedKeys.has(key))));
}

/** Empties the draft. Texts that could not be sent remain separate messages unless the user has changed them. */
export function takeTexts(draft: Draft): Unsent[] {
  const { text, unsent } = draft.get();
  draft.set({ text: '', unsent: [] });
  return text.trim() === join(...unsent.map((one) => one.text)) ? unsent : [{ text: text.trim(), key: newSendKey() }];
}
