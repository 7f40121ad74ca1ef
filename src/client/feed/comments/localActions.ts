// What happens to comments on this device only: the server has no word for it, and its next list takes it back.

import { DEMO_ACCOUNT } from '#/services/demo/creators.ts';
import type { PostComment } from '#/services/records.ts';
import { actingCreator } from '#/services/state/actingCreator.ts';
import type { CommentList } from './commentList.ts';
import { editComment, removeComment } from './commentTree.ts';
import type { CommentsDrawerProps } from './drawer.ts';

export interface QuoteMedia {
  url: string;
  type: 'image' | 'video' | 'audio' | 'gif';
}

const QUOTE_ID = 'comment_quote_';

export function isDemoAccountComment({ authorId, creatorName }: PostComment): boolean {
  if (authorId) return authorId === DEMO_ACCOUNT.id;
  return creatorName === DEMO_ACCOUNT.name || creatorName.toLowerCase().includes(DEMO_ACCOUNT.id);
}

/** Whether the comment can be changed: quotes can, which are on this device only, and what the demo account says. */
export const isEditable = (comment: PostComment): boolean => comment.id.startsWith(QUOTE_ID) || isDemoAccountComment(comment);

type Host = Pick<CommentsDrawerProps, 'post' | 'onAddToast' | 'onRepostComment' | 'onQuoteComment'> & Pick<CommentList, 'edit'>;

export function createLocalActions({ post, edit, onAddToast, onRepostComment, onQuoteComment }: Host) {
  const change = ({ id }: PostComment, changes: Partial<PostComment>) =>
    edit((list) => editComment(list, id, (comment) => ({ ...comment, ...changes })));

  return {
    togglePin(comment: PostComment): void {
      const isPinned = !comment.isPinned;
      change(comment, { isPinned });
      if (isPinned) onAddToast('Comment pinned to top 📌', 'gold');
      else onAddToast('Comment unpinned from top', 'success');
    },

    toggleCommentRepost(comment: PostComment): void {
      const isRepostedByMe = !comment.isRepostedByMe;
      const repostsCount = Math.max(0, comment.repostsCount + (isRepostedByMe ? 1 : -1));
      change(comment, { isRepostedByMe, repostsCount });
      if (isRepostedByMe) onRepostComment?.(comment, post);
      onAddToast(isRepostedByMe ? 'Comment reposted to home feed' : 'Comment repost removed', 'success');
    },

    publishQuote(quoted: PostComment, text: string, media?: QuoteMedia): void {
      const { id, name, avatar } = actingCreator();
      const { type = 'image' } = media ?? {};
      const quote: PostComment = {
        id: `${QUOTE_ID}${Date.now()}`,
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
      onQuoteComment?.(quoted, post, text.trim(), media?.url, media?.type);
      onAddToast('Quoted comment published to home feed', 'success');
    },

    saveCommentEdit(comment: PostComment, text: string): void {
      change(comment, { commentText: text.trim(), isEdited: true });
      onAddToast('Comment updated', 'success');
    },

    confirmCommentDelete({ id }: PostComment): void {
      edit((list) => removeComment(list, id));
      onAddToast('Comment deleted', 'success');
    },
  };
}

export type LocalActions = ReturnType<typeof createLocalActions>;
