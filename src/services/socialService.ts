import type {
  ContactMatch,
  ContentReport,
  ContentReportResult,
  FollowListEntry,
  PeopleCard,
  RelationshipCounts,
} from '#/shared/wire/social.ts';
import { apiClient } from './api/apiClient.ts';
import { readData } from './api/readData.ts';
import { readAction } from './postGone.ts';
import { getList, getRelationship, pathOf } from './socialRequests.ts';

const followList =
  (kind: 'followers' | 'following') =>
  (userId: string, limit = 50, offset = 0) =>
    getList<FollowListEntry>(`${pathOf(userId, kind)}?limit=${limit}&offset=${offset}`, `Could not load ${kind}.`);

/** Recommendations, reports and follow lists. */
export const socialService = {
  getPeopleYouMayLove: (limit = 12) =>
    getList<PeopleCard>(`/api/social/discovery/people-you-may-love?limit=${limit}`, 'Could not load recommendations.'),
  async dismissRecommendation(userId: string): Promise<void> {
    readData(await apiClient.post(`/api/social/discovery/dismiss/${encodeURIComponent(userId)}`), 'Could not dismiss recommendation.');
  },
  async findContacts(phoneNumbers: string[]): Promise<ContactMatch[]> {
    const response = await apiClient.post<ContactMatch[]>('/api/social/discovery/contacts', { phoneNumbers });
    const matches = readData(response, 'Could not match contacts.');
    return Array.isArray(matches) ? matches : [];
  },
  async reportContent(report: ContentReport) {
    const response = await apiClient.post<ContentReportResult>('/api/social/reports', report);
    const failure = 'Could not submit report.';
    return /^(post|reel)_/.test(report.contentId) ? readAction(report.contentId, response, failure) : readData(response, failure);
  },

  getRelationship,
  getCounts: async (userId: string) =>
    readData(await apiClient.get<RelationshipCounts>(pathOf(userId, 'counts')), 'Could not load relationship counts.'),
  getFollowers: followList('followers'),
  getFollowing: followList('following'),
};
