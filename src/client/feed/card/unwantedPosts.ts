import { onAccountChange } from '#/services/accountScope.ts';
import { createStore, useStore } from '#/services/lib/index.ts';
import { type EngagedPost, trackEngagement } from './trackEngagement.ts';

/** Posts marked "Not interested" that are not reported yet: the server cannot take a report back, so it waits until Undo is gone. */
const unwanted = createStore<{ posts: EngagedPost[] }>({ posts: [] });
onAccountChange(unwanted.reset);

const isPost = (id: string) => (post: EngagedPost) => post.id === id;

/** Undoes `markUnwanted`. */
export const forgetUnwanted = (id: string): void => unwanted.set(({ posts }) => ({ posts: posts.filter((post) => post.id !== id) }));

export function markUnwanted(post: EngagedPost): void {
  forgetUnwanted(post.id);
  unwanted.set(({ posts }) => ({ posts: [...posts, post] }));
}

export function reportUnwanted(id: string): void {
  const post = unwanted.get().posts.find(isPost(id));
  if (post) trackEngagement(post, 'feed_not_interested', { creatorId: undefined });
  forgetUnwanted(id);
}

/** False once the report is sent. */
export const useCanUndoUnwanted = (id: string): boolean => useStore(unwanted, ({ posts }) => posts.some(isPost(id)));

// A phone can end a hidden page at any time without notice.
document.addEventListener('visibilitychange', () => {
  if (document.hidden) for (const { id } of unwanted.get().posts) reportUnwanted(id);
});
