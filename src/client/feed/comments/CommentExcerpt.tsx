/*
 * Shows a comment's author and the start of its text, cutting the name to one line and the text to
 * three, so that a long comment cannot push the sheet's other content away.
 */
import { Avatar } from '#/client/kit/index.ts';
import type { PostComment } from '#/services/records.ts';

/** A short preview of the comment that a sheet refers to. */
export function CommentExcerpt({ comment }: { comment: PostComment }) {
  return (
    <div className="flex gap-3 rounded-card bg-card p-3.5">
      <Avatar src={comment.creatorAvatar} person={comment.creatorName} size={32} />
      <div className="min-w-0">
        <p dir="auto" className="truncate text-left text-sm font-bold text-white">
          @{comment.creatorName}
        </p>
        <p dir="auto" className="line-clamp-3 text-sm text-soft">
          &quot;{comment.commentText}&quot;
        </p>
      </div>
    </div>
  );
}
