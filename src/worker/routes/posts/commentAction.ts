/*
 * Validates a member's comment and prepares the writes that store it. The checks on text,
 * attachments, plan and parent run first, and the first failure throws an HttpError. What remains
 * is returned as statements, together with the comment id: the insert, the counter change and any
 * notification. Nothing is written here; running the statements is up to the caller.
 */
import { sha256Hex } from '../../../server/crypto.ts';
import { hasPlan } from '../../../server/data/plans.ts';
import { newId } from '../../../server/ids.ts';
import { asText } from '../../../server/values.ts';
import { COMMENT_MEDIA_TYPES, type CommentMediaType } from '../../../shared/wire/comments.ts';
import { ownMediaUrl } from '../../media/ownMediaUrl.ts';
import { HttpError } from '../../router.ts';
import { adjustCounter, commentAuthor } from './engagementActions.ts';
import { notificationFor } from './engagementNotifications.ts';
import type { MemberAction } from './engagementPost.ts';
import type { ActionWrites } from './engagementSummary.ts';
import { isCommentMedia } from './uploadComment.ts';

const VOICE_FILE = /\.(?:webm|ogg|m4a|mp3|wav)$/;
/**
 * Matches 0:03 to 0:30, so 0:02, 0:31 and 1:00 are refused.
 */
const VOICE_LENGTH = /^0:(?:0[3-9]|[12]\d|30)$/;
const MAX_URL_LENGTH = 2048;

/** The text of a comment that consists of an attachment only. */
const PLACEHOLDERS: Record<CommentMediaType, string> = { image: 'Photo', gif: 'GIF', video: 'Video' };

/**
 * Holds what differs between media and voice notes when checkUploaded runs: the folder, the
 * accepted file names and the error. Both messages go out under the same code.
 */
interface Attachment {
  code: string;
  folder: string;
  isFile(name: string): boolean;
  invalidMessage: string;
  notOwnMessage: string;
}

const MEDIA: Attachment = {
  code: 'INVALID_MEDIA_URL',
  folder: 'comment-media',
  isFile: isCommentMedia,
  invalidMessage: 'The comment attachment URL is invalid.',
  notOwnMessage: 'The comment attachment must be uploaded to Kelumi before posting.',
};
const VOICE: Attachment = {
  code: 'INVALID_AUDIO_URL',
  folder: 'comment-audio',
  isFile: (name) => VOICE_FILE.test(name),
  invalidMessage: 'The voice note URL is invalid.',
  notOwnMessage: 'The voice note must be uploaded to Kelumi before posting.',
};

/** Only files in the commenter's own comment upload folder may be attached. */
function checkUploaded(
  { origin, userId }: MemberAction,
  url: string,
  { code, folder, isFile, invalidMessage, notOwnMessage }: Attachment,
): void {
  // A URL over the limit is not parsed at all and gets the same error as one that cannot be read.
  const own = url.length <= MAX_URL_LENGTH ? ownMediaUrl(url, origin, `users/${userId}/${folder}/`) : null;
  if (!own) throw new HttpError(400, code, invalidMessage);
  if (!own.isOwn || !isFile(own.path)) throw new HttpError(400, code, notOwnMessage);
}

export async function addComment(action: MemberAction): Promise<ActionWrites> {
  const { db, post, userId, body, now } = action;
  const audioUrl = asText(body.audioUrl).trim();
  const audioDuration = asText(body.audioDuration).trim().slice(0, 12);
  if (audioUrl && !VOICE_LENGTH.test(audioDuration))
    throw new HttpError(400, 'VOICE_COMMENT_TOO_LONG', 'Voice comments are limited to 30 seconds.');
  const mediaUrl = asText(body.mediaUrl).trim();
  const requestedType = asText(body.mediaType).trim().slice(0, 12).toLowerCase();
  const mediaType = COMMENT_MEDIA_TYPES.find((type) => type === requestedType);
  // An unknown media type still gets "Photo" here. That carries the request past the check for an
  // empty comment, so that it fails below with the media error instead.
  const placeholder = audioUrl ? 'Voice note' : mediaUrl && PLACEHOLDERS[mediaType ?? 'image'];
  const text = asText(body.text).trim() || placeholder;
  if (!text) throw new HttpError(400, 'EMPTY_COMMENT', 'Write a comment or attach media before sending.');

  if (mediaUrl) {
    checkUploaded(action, mediaUrl, MEDIA);
    if (!mediaType) throw new HttpError(400, MEDIA.code, MEDIA.notOwnMessage);
  }
  // A poster sent with anything but a video is ignored, not refused.
  const posterUrl = mediaUrl && mediaType === 'video' ? asText(body.posterUrl).trim() : '';
  if (posterUrl) checkUploaded(action, posterUrl, MEDIA);
  if (text.length > 2000) throw new HttpError(400, 'COMMENT_TOO_LONG', 'Comments must be 2,000 characters or fewer.');
  if (audioUrl) {
    checkUploaded(action, audioUrl, VOICE);
    if (!(await hasPlan(db, userId, 'voiceComments')))
      throw new HttpError(
        403,
        'COMMENT_CREATOR_PRO_REQUIRED',
        'Voice comments are available with an active Comment Creator Pro subscription.',
      );
  }
  const parentId = asText(body.parentId).trim();
  // The lookup has to find an author for the parent, and a comment on another post does not count.
  // The author found here also receives the notification.
  const parentAuthorId = parentId && (await commentAuthor(action, parentId));
  if (parentId && !parentAuthorId)
    throw new HttpError(404, 'PARENT_COMMENT_NOT_FOUND', "The comment you're replying to could not be found.");

  const key = asText(body.key);
  // Hashed with the author, because everybody can read the ids of others' comments.
  const id = key ? `cmt_${(await sha256Hex(`${userId} ${post.id} ${key}`)).slice(0, 32)}` : newId('cmt');
  // A comment that was already stored returns no statements, so the counter and the notifications
  // stay as they are. Its id is still returned, which lets the response include it.
  if (key && (await db.first('SELECT 1 FROM post_comments WHERE id = ?', id))) return { statements: [], commentId: id };

  // The values follow the order of the columns. There are twelve columns but eleven values,
  // because the status is written into the SQL. Absent attachments are stored as null, not as
  // empty strings.
  const insert = db.db
    .prepare(
      `INSERT INTO post_comments (id, post_id, author_id, parent_id, body, status, created_at, audio_url, audio_duration, media_url, media_type, poster_url)
       VALUES (?, ?, ?, ?, ?, 'published', ?, ?, ?, ?, ?, ?)`,
    )
    .bind(
      id,
      post.id,
      userId,
      parentId || null,
      text,
      now,
      audioUrl || null,
      audioUrl ? audioDuration : null,
      mediaUrl || null,
      (mediaUrl && mediaType) || null,
      posterUrl || null,
    );
  // A reply notifies the author of the parent comment and not the author of the post. Only a
  // top-level comment uses the wording for voice notes.
  const notification = await (parentAuthorId
    ? notificationFor(
        action,
        { recipientId: parentAuthorId, type: 'comment', targetType: 'comment', targetId: parentId },
        (actor) => `${actor} replied to your comment.`,
      )
    : notificationFor(
        action,
        { recipientId: post.author_id, type: 'comment', targetType: 'post', targetId: post.id },
        (actor) => `${actor} ${audioUrl ? 'left a voice note' : 'commented'} on your post.`,
      ));
  // The insert and the counter change belong together: running one without the other would make
  // comments_count disagree with the stored comments.
  return { statements: [insert, adjustCounter(action, 'comments_count'), ...notification], commentId: id };
}
