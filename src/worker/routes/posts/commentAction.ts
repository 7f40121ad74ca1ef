import { newId } from '../../../server/ids.ts';
import { asText } from '../../../server/values.ts';
import { COMMENT_MEDIA_TYPES, type CommentMediaType } from '../../../shared/wire/comments.ts';
import { ownMediaUrl } from '../../media/ownMediaUrl.ts';
import { hasPlan } from '../../plans.ts';
import { HttpError } from '../../router.ts';
import { commentAuthor, type MemberAction, moveCounter, refuseBlocked } from './engagementActions.ts';
import { noticeOf } from './engagementNotices.ts';
import type { Deed } from './engagementSummary.ts';

const MEDIA_FILE = /\.(?:jpe?g|png|webp|gif|avif|hei[cf]|bmp|tiff?|mp4|mov|webm|m4v|3gp|bin)$/i;
const VOICE_FILE = /\.(?:webm|ogg|m4a|mp3|wav)$/;
const VOICE_LENGTH = /^0:(?:0[3-9]|[12]\d|30)$/;
const LONGEST_URL = 2048;

const STAND_INS: Record<CommentMediaType, string> = { image: 'Photo', gif: 'GIF', video: 'Video' };

interface Attachment {
  code: string;
  folder: string;
  file: RegExp;
  unreadable: string;
  foreign: string;
}

const MEDIA: Attachment = {
  code: 'INVALID_MEDIA_URL',
  folder: 'comment-media',
  file: MEDIA_FILE,
  unreadable: 'The comment attachment URL is invalid.',
  foreign: 'The comment attachment must be uploaded to Kelumi before posting.',
};
const VOICE: Attachment = {
  code: 'INVALID_AUDIO_URL',
  folder: 'comment-audio',
  file: VOICE_FILE,
  unreadable: 'The voice note URL is invalid.',
  foreign: 'The voice note must be uploaded to Kelumi before posting.',
};

/** Only what the commenter uploaded for comments may be attached. */
function checkUploaded({ origin, userId }: MemberAction, url: string, { code, folder, file, unreadable, foreign }: Attachment): void {
  const own = url.length <= LONGEST_URL ? ownMediaUrl(url, origin, `users/${userId}/${folder}/`) : null;
  if (!own) throw new HttpError(400, code, unreadable);
  if (!own.isOwn || !file.test(own.path)) throw new HttpError(400, code, foreign);
}

export async function addComment(action: MemberAction): Promise<Deed> {
  const { db, post, userId, body, now } = action;
  await refuseBlocked(action);

  const audioUrl = asText(body.audioUrl).trim();
  const audioDuration = asText(body.audioDuration).trim().slice(0, 12);
  if (audioUrl && !VOICE_LENGTH.test(audioDuration))
    throw new HttpError(400, 'VOICE_COMMENT_TOO_LONG', 'Voice comments are limited to 30 seconds.');
  const mediaUrl = asText(body.mediaUrl).trim();
  const mediaType = COMMENT_MEDIA_TYPES.find((type) => type === asText(body.mediaType).trim().toLowerCase());
  const standIn = audioUrl ? 'Voice note' : mediaUrl && STAND_INS[mediaType ?? 'image'];
  const text = asText(body.text).trim() || standIn;
  if (!text) throw new HttpError(400, 'EMPTY_COMMENT', 'Write a comment or attach media before sending.');

  if (mediaUrl) {
    checkUploaded(action, mediaUrl, MEDIA);
    if (!mediaType) throw new HttpError(400, MEDIA.code, MEDIA.foreign);
  }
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
  const parentAuthorId = parentId && (await commentAuthor(action, parentId));
  if (parentId && !parentAuthorId)
    throw new HttpError(404, 'PARENT_COMMENT_NOT_FOUND', "The comment you're replying to could not be found.");

  const id = newId('cmt');
  const insert = db.db
    .prepare(
      `INSERT INTO post_comments (id, post_id, author_id, parent_id, body, status, created_at, audio_url, audio_duration, media_url, media_type)
       VALUES (?, ?, ?, ?, ?, 'published', ?, ?, ?, ?, ?)`,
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
    );
  const notice = await (parentAuthorId
    ? noticeOf(
        action,
        { recipientId: parentAuthorId, type: 'comment', targetType: 'comment', targetId: parentId },
        (actor) => `${actor} replied to your comment.`,
      )
    : noticeOf(
        action,
        { recipientId: post.author_id, type: 'comment', targetType: 'post', targetId: post.id },
        (actor) => `${actor} ${audioUrl ? 'left a voice note' : 'commented'} on your post.`,
      ));
  return { statements: [insert, moveCounter(action, 'comments_count'), ...notice], commentId: id };
}
