import { type Call, HttpError, readJson } from '../../router.ts';
import { findViewer } from '../../viewer.ts';

const viewers = new WeakMap<Request, string>();

/** The secret that signs wallet authorizations, used unchanged. */
export function tokenSecret({ env }: Pick<Call, 'env'>): string {
  if (!env.JWT_SECRET) throw new HttpError(500, 'SERVER_CONFIGURATION_ERROR', 'Wallet authorization is not configured on the server.');
  return env.JWT_SECRET;
}

/** The frame of every wallet route: a server that can sign authorizations, and a person whose wallet it is. */
export async function authorizeWallet(call: Omit<Call, 'params'>): Promise<void> {
  tokenSecret(call);
  const viewer = await findViewer(call);
  if (!viewer) throw new HttpError(401, 'UNAUTHORIZED', 'Authentication required to access wallet endpoints.');
  viewers.set(call.request, viewer);
}

/** The user on whose wallet the request acts. */
export function viewerOf(call: Call): string {
  const viewer = viewers.get(call.request);
  if (!viewer) throw new Error('The wallet frame has not let this request in.');
  return viewer;
}

/** The body's fields. The failure of a broken body never quotes it: a PIN may stand there. */
export async function readFields(request: Request): Promise<Record<string, unknown>> {
  const body = await readJson(request).catch(() => null);
  if (body === null) throw new TypeError('The request body is not valid JSON.');
  return body as Record<string, unknown>;
}
