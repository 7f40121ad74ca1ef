/*
 * Turns a comment row from the database into the record that clients receive. `COMMENT_COLUMNS`
 * belongs in a SELECT that aliases the comment as `c` and its author as `u`, and `commentRecord`
 * then reads the result by those column names and aliases, so the two must change together. The
 * like count and the reader's own like come from `post_comment_likes` at query time, so liking a
 * comment needs no stored counter.
 */
import type { Row } from '../../../server/bindings.ts';
import { avatarSql } from '../../../server/data/avatar.ts';
import { badgeSql } from '../../../server/data/badge.ts';
import { asText } from '../../../server/values.ts';
import type { CommentRecord } from '../../../shared/wire/comments.ts';
import { getFeedAvatarUrl } from '../../avatarUrl.ts';
import { currentMediaUrl } from '../../media/ownMediaUrl.ts';
import { formatTimestamp, getPublicDisplayName, getPublicUsername } from './fields.ts';

/** The columns of a comment record, from the comment `c` and its author `u`. `?1` is the reader, empty for guests. */
export const COMMENT_COLUMNS = `c.id, c.post_id, c.parent_id, c.body, c.author_id, c.created_at, c.audio_url, c.audio_duration, c.media_url,
    c.media_type, c.poster_url, u.username, u.display_name, ${avatarSql('u')} AS avatar_url, u.video_avatar_url, ${badgeSql('u')} AS is_verified,
    (SELECT COUNT(*) FROM post_comment_likes WHERE comment_id = c.id) AS likes_count,
    EXISTS (SELECT 1 FROM post_comment_likes WHERE comment_id = c.id AND user_id = ?1) AS is_liked`;

/**
 * Optional fields turn empty text into undefined, which `JSON.stringify` leaves out. The flags are
 * compared with exactly 1, because SQLite's EXISTS yields 0 or 1 and not a boolean.
 */
export function commentRecord(row: Row, origin: string): CommentRecord {
  const createdAt = Number(row.created_at);
  // Worked out first because several fields depend on it: an empty body with audio reads "Voice
  // note", while a body of "Hi" with audio keeps its text and still counts as a voice reply.
  const audioUrl = currentMediaUrl(row.audio_url, origin) || undefined;
  return {
    id: asText(row.id),
    postId: asText(row.post_id),
    parentId: asText(row.parent_id) || undefined,
    commentText: asText(row.body) || (audioUrl ? 'Voice note' : ''),
    authorId: asText(row.author_id),
    creatorName: getPublicDisplayName(row),
    username: getPublicUsername(row),
    creatorAvatar: getFeedAvatarUrl(row.avatar_url, row.author_id, origin),
    videoAvatarUrl: currentMediaUrl(row.video_avatar_url, origin),
    isVerified: row.is_verified === 1,
    createdAt,
    timestamp: formatTimestamp(createdAt),
    likesCount: Number(row.likes_count),
    isLikedByMe: row.is_liked === 1,
    isVoiceReply: audioUrl !== undefined,
    audioUrl,
    audioDuration: asText(row.audio_duration) || undefined,
    mediaUrl: currentMediaUrl(row.media_url, origin) || undefined,
    mediaType: (asText(row.media_type) || undefined) as CommentRecord['mediaType'],
    posterUrl: currentMediaUrl(row.poster_url, origin) || undefined,
  };
}
