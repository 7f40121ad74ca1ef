import { formatHandle } from '#/services/lib/index.ts';
import type { CreatorProfile, ReelItem } from '#/services/records.ts';

/** The audio track of a reel. */
export interface ReelSound {
  id: string;
  reelId: string;
  title: string;
  originalCreator: CreatorProfile;
  artworkUrl: string;
  audioUrl: string;
  videoUrl: string;
  allowSoundReuse: boolean;
}

export function soundOfReel({ id, creator, musicTitle, posterUrl, videoUrl, mediaUrls, allowSoundReuse }: ReelItem): ReelSound {
  const hasTitle = !['', 'original sound'].includes((musicTitle ?? '').trim().toLowerCase());
  const source = videoUrl || mediaUrls?.[0] || '';
  return {
    id: `sound_${id}`,
    reelId: id,
    title: hasTitle ? musicTitle : `Original Sound - ${formatHandle(creator.username)}`,
    originalCreator: creator,
    artworkUrl: posterUrl || creator.avatar,
    audioUrl: source,
    videoUrl: source,
    allowSoundReuse: allowSoundReuse === true,
  };
}
