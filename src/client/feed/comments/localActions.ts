// Comment actions that the API has no routes for. They change only the drawer's list, and the server's next list discards them.

import { DEMO_ACCOUNT } from '#/services/demo/account.ts';
import { notify } from '#/services/lib/index.ts';
import type { PostComment } from '#/services/records.ts';
import { actingCreator } from '#/services/state/actingCreator.ts';
import { quoteComment, repostComment } from '#/services/state/engagement/localPosts.ts';
import type { OpenedPost } from '#/services/state/overlays.ts';
import type { QuoteMedia } from '../useQuoteMedia.ts';
import type { CommentList } from './commentList.ts';
import { editComment, removeComment } from './commentTree.ts';

/**
 * Marks quotes made by publishQuote, which makes them editable. It must not begin with "cmt_", or
 * isSaved would take a local quote for a saved comment.
 */
const QUOTE_ID_PREFIX = 'comment_quote_';

/**
 * Names count only for a comment without an author id. They match when equal to the account's
 * name, or when their lower-case form contains the account's id.
 */
function isDemoAccountComment({ authorId, creatorName }: PostComment): boolean {
  if (authorId) return authorId === DEMO_ACCOUNT.id;
  return creatorName === DEMO_ACCOUNT.name || creatorName.toLowerCase().includes(DEMO_ACCOUNT.id);
}

/** Only local quotes and the demo account's comments can be edited or deleted. */
export const isEditable = (comment: PostComment): boolean => comment.id.startsWith(QUOTE_ID_PREFIX) || isDemoAccountComment(comment);

/**
 * The actions stay bound to this post and this list's edit function, so another post needs its own
 * set.
 */
export function createLocalActions(post: OpenedPost, edit: CommentList['edit']) {
  // Spreads the changes over the comment as it is in the list now, not over the copy that the
  // caller holds, so its other fields keep their current values. An id that is not in the list
  // changes nothing.
  const change = ({ id }: PostComment, changes: Partial<PostComment>) =>
    edit((list) => editComment(list, id, (comment) => ({ ...comment, ...changes })));

  return {
    togglePin(comment: PostComment): void {
      // The new state is derived from the comment passed in, so callers must pass the current one.
      // Other pinned comments stay pinned.
      const isPinned = !comment.isPinned;
      change(comment, { isPinned });
      if (isPinned) notify('Comment pinned to top 📌 Only for you, until the comments reload.', 'gold', { subject: 'pin' });
      else notify('Comment unpinned from top', 'success', { subject: 'pin' });
    },

    toggleCommentRepost(comment: PostComment): void {
      const isRepostedByMe = !comment.isRepostedByMe;
      // A count of 4 becomes 5 on repost and 4 again on undo. The floor keeps a count of 0 from
      // becoming -1.
      const repostsCount = Math.max(0, comment.repostsCount + (isRepostedByMe ? 1 : -1));
      change(comment, { isRepostedByMe, repostsCount });
      if (isRepostedByMe) repostComment(comment, post);
      notify(isRepostedByMe ? 'Comment reposted to home feed' : 'Comment repost removed', 'success', { subject: 'repost' });
    },

    publishQuote(quoted: PostComment, text: string, media?: QuoteMedia): void {
      const { id, name, avatar } = actingCreator();
      // Media without a type counts as an image. A quote without media still gets no media type,
      // because of the `media &&` check below.
      const { type = 'image' } = media ?? {};
      // Has no parent id, so it is a top-level comment. The quoted id, name and text are copied,
      // so later edits of the original do not show in the quote.
      const quote: PostComment = {
        id: `${QUOTE_ID_PREFIX}${Date.now()}`,
        postId: post.id,
        authorId: id,
        creatorName: name,
        creatorAvatar: avatar,
        commentText: text.trim() || 'Quoted comment',
        timestamp: 'Just now',
        createdAt: Date.now(),
        isVerified: false,
        likesCount: 0,
        isLikedByMe: false,
        isVoiceReply: false,
        repostsCount: 0,
        isRepostedByMe: false,
        replies: [],
        quotedComment: { id: quoted.id, creatorName: quoted.creatorName, commentText: quoted.commentText },
        mediaUrl: media?.url,
        mediaType: media && (type === 'gif' ? 'image' : type),
      };
      edit((list) => [quote, ...list]);
      // The feed post gets the trimmed text even if it is empty, and the original media type. The
      // drawer's copy instead falls back to "Quoted comment" and stores a GIF as an image.
      quoteComment(quoted, post, text.trim(), media?.url, media?.type);
      notify('Quoted comment published to home feed', 'success');
    },

    saveCommentEdit(comment: PostComment, text: string): void {
      change(comment, { commentText: text.trim(), isEdited: true });
      notify('Comment updated', 'success');
    },

    confirmCommentDelete({ id }: PostComment): void {
      edit((list) => removeComment(list, id));
      notify('Comment deleted', 'success');
    },
  };
}

/**
 * Derived from the factory, so a new action reaches the sheets without a second declaration.
 */
export type LocalActions = ReturnType<typeof createLocalActions>;

/** Props of the sheets that run one of these actions on a comment. */
export interface CommentSheetProps {
  open: boolean;
  onClose(): void;
  comment: PostComment;
  actions: LocalActions;
}
