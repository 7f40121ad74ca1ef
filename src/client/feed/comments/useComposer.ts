import { useState } from 'react';
import { captureFrame, fileKind, pickFiles } from '#/client/kit/index.ts';
import { currentUserId } from '#/services/accountScope.ts';
import { engage } from '#/services/engage.ts';
import { failureText } from '#/services/lib/index.ts';
import { retentionTracker } from '#/services/retentionTracker.ts';
import type { CommentMediaType } from '#/shared/wire/comments.ts';
import type { AddToast } from '../types.ts';
import type { CommentList } from './commentList.ts';
import type { CommentedPost } from './drawer.ts';
import { uploadAttachment } from './uploads.ts';

export interface ReplyTarget {
  id: string;
  creatorName: string;
}

export interface ComposerProps {
  post: CommentedPost;
  comments: CommentList;
  replyTarget: ReplyTarget | undefined;
  /** The server has the comment. */
  onPosted(commentId: string | undefined, answered: ReplyTarget | undefined): void;
  onAddToast: AddToast;
}

export interface CommentAttachment {
  file: File;
  type: CommentMediaType;
  /** An early frame of a clip. */
  poster?: Blob;
}

/** What a comment without words says. */
const STAND_INS: Record<CommentMediaType, string> = { image: 'Photo', gif: 'GIF', video: 'Video' };

const POSTER = { at: 0.01, longest: 480, quality: 0.85 };

function attachmentType(file: File): CommentMediaType | undefined {
  const kind = fileKind(file);
  if (kind === 'video') return kind;
  if (kind !== 'image') return undefined;
  return file.type === 'image/gif' || /\.gif$/i.test(file.name) ? 'gif' : 'image';
}

/** The text and the attachment of the comment that is being written. Both stay until the server has them. */
export function useComposer({ post, comments, replyTarget, onPosted, onAddToast }: ComposerProps) {
  const [text, setText] = useState('');
  const [attachment, setAttachment] = useState<CommentAttachment>();
  const [isPosting, setIsPosting] = useState(false);
  const canPost = !isPosting && (text.trim() !== '' || attachment !== undefined);

  const attachFromGallery = async (): Promise<boolean> => {
    const [file] = await pickFiles({ accept: 'image/*,video/*' });
    if (!file) return false;
    const type = attachmentType(file);
    if (!type) {
      onAddToast('Choose an image, GIF or video for your comment.', 'gold');
      return false;
    }
    setAttachment({ file, type });
    onAddToast(type === 'video' ? 'Video attached from gallery 🎥' : 'Photo attached from gallery', 'success');
    if (type === 'video')
      captureFrame(file, POSTER).then((poster) => setAttachment((now) => (now?.file === file ? { ...now, poster } : now)));
    return true;
  };

  const removeAttachment = () => {
    setAttachment(undefined);
    onAddToast('Media removed', 'success');
  };

  const postComment = async () => {
    if (!canPost) return;
    const sent = text.trim();
    setIsPosting(true);
    try {
      const media = attachment && (await uploadAttachment(post.id, attachment.file, attachment.type));
      const mediaType = media && media.mediaType !== 'audio' ? media.mediaType : attachment?.type;
      const answer = await comments.send(() =>
        engage(post.id, 'comment', {
          text: sent || (attachment && STAND_INS[attachment.type]),
          mediaUrl: media?.mediaUrl,
          mediaType,
          parentId: replyTarget?.id,
        }),
      );
      // What was typed or chosen in the meantime belongs to the next comment.
      setText((now) => (now.trim() === sent ? '' : now));
      setAttachment((now) => (now?.file === attachment?.file ? undefined : now));
      onPosted(answer.comments?.at(-1)?.id, replyTarget);
      onAddToast(replyTarget ? `Reply posted to @${replyTarget.creatorName}` : 'Comment posted', 'success');
      if (currentUserId()) {
        const about = { entityId: post.id, creatorId: post.creator.id, category: post.category };
        retentionTracker.event({ event: 'comment_create', ...about }).catch(() => {});
      }
    } catch (error) {
      onAddToast(failureText(error, 'Your comment could not be saved. Please try again.'), 'gold');
    }
    setIsPosting(false);
  };

  return { text, setText, attachment, attachFromGallery, removeAttachment, canPost, isPosting, postComment };
}

export type ComposerState = ReturnType<typeof useComposer>;
