import { currentUserId, onAccountChange } from '#/services/accountScope.ts';
import { createStore, useStore } from '#/services/lib/index.ts';

/** Unsent comment texts by post id, so that closing the comments does not lose them. */
const drafts = createStore<Record<string, string>>({});

let authorId = currentUserId();
onAccountChange(() => {
  // A guest's draft is kept for the account that they sign in to.
  if (authorId) drafts.reset();
  authorId = currentUserId();
});

export function useDraft(postId: string) {
  const text = useStore(drafts, (all) => all[postId] ?? '');
  const setText = (next: string | ((current: string) => string)) =>
    drafts.set((all) => ({ [postId]: typeof next === 'string' ? next : next(all[postId] ?? '') }));
  return [text, setText] as const;
}
