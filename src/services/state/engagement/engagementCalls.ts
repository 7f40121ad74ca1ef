/*
 * Reads a post's engagement with GET and posts one deed to the same path; both calls are typed to
 * return an engagement summary.
 */
import type { EngagementRequest, EngagementSummary } from '#/shared/wire/comments.ts';
import { apiClient } from '../../api/apiClient.ts';
import { postPath } from '../../api/postPath.ts';

const pathOf = (postId: string): string => `${postPath(postId)}/engagement`;

export const getEngagement = (postId: string) => apiClient.get<EngagementSummary>(pathOf(postId));
export const postEngagement = (postId: string, deed: EngagementRequest) => apiClient.post<EngagementSummary>(pathOf(postId), deed);
