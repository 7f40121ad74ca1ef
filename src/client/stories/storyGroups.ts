import { isVideoUrl } from '#/services/lib/index.ts';

export interface StatusStory {
  id: string;
  /** May be empty. */
  creatorId: string;
  creatorName: string;
  creatorAvatar: string;
  mediaUrl: string;
  /** "video", or any other value for an image. */
  mediaType: string;
  caption?: string;
  /** Formatted for display. */
  timeAgo?: string;
}

/** The stories of one creator. */
export interface StoryGroup extends Pick<StatusStory, 'creatorId' | 'creatorName' | 'creatorAvatar'> {
  key: string;
  stories: StatusStory[];
}

export interface StoryPosition {
  group: number;
  story: number;
}

/** One group for each creator, in the order in which they first occur. */
export function groupStories(stories: StatusStory[]): StoryGroup[] {
  const groups = new Map<string, StoryGroup>();
  for (const story of stories) {
    const { creatorId, creatorName, creatorAvatar } = story;
    const key = creatorId || creatorName;
    const group = groups.get(key) ?? { key, creatorId, creatorName, creatorAvatar, stories: [] };
    group.stories.push(story);
    groups.set(key, group);
  }
  return [...groups.values()];
}

export const isVideoStory = ({ mediaType, mediaUrl }: StatusStory): boolean =>
  mediaType === 'video' || mediaUrl.includes('video') || isVideoUrl(mediaUrl);

/** Null after the last story of the last group. */
export function nextPosition(groups: StoryGroup[], { group, story }: StoryPosition): StoryPosition | null {
  if (story + 1 < (groups[group]?.stories.length ?? 0)) return { group, story: story + 1 };
  return group + 1 < groups.length ? { group: group + 1, story: 0 } : null;
}

/** Goes back one story during the first quarter of the current one, and restarts it after that. */
export function previousPosition(groups: StoryGroup[], position: StoryPosition, progress: number): StoryPosition {
  const { group, story } = position;
  if (progress > 25) return position;
  if (story > 0) return { group, story: story - 1 };
  const previous = groups[group - 1];
  return previous ? { group: group - 1, story: previous.stories.length - 1 } : position;
}
