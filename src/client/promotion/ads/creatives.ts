import type { FeedPost } from '#/services/records.ts';
import type { QuickPromoteItem } from '#/services/state/promotion.ts';

/** The signed-in creator, as an ad shows them. */
export interface Advertiser {
  name: string;
  username: string;
  avatar: string;
  isVerified: boolean;
}

/** A post, reel or product that can be promoted. */
export interface PromoteCreative {
  id: string;
  title: string;
  type: 'reel' | 'post' | 'product';
  creatorName: string;
  creatorUsername?: string;
  creatorAvatar?: string;
  isVerified?: boolean;
  views: number;
  /** Only known for the creator's own posts. */
  likesCount?: number;
  sharesCount?: number;
  /** May be empty. */
  mediaUrl: string;
}

const SAMPLE_PICTURE = '/kelumi_the_commander.jpeg';

const byAdvertiser = ({ name, username, avatar, isVerified }: Advertiser) => ({
  creatorName: name,
  creatorUsername: username,
  creatorAvatar: avatar,
  isVerified,
});

export function sampleCreatives(advertiser: Advertiser): PromoteCreative[] {
  const by = byAdvertiser(advertiser);
  return [
    {
      ...by,
      id: 'creative_1',
      title: 'Content Creation Masterclass · Brand Growth',
      type: 'reel',
      views: 1200,
      mediaUrl: SAMPLE_PICTURE,
    },
    {
      ...by,
      id: 'creative_2',
      title: 'Afro-Futurism Creative Design Showcase',
      type: 'post',
      views: 2400,
      mediaUrl: '/zuzuzoz_aradureri_vizur.jpg',
    },
    {
      ...by,
      id: 'creative_3',
      title: 'Digital Art & Creator Toolkit',
      type: 'product',
      creatorName: `${advertiser.name} Store`,
      views: 890,
      mediaUrl: '/vedur_uzidu_zez_oz.jpg',
    },
  ];
}

/** An item that is handed over while the screen is open. The preview fills in what is missing. */
export function creativeFromItem(item: QuickPromoteItem): PromoteCreative {
  const { id, title, type, creatorName, creatorUsername, creatorAvatar, isVerified, mediaUrl } = item;
  return { id, title, type, creatorName, creatorUsername, creatorAvatar, isVerified, views: 151, mediaUrl };
}

/** The item that the screen opens with. */
export function initialCreative(item: QuickPromoteItem, advertiser: Advertiser): PromoteCreative {
  const creative = creativeFromItem(item);
  return { ...creditTo(creative, advertiser), views: 150, mediaUrl: creative.mediaUrl || SAMPLE_PICTURE };
}

/** Fills in the missing details of the creative's author. */
export function creditTo(creative: PromoteCreative, { name, username, avatar, isVerified }: Advertiser): PromoteCreative {
  return {
    ...creative,
    creatorName: creative.creatorName || name,
    creatorUsername: creative.creatorUsername || username,
    creatorAvatar: creative.creatorAvatar || avatar,
    isVerified: creative.isVerified ?? isVerified,
  };
}

export function creativeFromPost(post: FeedPost, advertiser: Advertiser): PromoteCreative {
  const { id, caption, isVideo, mediaType, viewsCount, likes, shares, posterUrl, mediaUrls } = post;
  return {
    ...byAdvertiser(advertiser),
    id,
    title: caption || 'Kelumi Content',
    type: isVideo || mediaType === 'video' ? 'reel' : 'post',
    views: viewsCount,
    likesCount: likes,
    sharesCount: shares,
    // The media URL of a video is not a picture.
    mediaUrl: posterUrl || mediaUrls[0] || advertiser.avatar,
  };
}

export const creativeFromTitle = (title: string, advertiser: Advertiser): PromoteCreative => ({
  ...byAdvertiser(advertiser),
  id: `custom_cr_${Date.now()}`,
  title,
  type: 'post',
  views: 1,
  mediaUrl: advertiser.avatar,
});

/** The creator's posts, followed by the other creatives of the list. */
export function mergePosts(creatives: PromoteCreative[], posts: PromoteCreative[]): PromoteCreative[] {
  const ids = new Set(posts.map(({ id }) => id));
  return [...posts, ...creatives.filter(({ id }) => !ids.has(id))];
}
