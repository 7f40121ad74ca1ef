import { clamp, recordBehaviorEvent, WEIGHTS } from '../../server/intelligence.ts';
import { asText } from '../../server/values.ts';
import { type Call, defineRoutes, readObject } from '../router.ts';
import { requireUser } from '../session.ts';
import { errorResponse, successResponse } from '../utils.ts';

const MAX_TEXT_LENGTH = 200;
const MAX_VIEW_MS = 3_600_000;

const shortText = (value: unknown): string => asText(value).slice(0, MAX_TEXT_LENGTH);

/** Records a behaviour event from the client. Tip events are ignored here: only the tip route may record them. */
async function reportEvent(call: Call): Promise<Response> {
  const { userId } = await requireUser(call, 'Authentication required.');
  const body = (await readObject(call.request)) ?? {};
  const eventType = asText(body.event).trim();
  const recorded = Object.hasOwn(WEIGHTS, eventType) && eventType !== 'tip';
  if (recorded)
    await recordBehaviorEvent(call.db.db, {
      userId,
      eventType,
      entityId: shortText(body.entityId),
      creatorId: shortText(body.creatorId),
      category: shortText(body.category),
      durationMs: clamp(Number(asText(body.durationMs)) || 0, 0, MAX_VIEW_MS),
    });
  return successResponse({ recorded });
}

export const handleRetentionRoutes = defineRoutes('/api/retention', [['POST', '/event', reportEvent]], {
  notFound: (request, path) => errorResponse(`Endpoint ${request.method} /api/retention${path} not found on Kelumi API.`, 'NOT_FOUND', 404),
});
