/*
 * Lists the comments a creator has made, each as a card that leads to the post it was made on.
 * CommentsTab requests them by creator id and settles the loading, failed and empty cases in that
 * order before it maps the entries to cards. The cards hold no state of their own.
 */
import { Heart, MessageCircle, Mic } from 'lucide-react';
import { EmptyState, MediaThumb } from '#/client/kit/index.ts';
import { isNotFound } from '#/services/api/lookUp.ts';
import { getCreatorComments } from '#/services/commentsService.ts';
import { formatHandle, useRequest } from '#/services/lib/index.ts';
import { openPostById } from '#/services/state/openPostById.ts';
import type { CreatorCommentEntry } from '#/shared/wire/comments.ts';
import { LoadFailed, Loading } from './listStates.tsx';

export function CommentsTab({ creatorId }: { creatorId: string }) {
  const { data, error, isLoading, reload } = useRequest(
    creatorId,
    () => getCreatorComments(creatorId),
    '[KELUMI] Could not load creator comment history',
  );
  if (isLoading) return <Loading>Loading comments…</Loading>;
  // A not-found error is not offered for retry. It falls through to the next check, where missing
  // data gives the empty state.
  if (error && !isNotFound(error)) return <LoadFailed title="Could not load creator comments." onRetry={reload} />;
  // Covers both missing data and an empty list.
  if (!data?.length) {
    return (
      <EmptyState icon={MessageCircle} title="No comments yet">
        Comments made on posts and discussions will appear here.
      </EmptyState>
    );
  }
  return (
    <div className="grid grid-cols-1 gap-2.5 p-4">
      {data.map((entry) => (
        <CommentCard key={entry.comment.id} {...entry} />
      ))}
    </div>
  );
}

/**
 * The whole card is one button, so its parts are laid out with spans: HTML allows only phrasing
 * content inside a button. It opens the parent post by id and does not pass on which comment was
 * pressed.
 */
function CommentCard({ comment, parentPost: { id, creator } }: CreatorCommentEntry) {
  // Text, media and audio are independent and each is left out when empty. A mediaType other than
  // 'video' is shown as an image. The heading names the post's creator by username, then by name,
  // and falls back to the word "post".
  const { commentText, timestamp, mediaUrl, mediaType, posterUrl, audioUrl, likesCount } = comment;
  return (
    <button
      type="button"
      onClick={() => openPostById(id)}
      className="surface grid grid-cols-1 gap-2.5 p-4 text-left transition-colors hover:bg-raised"
    >
      <span className="flex justify-between gap-3 text-sm text-muted">
        <span className="truncate">
          Comment on <span className="font-bold text-white">{formatHandle(creator.username || creator.name || 'post')}</span>
        </span>
        <span className="shrink-0">{timestamp || 'Recent'}</span>
      </span>
      {commentText && (
        <span dir="auto" className="border-s-2 border-amber ps-3 whitespace-pre-line text-white">
          {commentText}
        </span>
      )}
      {mediaUrl && (
        <MediaThumb
          src={mediaUrl}
          poster={posterUrl}
          kind={mediaType === 'video' ? 'video' : 'image'}
          alt="Attachment"
          className="size-28 rounded-card"
        />
      )}
      <span className="flex items-center gap-1.5 text-sm font-semibold text-muted tabular-nums">
        <Heart aria-hidden size={15} />
        {likesCount}
        <span className="sr-only"> likes</span>
        {audioUrl && (
          <>
            <Mic aria-hidden size={15} className="ml-3" />
            Audio Clip
          </>
        )}
      </span>
    </button>
  );
}
