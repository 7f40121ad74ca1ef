/*
 * Binds the comments drawer, the post share sheet and the app share sheet to the overlays store.
 * Each reads its own part of the state and closes through a store action.
 */
import { CommentsDrawer, PostShareModal, ShareModal } from '#/client/feed/index.ts';
import { LazyOverlay, OverlaySlot } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { closeComments, closePostShare, closeShareApp, overlays } from '#/services/state/overlays.ts';
import { exportPost } from './Export.tsx';

/**
 * The key remounts the drawer for another post, so no local state carries over from the previous
 * one.
 */
export function Comments() {
  const { post, commentId } = useStore(overlays, (state) => ({ post: state.commentsPost, commentId: state.highlightedCommentId }));
  if (!post) return null;
  return (
    <LazyOverlay onCancel={closeComments}>
      <CommentsDrawer key={post.id} post={post} highlightedCommentId={commentId ?? undefined} onClose={closeComments} />
    </LazyOverlay>
  );
}

export function PostShare() {
  // The shared post doubles as the open flag, and the slot passes it on to the child as post.
  const shared = useStore(overlays, (state) => state.sharedPost);
  return (
    <OverlaySlot open={shared} onClose={closePostShare}>
      {(isOpen, post) => (
        <PostShareModal
          isOpen={isOpen}
          post={post}
          onClose={closePostShare}
          onStartDownload={(exported) => {
            // The sheet closes first; the export then runs on without being awaited.
            closePostShare();
            exportPost(exported);
          }}
        />
      )}
    </OverlaySlot>
  );
}

export function ShareApp() {
  const isOpen = useStore(overlays, (state) => state.isShareAppOpen);
  if (!isOpen) return null;
  return (
    <LazyOverlay onCancel={closeShareApp}>
      <ShareModal onClose={closeShareApp} />
    </LazyOverlay>
  );
}
