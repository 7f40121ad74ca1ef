import { formatDuration, formatHandle } from '#/services/lib/index.ts';
import type { CreatorProfile, ReelItem } from '#/services/records.ts';

export const REACTION_STICKERS = ['LOL', 'WHAT', 'NO WAY', 'BRO', 'FACTS', 'WOW', 'I AGREE'];

export type ReactionLayout = 'bubble' | 'split' | 'full';
export type ReactionMode = 'camera' | 'voice';

/** What the reel and the layout do from second `t` of a take. */
export interface ReactionTimelineEvent {
  t: number;
  isReelPaused: boolean;
  layoutMode: ReactionLayout;
  isExpanded: boolean;
}

export interface ReactionOverlay {
  creatorAvatar: string;
  creatorName: string;
  creatorUsername: string;
  /** An object URL, which the owner of the record must revoke. Absent when nothing could be recorded. */
  reactionVideoUrl?: string;
  isExpanded: boolean;
  layoutMode: ReactionLayout;
  reactionMode: ReactionMode;
  selectedSticker?: string;
  /** Whole seconds into the reel. */
  reactedAtTime: number;
  timelineEvents: ReactionTimelineEvent[];
}

/** A reaction to a reel. It exists only in the running page and has no id on the server. */
export interface ReactionReelRecord extends ReelItem {
  parentReelId: string;
  parentCreatorHandle: string;
  reactedAtTimestamp: number;
  reactionOverlay: ReactionOverlay;
}

export const reactingTo = (reel: ReelItem, seconds: number): string =>
  `Reacting to ${formatHandle(reel.creator.username)} at ${formatDuration(seconds)}`;

type Take = Omit<ReactionOverlay, 'creatorAvatar' | 'creatorName' | 'creatorUsername' | 'isExpanded'>;

export function buildReactionRecord(reel: ReelItem, author: CreatorProfile, take: Take): ReactionReelRecord {
  const { videoUrl, mediaUrls, mediaType, posterUrl, aspectRatio, videoWidth, videoHeight } = reel;
  const now = Date.now();
  return {
    id: `reel_react_${now}`,
    creator: { ...author, videoAvatarUrl: author.videoAvatarUrl ?? null },
    videoUrl,
    mediaUrls,
    mediaType,
    posterUrl,
    aspectRatio,
    videoWidth,
    videoHeight,
    caption: `${reactingTo(reel, take.reactedAtTime)}: "${reel.caption}"`,
    category: reel.category || 'Comedy',
    categories: [],
    likesCount: 1,
    commentsCount: 0,
    sharesCount: 0,
    viewsCount: 0,
    bookmarkCount: 0,
    isBookmarkedByMe: false,
    musicTitle: `Reaction to ${reel.musicTitle || 'Original Sound'}`,
    allowSoundReuse: false,
    createdAt: now,
    parentReelId: reel.id,
    parentCreatorHandle: reel.creator.username,
    reactedAtTimestamp: take.reactedAtTime,
    reactionOverlay: {
      creatorAvatar: author.avatar,
      creatorName: author.name,
      creatorUsername: author.username,
      isExpanded: take.layoutMode === 'full',
      ...take,
    },
  };
}
