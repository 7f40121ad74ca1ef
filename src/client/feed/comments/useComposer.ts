/*
 * Keeps the draft of a text comment with an optional photo, GIF or video, and posts it. A picked
 * file is first checked for whether this device can open it, and only then becomes the attachment,
 * while a video's poster is captured in the background. Posting runs in a fixed order: convert if
 * necessary, upload the media, wait for the poster and upload it, then send the comment with the
 * resulting URLs through the shared comment list. Picking and posting both count as busy, which
 * blocks another submit. The draft is cleared only after the server has answered.
 */
import { useState } from 'react';
import { loadVideoConversion } from '#/client/creation/index.ts';
import { captureFrame, fileKind, pickFiles } from '#/client/kit/index.ts';
import { postComment as sendComment, uploadAttachment, uploadPoster } from '#/services/commentsService.ts';
import { canOpenPicture } from '#/services/device/canOpenPicture.ts';
import { canOpenVideo, UnplayableVideo } from '#/services/device/canOpenVideo.ts';
import { hasCommonCodec } from '#/services/device/videoCodec.ts';
import { notify, notifyFailure } from '#/services/lib/index.ts';
import { retentionTracker } from '#/services/retentionTracker.ts';
import { requireAccount } from '#/services/state/onboarding.ts';
import type { OpenedPost } from '#/services/state/overlays.ts';
import type { CommentMediaType } from '#/shared/wire/comments.ts';
import type { CommentList } from './commentList.ts';
import { useDraft } from './drafts.ts';

/**
 * The part of a comment that a reply needs: the id becomes parentId, and the name appears in the
 * confirmation.
 */
export interface ReplyTarget {
  id: string;
  creatorName: string;
}

/**
 * The voice note hook takes the same props, so both ways of commenting report to the same list and
 * callback.
 */
export interface ComposerProps {
  post: OpenedPost;
  comments: CommentList;
  replyTarget: ReplyTarget | undefined;
  /** Called after the server has saved the comment. */
  onPosted(commentId: string | undefined, repliedTo: ReplyTarget | undefined): void;
}

export interface CommentAttachment {
  file: File;
  type: CommentMediaType;
  /** An early frame of a video, and the same while it is being captured. */
  poster?: Blob;
  /**
   * Posting waits for this promise, so a video sent right after it was picked still gets its
   * poster.
   */
  capture?: Promise<Blob | undefined>;
}

/** The text of a comment that has only an attachment. */
const FALLBACK_TEXT: Record<CommentMediaType, string> = { image: 'Photo', gif: 'GIF', video: 'Video' };

/** Resolves to why the file cannot be attached, if there is a reason. */
async function refusalOf(file: File, type: CommentMediaType): Promise<string | undefined> {
  // The error is only created for its message and is not thrown; a refusal is an ordinary result
  // here.
  if (type === 'video') return (await canOpenVideo(file)) ? undefined : new UnplayableVideo(file.name).message;
  return (await canOpenPicture(file)) ? undefined : 'This photo cannot be opened here. Please choose another one.';
}

/**
 * The conversion code is loaded only when a video has no common codec. Photos, GIFs and other
 * videos are uploaded as they are.
 */
const toUpload = async ({ file, type }: CommentAttachment): Promise<File> =>
  type === 'video' && !(await hasCommonCodec(file)) ? (await loadVideoConversion()).convertVideo(file) : file;

const POSTER = { at: 0.01, maxSide: 480, quality: 0.85 };

/**
 * GIFs are split from other images because they are a media type of their own. The name is checked
 * too, so "dance.GIF" counts as a GIF even if the browser gives it no GIF type.
 */
function attachmentType(file: File): CommentMediaType | undefined {
  const kind = fileKind(file);
  if (kind === 'video') return kind;
  if (kind !== 'image') return undefined;
  return file.type === 'image/gif' || /\.gif$/i.test(file.name) ? 'gif' : 'image';
}

