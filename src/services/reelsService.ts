import { bareHandle } from '#/shared/handle.ts';
import type { FeedCursor, ReelBookmarks, ReelRecord, ReelsPage } from '#/shared/wire/posts.ts';
import { apiClient } from './api/apiClient.ts';
import { readData } from './api/readData.ts';
import type { ReelItem } from './records.ts';

/** A reel as the API may send it: older records lack some fields and name others differently. */
type SentReel = Partial<Omit<ReelRecord, 'creator'>> & { creator?: ReelRecord['creator'] & { video_avatar_url?: string | null } };

function readReel(sent: SentReel | null): ReelItem | null {
  if (!sent?.id || !sent.creator) return null;
  const mediaUrls = Array.isArray(sent.mediaUrls) ? sent.mediaUrls : sent.videoUrl ? [sent.videoUrl] : [];
  const videoUrl = sent.videoUrl || mediaUrls[0] || '';
  if (!videoUrl && !sent.posterUrl) return null;

  const named = (Array.isArray(sent.categories) ? sent.categories : []).filter((name) => String(name ?? '').trim());
  const category = String(sent.category || named[0] || 'General');
  return {
    ...(sent as ReelRecord),
    mediaUrls,
    videoUrl,
    mediaType: sent.mediaType || 'video',
    category,
    categories: named.length > 0 ? named : [category],
    creator: {
      ...sent.creator,
      username: bareHandle(sent.creator.username),
      videoAvatarUrl: sent.creator.videoAvatarUrl || sent.creator.video_avatar_url || null,
    },
  };
}

/** Normalizes the reels of a response, dropping those without an id, a creator or media. */
export function readReels(sent: unknown): ReelItem[] {
  return Array.isArray(sent) ? sent.map(readReel).filter((reel) => reel !== null) : [];
}

export interface ReelItemPage {
  reels: ReelItem[];
  /** Null at the end. */
  nextCursor: FeedCursor | null;
}

/** Loads a page of the "For You" reels. */
export async function getReelsPage(limit: number, cursor?: FeedCursor | null, failure = 'Could not load Reels.'): Promise<ReelItemPage> {
  const query = new URLSearchParams({ category: 'For You', limit: String(limit) });
  if (cursor) query.set('cursor', cursor);
  const page = readData(await apiClient.get<ReelsPage>(`/api/reels?${query}`), failure);
  return { reels: readReels(page?.reels), nextCursor: page?.nextCursor || null };
}

/** Resolves to undefined on an error response. Only a network failure rejects. */
export async function getReelBookmarks(reelId: string): Promise<ReelBookmarks | undefined> {
  const { success, data } = await apiClient.get<ReelBookmarks>(`/api/reels/${encodeURIComponent(reelId)}/bookmarks`);
  return success ? data : undefined;
}
