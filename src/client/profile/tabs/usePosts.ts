import { useEffect, useEffectEvent, useState } from 'react';
import { feedService } from '#/services/feedService.ts';
import { latestOnly, usePoll } from '#/services/lib/index.ts';
import type { CreatorProfile, FeedPost } from '#/services/records.ts';
import { updatePost, withRecentUpdates } from '#/services/state/posts.ts';

const REFRESH_MS = 15_000;

export interface Posts {
  /** Undefined until a load has succeeded. */
  list: FeedPost[] | undefined;
  hasFailed: boolean;
  reload(): void;
}

/** Keeps a profile's posts fresh while the page is visible. A failed refresh keeps the list. */
export function usePosts(load: () => Promise<FeedPost[]>): Posts {
  const [list, setList] = useState<FeedPost[]>();
  const [hasFailed, setFailed] = useState(false);
  const [loads] = useState(latestOnly);
  const reload = () => {
    const isLatest = loads.start();
    setFailed(false);
    return load().then(
      (posts) => isLatest() && setList(posts),
      (error: unknown) => {
        console.warn('[ProfilePage] Could not refresh published creator posts', error);
        if (isLatest()) setFailed(true);
      },
    );
  };
  usePoll(reload, REFRESH_MS, { whenVisible: true });
  const onReturn = useEffectEvent(reload);
  useEffect(() => {
    const events = ['focus', 'online'];
    const listener = () => onReturn();
    for (const name of events) window.addEventListener(name, listener);
    return () => {
      for (const name of events) window.removeEventListener(name, listener);
    };
  }, []);
  return { list, hasFailed, reload };
}

/** The user's own posts. Brings the copies in other lists up to date, because the profile prefers Home's. */
export async function loadOwnPosts(): Promise<FeedPost[]> {
  const request = feedService.getMyPosts(100).then((posts) => ({ posts }));
  const { posts } = await withRecentUpdates('posts', request);
  for (const { id, caption, likes, commentsCount } of posts) updatePost(id, { caption, likes, commentsCount });
  return posts;
}

/** Tries the id and then the handle, because some cards carry an id that the server does not know. Throws if one failed and none had posts. */
export async function loadCreatorPosts({ id, username }: Pick<CreatorProfile, 'id' | 'username'>): Promise<FeedPost[]> {
  let failure: unknown;
  for (const candidate of new Set([id, username])) {
    try {
      const posts = await feedService.getCreatorPosts(candidate);
      if (posts.length > 0) return posts;
    } catch (error) {
      failure = error;
    }
  }
  if (failure) throw failure;
  return [];
}