/** The draft comment. Its text and attachment are kept until the server has saved them. */
export function useComposer({ post, comments, replyTarget, onPosted }: ComposerProps) {
  const [text, setText] = useDraft(post.id);
  const [attachment, setAttachment] = useState<CommentAttachment>();
  const [isPosting, setIsPosting] = useState(false);
  // A count instead of a flag, because checks can overlap: with two running, the first to finish
  // takes it from 2 to 1 and the composer stays busy.
  const [checks, setChecks] = useState(0);
  /** Also while a picked file is being checked, because the comment would be posted without it. */
  const isBusy = isPosting || checks > 0;
  const canPost = !isBusy && (text.trim() !== '' || attachment !== undefined);

  // Resolves to true only if a file was attached. A pick without a file ends silently, whereas a
  // wrong kind or an unreadable file is explained in a toast.
  const attachFromGallery = async (): Promise<boolean> => {
    const [file] = await pickFiles({ accept: 'image/*,video/*' });
    if (!file) return false;
    const type = attachmentType(file);
    if (!type) {
      notify('Choose an image, GIF or video for your comment.', 'error');
      return false;
    }
    setChecks((count) => count + 1);
    const refusal = await refusalOf(file, type);
    setChecks((count) => count - 1);
    if (refusal) {
      notify(refusal, 'error');
      return false;
    }
    // The capture is started but not awaited, so the attachment shows at once and gets its poster
    // later.
    const capture = type === 'video' ? captureFrame(file, POSTER) : undefined;
    setAttachment({ file, type, capture });
    notify(type === 'video' ? 'Video attached from gallery 🎥' : 'Photo attached from gallery', 'success', { subject: 'attachment' });
    // The attachment may have been removed or replaced during the capture. The poster is added
    // only if the same file is still attached.
    capture?.then((poster) => setAttachment((current) => (current?.file === file ? { ...current, poster } : current)));
    return true;
  };

  const removeAttachment = () => {
    setAttachment(undefined);
    notify('Media removed', 'success', { subject: 'attachment' });
  };

  const postComment = async () => {
    if (!canPost || !requireAccount('Sign in to comment.')) return;
    // Fixed before the first await, so that the text in the field can later be compared with what
    // was really sent.
    const sent = text.trim();
    setIsPosting(true);
    try {
      const media = attachment && (await uploadAttachment(post.id, await toUpload(attachment), attachment.type));
      const poster = await attachment?.capture;
      const posterUrl = poster && (await uploadPoster(post.id, poster));
      // The server's answer about the type wins over the local guess, except for "audio", which is
      // not a type this comment can carry.
      const mediaType = media && media.mediaType !== 'audio' ? media.mediaType : attachment?.type;
      // With no text and a photo attached, the comment is sent as "Photo". Without an attachment
      // there is always some text, because canPost requires one of the two.
      const response = await comments.send(() =>
        sendComment(post.id, {
          text: sent || (attachment && FALLBACK_TEXT[attachment.type]),
          mediaUrl: media?.mediaUrl,
          mediaType,
          posterUrl,
          parentId: replyTarget?.id,
        }),
      );
      // Keep anything that was typed or attached while the request was in flight.
      setText((current) => (current.trim() === sent ? '' : current));
      // Compared by file and not by object, because adding the poster replaces the attachment
      // object while the file stays the same.
      setAttachment((current) => (current?.file === attachment?.file ? undefined : current));
      // The last comment in the answer is taken as the new one. With an empty or missing list the
      // id is undefined, which onPosted accepts.
      onPosted(response.comments?.at(-1)?.id, replyTarget);
      notify(replyTarget ? `Reply posted to @${replyTarget.creatorName}` : 'Comment posted', 'success', { subject: 'comment' });
      const details = { entityId: post.id, creatorId: post.creator.id, category: post.category };
      // The comment is already saved at this point, so a failed tracking call must not reach the
      // catch below and be reported as a failed comment.
      retentionTracker.event({ event: 'comment_create', ...details }).catch(() => {});
    } catch (error) {
      // The text and attachment are left alone, so the same comment can be submitted again.
      notifyFailure(error, 'Your comment could not be saved. Please try again.', { subject: 'comment' });
    }
    setIsPosting(false);
  };

  return { text, setText, attachment, attachFromGallery, removeAttachment, canPost, isBusy, postComment };
}

export type ComposerState = ReturnType<typeof useComposer>;
