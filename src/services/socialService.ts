import type {
  ContactMatch,
  ContentReport,
  ContentReportResult,
  FollowListEntry,
  PeopleCard,
  RelationshipCounts,
  RelationshipStatus,
  UserSearchResult,
} from '#/shared/wire/social.ts';
import { apiClient, type Envelope } from './api/apiClient.ts';
import { readData } from './api/readData.ts';

async function getList<Entry>(path: string, failure: string): Promise<Entry[]> {
  const list = readData(await apiClient.get<Entry[]>(path), failure);
  return Array.isArray(list) ? list : [];
}

const pathOf = (userId: string, what: string): string => `/api/social/${encodeURIComponent(userId)}/${what}`;

const change =
  (send: (path: string) => Promise<Envelope>, what: string, failure: string) =>
  async (userId: string): Promise<void> => {
    readData(await send(pathOf(userId, what)), failure);
  };

const follows =
  (kind: 'followers' | 'following') =>
  (userId: string, limit = 50, offset = 0) =>
    getList<FollowListEntry>(`${pathOf(userId, kind)}?limit=${limit}&offset=${offset}`, `Could not load ${kind}.`);

/** People: who they are and how the signed-in user stands to them. */
export const socialService = {
  async searchUsers(query: string, limit = 20): Promise<UserSearchResult[]> {
    const text = query.trim();
    if (!text) return [];
    return getList(`/api/social/search?q=${encodeURIComponent(text)}&limit=${limit}`, 'Could not search accounts.');
  },
  getPeopleYouMayLove: (limit = 12) =>
    getList<PeopleCard>(`/api/social/discovery/people-you-may-love?limit=${limit}`, 'Could not load recommendations.'),
  async dismissRecommendation(userId: string): Promise<void> {
    readData(await apiClient.post(`/api/social/discovery/dismiss/${encodeURIComponent(userId)}`), 'Could not dismiss recommendation.');
  },
  async findContacts(phoneNumbers: string[]): Promise<ContactMatch[]> {
    const answer = await apiClient.post<ContactMatch[]>('/api/social/discovery/contacts', { phoneNumbers });
    const matches = readData(answer, 'Could not match contacts.');
    return Array.isArray(matches) ? matches : [];
  },
  reportContent: async (report: ContentReport) =>
    readData(await apiClient.post<ContentReportResult>('/api/social/reports', report), 'Could not submit report.'),

  getRelationship: async (userId: string) =>
    readData(
      await apiClient.get<RelationshipStatus>(`/api/social/relationship/${encodeURIComponent(userId)}`),
      'Could not load relationship.',
    ),
  getCounts: async (userId: string) =>
    readData(await apiClient.get<RelationshipCounts>(pathOf(userId, 'counts')), 'Could not load relationship counts.'),
  getFollowers: follows('followers'),
  getFollowing: follows('following'),
  getMyFollowing: (limit = 100, offset = 0) =>
    getList<FollowListEntry>(`/api/social/me/following?limit=${limit}&offset=${offset}`, 'Could not load following.'),

  // Screens change relationships through `relationshipStore`, which every card listens to.
  follow: change(apiClient.post, 'follow', 'Could not follow account.'),
  unfollow: change(apiClient.delete, 'follow', 'Could not unfollow account.'),
  block: change(apiClient.post, 'block', 'Could not block account.'),
  unblock: change(apiClient.delete, 'block', 'Could not unblock account.'),
  mute: change(apiClient.post, 'mute', 'Could not mute account.'),
  unmute: change(apiClient.delete, 'mute', 'Could not unmute account.'),
};
