/*
 * Lets members report their own behaviour events. The user id comes from the session and not from
 * the body, and each field is turned into bounded text or a bounded number before it is stored.
 */
import { clamp, recordBehaviorEvent } from '../../server/intelligence.ts';
import { asText } from '../../server/values.ts';
import { isBehaviorEventType } from '../../shared/behaviorEvents.ts';
import { defineMemberRoutes, type MemberCall } from '../memberRoutes.ts';
import { readObject } from '../router.ts';
import { successResponse } from '../utils.ts';

const MAX_TEXT_LENGTH = 200;
/**
 * One hour. A longer duration is cut to this, and one that is no number counts as 0.
 */
const MAX_VIEW_MS = 3_600_000;

const shortText = (value: unknown): string => asText(value).slice(0, MAX_TEXT_LENGTH);

/** Records a behaviour event from the client, unless its type is unknown or a tip, which only the tip route may record. */
async function reportEvent({ request, db, userId }: MemberCall): Promise<Response> {
  // A body that is no object counts as empty, so it has no known event type and is answered with
  // `recorded: false` instead of an error.
  const body = (await readObject(request)) ?? {};
  const eventType = asText(body.event).trim();
  const recorded = isBehaviorEventType(eventType) && eventType !== 'tip';
  if (recorded)
    await recordBehaviorEvent(db.db, {
      userId,
      eventType,
      entityId: shortText(body.entityId),
      creatorId: shortText(body.creatorId),
      category: shortText(body.category),
      durationMs: clamp(Number(asText(body.durationMs)) || 0, 0, MAX_VIEW_MS),
    });
  return successResponse({ recorded });
}

export const handleRetentionRoutes = defineMemberRoutes('/api/retention', [['POST', '/event', reportEvent]], {
  notFound: ({ request, url }) => `Endpoint ${request.method} ${url.pathname} not found on Kelumi API.`,
  publicNotFound: true,
});
