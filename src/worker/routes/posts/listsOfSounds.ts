/*
 * Lists the sounds a signed-in user has saved, latest first. A sound has no audio file of its own
 * here: it is derived from the reel it was saved from, whose first media URL serves as both audio
 * and video. Reels that yield no media URL are left out.
 */
import type { Row } from '../../../server/bindings.ts';
import { avatarSql } from '../../../server/data/avatar.ts';
import { asText } from '../../../server/values.ts';
import { LOGO_URL } from '../../../shared/logo.ts';
import type { SavedSound } from '../../../shared/wire/posts.ts';
import { getFeedAvatarUrl } from '../../avatarUrl.ts';
import { NOT_BLOCKED } from '../../feedSql.ts';
import type { Call } from '../../router.ts';
import { requireUser } from '../../session.ts';
import { successResponse } from '../../utils.ts';
import { postMedia } from './postRecord.ts';

/**
 * The limit applies before reels without media are dropped, so the response can hold fewer than
 * 200 sounds even if more are saved.
 */
const SAVED_SOUNDS_SQL = `SELECT p.id, p.author_id, p.music_title, p.duration_seconds, p.poster_url, p.media_urls_json, p.allow_sound_reuse,
    u.username, u.display_name, ${avatarSql('u')} AS avatar_url
  FROM user_saved_sounds s CROSS JOIN posts p ON p.id = s.post_id CROSS JOIN users u ON u.id = p.author_id
  WHERE s.user_id = ?1 AND p.status = 'published' AND p.post_type = 'reel' AND p.media_type = 'video' AND u.status = 'active'
    AND ${NOT_BLOCKED}
  ORDER BY s.created_at DESC, s.rowid DESC LIMIT 200`;

function formatDuration(seconds: number): string {
  // Written as a negation so that `NaN` also gives the dash; `seconds <= 0` would let it through.
  if (!(seconds > 0)) return '—';
  // 125.7 seconds gives 2 minutes and a remainder of 5.7, shown as `2:05`.
  return `${Math.floor(seconds / 60)}:${String(Math.floor(seconds % 60)).padStart(2, '0')}`;
}

function savedSound(row: Row, url: string, posterUrl: string | undefined, origin: string): SavedSound {
  const reelId = asText(row.id);
  const username = asText(row.username);
  const title = asText(row.music_title);
  // A blank title or any casing of "original sound" says nothing about the source, so the username
  // is put in its place.
  const unnamed = ['', 'original sound'].includes(title.trim().toLowerCase());
  return {
    id: `sound_${reelId}`,
    reelId,
    title: unnamed ? `Original Sound - @${username}` : title,
    artist: asText(row.display_name) || username || 'Kelumi Creator',
    duration: formatDuration(Number(row.duration_seconds)),
    coverUrl: posterUrl || getFeedAvatarUrl(row.avatar_url, row.author_id, origin, LOGO_URL),
    category: 'Sounds',
    audioUrl: url,
    videoUrl: url,
    allowSoundReuse: row.allow_sound_reuse === 1,
    creatorId: asText(row.author_id),
    creatorUsername: username,
  };
}

export async function listSavedSounds(call: Call): Promise<Response> {
  const { userId } = await requireUser(call, 'Authentication required.');
  const sounds = (await call.db.list(SAVED_SOUNDS_SQL, userId)).flatMap((row) => {
    const { mediaUrls, posterUrl } = postMedia(row, call.origin);
    return mediaUrls[0] ? savedSound(row, mediaUrls[0], posterUrl, call.origin) : [];
  });
  return successResponse({ sounds });
}
