// The requests of `socialService` that the first screen needs. Screens that load later use the service.
import type { FollowListEntry, RelationshipStatus, UserSearchResult } from '#/shared/wire/social.ts';
import { apiClient, type Envelope } from './api/apiClient.ts';
import { readData } from './api/readData.ts';

export async function getList<Entry>(path: string, failure: string): Promise<Entry[]> {
  const list = readData(await apiClient.get<Entry[]>(path), failure);
  return Array.isArray(list) ? list : [];
}

export const pathOf = (userId: string, resource: string): string => `/api/social/${encodeURIComponent(userId)}/${resource}`;

const relationshipRequest =
  (send: (path: string) => Promise<Envelope>, resource: string, failure: string) =>
  async (userId: string): Promise<void> => {
    readData(await send(pathOf(userId, resource)), failure);
  };

export async function searchUsers(query: string, limit = 20): Promise<UserSearchResult[]> {
  const text = query.trim();
  if (!text) return [];
  return getList(`/api/social/search?q=${encodeURIComponent(text)}&limit=${limit}`, 'Could not search accounts.');
}

export const getMyFollowing = (limit = 100, offset = 0) =>
  getList<FollowListEntry>(`/api/social/me/following?limit=${limit}&offset=${offset}`, 'Could not load following.');

/** Components change relationships through `relationshipStore` instead, so that every card updates. */
export const relationshipRequests = {
  follow: relationshipRequest(apiClient.post, 'follow', 'Could not follow account.'),
  unfollow: relationshipRequest(apiClient.delete, 'follow', 'Could not unfollow account.'),
  block: relationshipRequest(apiClient.post, 'block', 'Could not block account.'),
  unblock: relationshipRequest(apiClient.delete, 'block', 'Could not unblock account.'),
  mute: relationshipRequest(apiClient.post, 'mute', 'Could not mute account.'),
  unmute: relationshipRequest(apiClient.delete, 'mute', 'Could not unmute account.'),
};

export const getRelationship = async (userId: string) =>
  readData(
    await apiClient.get<RelationshipStatus>(`/api/social/relationship/${encodeURIComponent(userId)}`),
    'Could not load relationship.',
  );
