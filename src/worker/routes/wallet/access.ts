import { MAX_FIELD_LENGTH } from '../../fieldLimits.ts';
import { type Call, HttpError, readJson } from '../../router.ts';
import { findViewer } from '../../viewer.ts';

const viewers = new WeakMap<Request, string>();

/** The secret that signs wallet tokens. Unlike the session secret, it is not trimmed and has no development fallback. */
export function tokenSecret({ env }: Pick<Call, 'env'>): string {
  if (!env.JWT_SECRET) throw new HttpError(500, 'SERVER_CONFIGURATION_ERROR', 'Wallet authorization is not configured on the server.');
  return env.JWT_SECRET;
}

/** Runs before every wallet route: requires the signing secret and an authenticated user. */
export async function authorizeWallet(call: Omit<Call, 'params'>): Promise<void> {
  tokenSecret(call);
  const viewer = await findViewer(call);
  if (!viewer) throw new HttpError(401, 'UNAUTHORIZED', 'Authentication required to access wallet endpoints.');
  viewers.set(call.request, viewer);
}

/** The id of the user that `authorizeWallet` authenticated. */
export function viewerOf(call: Call): string {
  const viewer = viewers.get(call.request);
  if (!viewer) throw new Error('authorizeWallet has not run for this request.');
  return viewer;
}

/** Parses the body. No wallet field is long, so oversized ones are rejected here, before anything hashes or decodes them. */
export async function readFields(request: Request): Promise<Record<string, unknown>> {
  const body = await readJson(request).catch(() => null);
  if (body === null) throw new HttpError(400, 'BAD_REQUEST', 'The request body is not valid JSON.');
  if (typeof body !== 'object') return {};
  if (Object.values(body).some((value) => typeof value === 'string' && value.length > MAX_FIELD_LENGTH))
    throw new HttpError(400, 'INVALID_INPUT', 'One of the fields is too long.');
  return body as Record<string, unknown>;
}
