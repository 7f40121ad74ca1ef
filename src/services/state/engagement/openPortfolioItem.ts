/*
 * Opens a profile grid tile, which carries just a few fields, as a full reel or Home post. A reel
 * that is already listed is reused; otherwise it is built from the signed-in user's published
 * record if one is found, with the tile filling the gaps. A Home post is taken from the loaded
 * feed or built from the tile.
 */
import type { PostRecord } from '#/shared/wire/posts.ts';
import { currentUserId } from '../../accountScope.ts';
import { blankPost } from '../../blankPost.ts';
import { getMyPostRecords } from '../../feedService.ts';
import type { CreatorProfile, FeedPost, ReelItem } from '../../records.ts';
import { readReels } from '../../reelsService.ts';
import { currentUser } from '../currentUserCard.ts';
import { findPost, homeFeed, selectPost } from '../homeFeed.ts';
import { navigation, openReels } from '../navigation.ts';
import { putReelFirst, reels } from '../reels.ts';
import { clearSearchText } from '../search.ts';

/** The fields of a profile grid tile that are needed to open it. */
export interface PortfolioItem {
  id: string;
  type: 'video' | 'image';
  videoUrl?: string;
  thumbnail?: string;
  caption?: string;
  title?: string;
  category?: string;
  categories?: string[];
}

const FALLBACK_CREATOR: CreatorProfile = {
  id: 'current-user',
  name: 'You',
  username: '@you',
  avatar: '',
  isVerified: false,
  location: '',
  bio: '',
  followers: '0',
  totalTipped: 0,
};

const ORIGINAL_SOUND = 'Original Sound';

/** The owner of the open profile. */
const shownCreator = (): CreatorProfile => navigation.get().profileTarget ?? currentUser.get().card ?? FALLBACK_CREATOR;

const captionOf = ({ caption, title }: PortfolioItem): string => caption || title || '';

/** Looks for the reel among the signed-in user's published posts. */
async function findOwnReel(id: string): Promise<PostRecord | undefined> {
  // A guest has no published posts to ask for, so no request is made.
  if (!currentUserId()) return;
  try {
    return (await getMyPostRecords()).find((post) => post.id === id);
  } catch (error) {
    // A failed lookup is logged and gives undefined, so the tile still opens with its own data.
    console.warn('[KELUMI] Could not resolve profile Reel from published content', error);
  }
}

function soundOf({ audioTrack }: Partial<PostRecord>): string {
  // A track `Sun` by `Ann` reads `Sun - Ann`; without a title the artist is ignored.
  return audioTrack?.title ? `${audioTrack.title} - ${audioTrack.artist || ORIGINAL_SOUND}` : ORIGINAL_SOUND;
}

/** Builds a reel from the published post, falling back to the tile's fields. */
export function toReel(item: PortfolioItem, post: Partial<PostRecord>): ReelItem | undefined {
  // A missing list is replaced by the tile's video; an empty list is not, but `videoUrl` below
  // still falls back to the tile.
  const mediaUrls = (post.mediaUrls ?? [item.videoUrl]).filter((url) => url);
  const isVideo = (post.mediaType ?? 'video') === 'video';
  // The record is spread first so that the fields after it replace its own. Missing or non-numeric
  // counts become 0.
  const [reel] = readReels([
    {
      ...post,
      id: item.id,
      creator: post.creator ?? shownCreator(),
      videoUrl: isVideo ? mediaUrls[0] || item.videoUrl : '',
      posterUrl: post.posterUrl || item.thumbnail,
      mediaUrls,
      caption: post.caption || captionOf(item),
      category: post.category || item.category,
      categories: post.categories ?? item.categories,
      likesCount: Number(post.likes) || 0,
      commentsCount: Number(post.commentsCount) || 0,
      sharesCount: Number(post.shares) || 0,
      musicTitle: soundOf(post),
      allowSoundReuse: Boolean(post.allowSoundReuse),
    },
  ]);
  // Undefined if `readReels` returns an empty list.
  return reel;
}

async function openReelItem(item: PortfolioItem): Promise<void> {
  const { id } = item;
  const known = reels.get().reels.find((reel) => reel.id === id);
  const reel = known ?? toReel(item, (await findOwnReel(id)) ?? {});
  // Comes before `openReels`, so that the list has the id by the time the tab opens on it.
  if (reel) putReelFirst(reel);
  clearSearchText();
  openReels(id);
}

function toPost(item: PortfolioItem): FeedPost {
  const creator = shownCreator();
  const isVideo = item.type === 'video';
  // An image tile shows its thumbnail. A video with `/clip.mp4` and `/clip.jpg` gets the first as
  // media and the second as poster.
  const mediaUrl = (isVideo ? item.videoUrl : item.thumbnail) || '';
  return blankPost({
    id: item.id,
    creator,
    caption: captionOf(item),
    mediaUrls: mediaUrl ? [mediaUrl] : [],
    posterUrl: isVideo && item.thumbnail !== mediaUrl ? item.thumbnail : undefined,
    mediaType: item.type,
    location: creator.location || '',
    category: 'Videos',
  });
}

/** Opens a tile of a profile's grid: a reel on the Reels tab, anything else on Home. */
export async function openPortfolioItem(item: PortfolioItem): Promise<void> {
  // Both parts must hold: a video with the id `post_1` opens on Home.
  if (item.type === 'video' && item.id.startsWith('reel_')) return openReelItem(item);
  // A post already in the feed is preferred, because the tile has no counts.
  selectPost(findPost(homeFeed.get().posts, item.id) ?? toPost(item));
}
