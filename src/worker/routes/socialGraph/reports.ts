/*
 * Accepts a member's report about a post, comment or user and stores it as open. The request is
 * checked first, then the responsible user is looked up, so that reports about missing items or
 * the caller's own content end before the insert.
 */
import { newId } from '../../../server/ids.ts';
import { CONTENT_REPORT_REASONS, type ContentReportResult } from '../../../shared/wire/social.ts';
import type { MemberCall } from '../../memberRoutes.ts';
import { HttpError, readObject } from '../../router.ts';
import { successResponse } from '../../utils.ts';
import { invalidRequest } from './target.ts';

/** The user responsible for the reported id: the author of a post, reel or comment, or the reported user. */
const AUTHOR = `SELECT author_id FROM posts WHERE id = ?1 AND status = 'published'
  UNION ALL SELECT author_id FROM post_comments WHERE id = ?1 AND status = 'published'
  UNION ALL SELECT id FROM users WHERE id = ?1 LIMIT 1`;

/**
 * Anything but text becomes an empty string, which the callers treat as missing.
 */
const shortText = (value: unknown, length: number): string => (typeof value === 'string' ? value.trim().slice(0, length) : '');

/** Stores a report for moderators, at most one per reporter and item. */
export async function reportContent({ request, db, userId }: MemberCall): Promise<Response> {
  const body = await readObject(request);
  if (!body) throw invalidRequest('A valid JSON body is required.');
  const contentId = shortText(body.contentId, 160);
  // Searching the list of known reasons, rather than checking the input, gives a value with the
  // exact reason type, or undefined for an unknown one.
  const reason = CONTENT_REPORT_REASONS.find((key) => key === shortText(body.reason, 60));
  if (!contentId || !reason) throw invalidRequest('Choose a valid report reason and content item.');
  const content = await db.first<{ author_id: string }>(AUTHOR, contentId);
  if (!content) throw new HttpError(404, 'NOT_FOUND', 'This Reel is no longer available to report.');
  if (content.author_id === userId) throw invalidRequest('You cannot report your own content.');

  // A repeated report hits the conflict clause and inserts nothing, so stored is falsy and the
  // reply says alreadyReported instead of failing. The first report keeps its reason and details.
  const stored = await db.changeOne(
    `INSERT INTO content_reports (id, reporter_id, content_id, creator_id, reason, details, status, created_at)
     VALUES (?, ?, ?, ?, ?, ?, 'open', ?) ON CONFLICT DO NOTHING`,
    newId('report'),
    userId,
    contentId,
    content.author_id,
    reason,
    shortText(body.details, 500) || null,
    Date.now(),
  );
  return successResponse({ submitted: true, alreadyReported: !stored } satisfies ContentReportResult);
}
