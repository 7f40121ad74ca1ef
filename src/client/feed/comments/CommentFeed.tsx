/*
 * Chooses what the comment area shows and keeps no state of its own. The checks run in a fixed
 * order: loading, failure, empty, then the list. Loading more and retrying are left to the parent
 * through callbacks, and each comment in the list draws its own replies.
 */
import { MessageCircle, WifiOff } from 'lucide-react';
import { Button, EmptyState, Skeleton } from '#/client/kit/index.ts';
import type { PostComment } from '#/services/records.ts';
import { CommentItem } from './CommentItem.tsx';

interface CommentFeedProps {
  comments: PostComment[];
  /** How many comments are loaded but not shown yet. */
  remaining: number;
  /** The server has more comments than were loaded. */
  hasMore: boolean;
  isLoading: boolean;
  hasFailed: boolean;
  /**
   * Serves both kinds of "more": comments already loaded and comments still on the server. The
   * button shows a number only for the first kind, so with `remaining` at 0 and `hasMore` set it
   * has none.
   */
  onMore(): void;
  onRetry(): void;
}

/** The comment list, or its loading, error or empty state. */
export function CommentFeed({ comments, remaining, hasMore, isLoading, hasFailed, onMore, onRetry }: CommentFeedProps) {
  // Comes first, so that a list that is still loading is not called empty and an earlier failure
  // does not hide a new attempt.
  if (isLoading) return <DelayedSkeleton />;
  // Has to precede the empty check, or a failed load without comments would invite the user to
  // start the conversation.
  if (hasFailed)
    return (
      <EmptyState icon={WifiOff} title="Could not load comments." action={<Button onClick={onRetry}>Try again</Button>}>
        Check your connection.
      </EmptyState>
    );
  if (comments.length === 0) return <EmptyState icon={MessageCircle} title="No comments yet. Start the conversation!" />;
  return (
    <div className="transition-opacity duration-200 starting:opacity-0">
      <ul>
        {comments.map((comment) => (
          <CommentItem key={comment.id} comment={comment} />
        ))}
      </ul>
      {(remaining > 0 || hasMore) && (
        <Button fullWidth onClick={onMore} className="mt-3">
          Read more comments{remaining > 0 && ` (${remaining} remaining)`}
        </Button>
      )}
    </div>
  );
}

/** Fades in after a delay, so that it does not flash when the list loads quickly. */
function DelayedSkeleton() {
  // The delay and the fade take 150 ms each: a load that ends after 100 ms shows no skeleton, and
  // a slow one shows it fully after 300 ms.
  return (
    <div role="status" aria-label="Loading comments" className="transition-opacity delay-150 duration-150 starting:opacity-0">
      <CommentSkeletonRow />
      <CommentSkeletonRow />
      <CommentSkeletonRow />
    </div>
  );
}

function CommentSkeletonRow() {
  return (
    <div className="flex gap-3 py-3">
      <Skeleton className="size-9 shrink-0 rounded-full" />
      <div className="flex flex-1 flex-col gap-2">
        <div className="flex items-center gap-2">
          <Skeleton className="h-3.5 w-28 rounded-full" />
          <Skeleton className="size-1 rounded-full" />
          <Skeleton className="h-3 w-10 rounded-full" />
        </div>
        <Skeleton className="h-3 w-full rounded-full" />
        <Skeleton className="h-3 w-11/12 rounded-full" />
      </div>
      <Skeleton className="size-5 shrink-0 rounded-card" />
    </div>
  );
}
