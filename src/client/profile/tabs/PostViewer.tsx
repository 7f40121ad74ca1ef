/*
 * Shows a single post full screen, as a feed card under a bar that leads back to the profile. The
 * post lives in a small store created on mount and registered with the shared post lists, and the
 * card renders whatever that store holds. The viewer closes through onClose, from the bar, from
 * FullScreen or when its post is reported gone.
 */
import { ChevronLeft } from 'lucide-react';
import { useEffect, useEffectEvent, useState } from 'react';
import { FeedCard } from '#/client/feed/index.ts';
import { FullScreen, LazyBoundary, loadFailure } from '#/client/kit/index.ts';
import { createStore, useStore } from '#/services/lib/index.ts';
import { postGone } from '#/services/postGone.ts';
import type { FeedPost } from '#/services/records.ts';
import { registerPostList } from '#/services/state/posts.ts';

export default function PostViewer({ open, onClose, initialPost }: { open: boolean; onClose(): void; initialPost: FeedPost }) {
  // Its own copy, because removing the bookmark takes the post out of the saved list.
  const [copy] = useState(() => createStore({ post: initialPost }));
  // 'post' names the field of the store that holds the post.
  useEffect(() => registerPostList(copy, 'post'), [copy]);
  const post = useStore(copy, (state) => state.post);
  // Compares with the post and calls the onClose of the latest render, so the subscription below
  // can be made once. Ids of other posts are ignored.
  const closeIfGone = useEffectEvent((postId: string) => {
    if (postId === post.id) onClose();
  });
  useEffect(() => postGone.subscribe((postId) => closeIfGone(postId)), []);
  return (
    <FullScreen open={open} onClose={onClose} title="Post Detail" bare>
      <div className="sticky top-0 z-20 flex items-center justify-between border-b border-hairline bg-ground pt-[env(safe-area-inset-top)] pr-5 pl-2">
        <button type="button" onClick={onClose} className="my-1.5 flex h-11 items-center gap-1 rounded-full pr-4 pl-1 font-bold text-white">
          <ChevronLeft aria-hidden size={22} />
          Back to Profile
        </button>
        <span aria-hidden className="text-sm font-semibold text-muted">
          Post Detail
        </span>
      </div>
      <LazyBoundary errorFallback={loadFailure}>
        <FeedCard post={post} />
      </LazyBoundary>
    </FullScreen>
  );
}
