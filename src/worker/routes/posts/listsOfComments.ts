import type { Row } from '../../../server/bindings.ts';
import { hasActiveCreatorBadge } from '../../../server/data/badge.ts';
import type { UserRow } from '../../../server/data/users.ts';
import { asText, clampLimit } from '../../../server/values.ts';
import type { CommentedPost, CreatorComment, CreatorCommentList } from '../../../shared/wire/posts.ts';
import { getFeedAvatarUrl } from '../../avatarUrl.ts';
import { requestOrigin } from '../../origin.ts';
import { type Call, HttpError } from '../../router.ts';
import { authenticateRequest } from '../../session.ts';
import { successResponse } from '../../utils.ts';
import { formatTimestamp, getPublicDisplayName } from './fields.ts';
import { parseMediaUrls, postCreator } from './postRecord.ts';

const COMMENTS_SQL = `SELECT c.id AS comment_id, c.parent_id, c.body, c.created_at AS commented_at, c.audio_url, c.audio_duration,
    c.media_url, c.media_type AS comment_media_type,
    (SELECT COUNT(*) FROM post_comment_likes WHERE comment_id = c.id) AS comment_likes,
    EXISTS (SELECT 1 FROM post_comment_likes WHERE comment_id = c.id AND user_id = ?1) AS is_liked,
    p.id, p.author_id, p.caption, p.media_urls_json, p.media_type, p.poster_url, p.likes_count, p.created_at,
    u.username, u.display_name, u.avatar_url, u.video_avatar_url, u.bio, u.location
  FROM post_comments c CROSS JOIN posts p ON p.id = c.post_id CROSS JOIN users u ON u.id = p.author_id
  WHERE c.author_id = ?2 AND c.status = 'published' AND p.status = 'published' AND u.status = 'active'
  ORDER BY c.created_at DESC, c.id DESC LIMIT ?3`;

function creatorComment(row: Row, creator: UserRow, isVerified: boolean, origin: string): CreatorComment {
  return {
    id: asText(row.comment_id),
    postId: asText(row.id),
    parentId: asText(row.parent_id) || undefined,
    authorId: creator.id,
    creatorName: getPublicDisplayName(creator),
    creatorAvatar: getFeedAvatarUrl(creator.avatar_url, creator.id, origin),
    commentText: asText(row.body) || (row.audio_url ? 'Voice note' : ''),
    timestamp: formatTimestamp(Number(row.commented_at)),
    createdAt: Number(row.commented_at),
    isVerified,
    likesCount: Number(row.comment_likes),
    isLikedByMe: row.is_liked === 1,
    isVoiceReply: Boolean(row.audio_url),
    audioUrl: asText(row.audio_url) || undefined,
    audioDuration: asText(row.audio_duration) || undefined,
    mediaUrl: asText(row.media_url) || undefined,
    mediaType: asText(row.comment_media_type) || undefined,
    repostsCount: 0,
    isRepostedByMe: false,
  };
}

function commentedPost(row: Row, origin: string): CommentedPost {
  const creator = postCreator(row, origin, { tippedKobo: 0 });
  return {
    id: asText(row.id),
    creator: { ...creator, videoAvatarUrl: creator.videoAvatarUrl ?? undefined },
    caption: asText(row.caption),
    mediaUrls: parseMediaUrls(row.media_urls_json),
    mediaType: asText(row.media_type) || 'image',
    posterUrl: asText(row.poster_url) || undefined,
    isVideo: row.media_type === 'video',
    likes: Number(row.likes_count),
    commentsCount: 0,
    shares: 0,
    timestamp: formatTimestamp(Number(row.created_at)),
    createdAt: Number(row.created_at),
    category: 'General',
  };
}

/** What a creator commented, each with the post it stands under. */
export async function listCreatorComments({ request, url, env, db, params }: Call): Promise<Response> {
  const creator = await db.findUserByIdentifier(params.identifier ?? '');
  if (creator?.status !== 'active') throw new HttpError(404, 'NOT_FOUND', 'Creator not found.');
  const readerId = (await authenticateRequest(request, env, db))?.userId ?? '';
  const limit = clampLimit(url.searchParams.get('limit'), 100, 1, 200);
  const [rows, isVerified] = await Promise.all([db.list(COMMENTS_SQL, readerId, creator.id, limit), hasActiveCreatorBadge(db, creator.id)]);
  const origin = requestOrigin(request, env);
  const comments = rows.map((row) => ({
    comment: creatorComment(row, creator, isVerified, origin),
    parentPost: commentedPost(row, origin),
    postId: asText(row.id),
  }));
  return successResponse({ creatorId: creator.id, comments } satisfies CreatorCommentList);
}
