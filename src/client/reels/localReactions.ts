// Reactions are never uploaded. They have their own list, because the server's pages replace the reels list.
import { onAccountChange } from '#/services/accountScope.ts';
import { createStore } from '#/services/lib/index.ts';
import { registerPostList } from '#/services/state/posts.ts';
import type { ReactionReelRecord } from './reaction/reactionRecord.ts';

export const localReactions = createStore<{ reactions: ReactionReelRecord[] }>({ reactions: [] });

registerPostList(localReactions, 'reactions');

onAccountChange(() => localReactions.get().reactions.forEach(removeReaction));

export function addReaction(record: ReactionReelRecord): void {
  localReactions.set(({ reactions }) => ({ reactions: [record, ...reactions] }));
}

/** Also frees the recording, so it cannot be undone. */
export function removeReaction({ id, reactionOverlay }: ReactionReelRecord): void {
  if (reactionOverlay.reactionVideoUrl) URL.revokeObjectURL(reactionOverlay.reactionVideoUrl);
  localReactions.set(({ reactions }) => ({ reactions: reactions.filter((other) => other.id !== id) }));
}
