import { bareHandle, isInternalId } from '#/shared/handle.ts';
import type { AudioTrack, PostCreator, PostRecord } from '#/shared/wire/posts.ts';
import type { CreatorProfile, FeedPost } from './records.ts';

/** Any field of an API record may be missing or null. */
type Loose<Fields> = { [Name in keyof Fields]?: Fields[Name] | null };
type SentPost = Loose<Omit<PostRecord, 'creator'> & { creator: Loose<PostCreator>; mediaDimensions: FeedPost['mediaDimensions'] }>;

const MAX_LIKERS = 3;

/** The handle to show: "creator" if the record has none of its own. */
export function publicHandle(username?: string | null, userId?: string | null): string {
  const handle = bareHandle(username);
  return handle === '' || handle === String(userId ?? '').trim() || isInternalId(handle) ? 'creator' : handle;
}

/** The name to show. `handle` is the result of `publicHandle`. */
export function publicName(name: string | null | undefined, handle: string): string {
  const trimmed = String(name ?? '').trim();
  if (trimmed && !isInternalId(trimmed)) return trimmed;
  return handle === 'creator' ? 'Kelumi Creator' : handle;
}

const count = (value: unknown): number => Number(value) || 0;

function normalizeCreator(sent: Loose<PostCreator>): CreatorProfile {
  const username = publicHandle(sent.username, sent.id);
  return {
    id: String(sent.id ?? ''),
    username,
    name: publicName(sent.name, username),
    avatar: sent.avatar || '',
    videoAvatarUrl: sent.videoAvatarUrl || null,
    isVerified: Boolean(sent.isVerified),
    location: sent.location || '',
    bio: sent.bio || '',
    followers: sent.followers || '0',
    totalTipped: count(sent.totalTipped),
  };
}

/** The server stores the track as the client sent it, and a title or artist that is not a string would crash rendering. */
function normalizeSound(sent: AudioTrack): AudioTrack {
  const text = (value: unknown) => (typeof value === 'string' ? value : undefined);
  return { ...sent, title: text(sent.title), artist: text(sent.artist) };
}

/** Converts an API record to a `FeedPost`, with defaults for missing fields. */
export function normalizePost(sent: SentPost): FeedPost {
  const aspectRatio = Number(sent.aspectRatio);
  return {
    id: String(sent.id ?? ''),
    creator: normalizeCreator(sent.creator ?? {}),
    caption: sent.caption || '',
    mediaUrls: Array.isArray(sent.mediaUrls) ? sent.mediaUrls : [],
    likes: count(sent.likes),
    likedBy: Array.isArray(sent.likedBy) ? sent.likedBy.filter((liker) => liker?.id && liker.avatar).slice(0, MAX_LIKERS) : [],
    isLikedByMe: Boolean(sent.isLikedByMe),
    commentsCount: count(sent.commentsCount),
    shares: count(sent.shares),
    viewsCount: count(sent.viewsCount),
    tippedAmount: count(sent.tippedAmount),
    location: sent.place || sent.location || '',
    timestamp: sent.timestamp || 'just now',
    category: sent.category || 'General',
    mediaType: sent.mediaType ?? undefined,
    isVideo: Boolean(sent.isVideo),
    posterUrl: sent.posterUrl || undefined,
    renditions: sent.renditions ?? undefined,
    videoWidth: count(sent.videoWidth) || undefined,
    videoHeight: count(sent.videoHeight) || undefined,
    aspectRatio: aspectRatio > 0 ? aspectRatio : undefined,
    mediaDimensions: Array.isArray(sent.mediaDimensions) ? sent.mediaDimensions : undefined,
    allowSoundReuse: Boolean(sent.allowSoundReuse),
    isEcommerce: Boolean(sent.isEcommerce),
    ecommercePrice: sent.ecommercePrice ?? undefined,
    repostsCount: count(sent.repostsCount),
    isRepost: Boolean(sent.isRepost),
    isQuote: Boolean(sent.isQuote),
    parentPostId: sent.parentPostId || undefined,
    audioTrack: sent.audioTrack ? normalizeSound(sent.audioTrack) : undefined,
    seriesInfo: sent.seriesInfo ?? undefined,
    poll: sent.poll ?? undefined,
  };
}
