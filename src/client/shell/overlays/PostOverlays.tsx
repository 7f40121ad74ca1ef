import { CommentsDrawer, PostShareModal, ShareModal } from '#/client/feed/index.ts';
import { Opening, useLast } from '#/client/kit/index.ts';
import { currentUserId } from '#/services/accountScope.ts';
import { notify, useStore } from '#/services/lib/index.ts';
import { quoteComment, repostComment, repostPost } from '#/services/state/engagement/localPosts.ts';
import { closeComments, closePostShare, closeShareApp, overlays } from '#/services/state/overlays.ts';
import { openTip } from '#/services/state/tip.ts';
import { startWatermarkedExport } from '../export/exportRunner.ts';

export function Comments() {
  const { post, commentId } = useStore(overlays, (state) => ({ post: state.commentsPost, commentId: state.highlightedCommentId }));
  if (!post) return null;
  return (
    <Opening onGiveUp={closeComments}>
      {() => (
        <CommentsDrawer
          key={post.id}
          post={post}
          viewerUserId={currentUserId()}
          highlightedCommentId={commentId ?? undefined}
          onClose={closeComments}
          onAddToast={notify}
          onTipClick={openTip}
          onRepostComment={repostComment}
          onQuoteComment={quoteComment}
        />
      )}
    </Opening>
  );
}

export function PostShare() {
  const shared = useStore(overlays, (state) => state.sharedPost);
  const post = useLast(shared);
  if (!post) return null;
  return (
    <Opening isOpen={shared !== null} onGiveUp={closePostShare}>
      {(isHere) => (
        <PostShareModal
          isOpen={isHere && shared !== null}
          post={post}
          onClose={closePostShare}
          onStartDownload={(exported) => {
            closePostShare();
            startWatermarkedExport(exported);
          }}
          onAddToast={notify}
          onRepost={repostPost}
        />
      )}
    </Opening>
  );
}

export function ShareApp() {
  const { isOpen, prompt } = useStore(overlays, (state) => ({ isOpen: state.isShareAppOpen, prompt: state.installPrompt }));
  if (!isOpen) return null;
  return (
    <Opening onGiveUp={closeShareApp}>
      {() => <ShareModal onClose={closeShareApp} onAddToast={notify} deferredInstallPrompt={prompt} />}
    </Opening>
  );
}
