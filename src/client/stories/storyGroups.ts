import { isVideoUrl } from '#/services/lib/index.ts';

export interface StatusStory {
  id: string;
  /** May be empty. */
  creatorId: string;
  creatorName: string;
  creatorAvatar: string;
  mediaUrl: string;
  /** "video", or anything else for a picture. */
  mediaType: string;
  caption?: string;
  /** Ready to show. */
  timeAgo?: string;
}

/** The stories of one creator. */
export interface StoryGroup extends Pick<StatusStory, 'creatorId' | 'creatorName' | 'creatorAvatar'> {
  key: string;
  stories: StatusStory[];
}

export interface StoryPlace {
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
  mediaType === 'video' || mediaUrl.includes('video') || /\.avi$/i.test(mediaUrl) || isVideoUrl(mediaUrl);

/** What follows, or null behind the last story of all. */
export function nextPlace(groups: StoryGroup[], { group, story }: StoryPlace): StoryPlace | null {
  if (story + 1 < (groups[group]?.stories.length ?? 0)) return { group, story: story + 1 };
  return group + 1 < groups.length ? { group: group + 1, story: 0 } : null;
}

/** Where a step back leads: soon after its beginning to the story before, later to the beginning itself. */
export function previousPlace(groups: StoryGroup[], place: StoryPlace, progress: number): StoryPlace {
  const { group, story } = place;
  if (progress > 25) return place;
  if (story > 0) return { group, story: story - 1 };
  const before = groups[group - 1];
  return before ? { group: group - 1, story: before.stories.length - 1 } : place;
}
