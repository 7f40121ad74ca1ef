import type { PasskeyCeremony, PasskeyRow } from '../../../server/data/passkeys.ts';
import { newId } from '../../../server/ids.ts';
import { asText, parseJson } from '../../../server/values.ts';
import { boundedJson } from '../../fieldLimits.ts';
import { appOrigin, withDefaultAppUrl } from '../../origin.ts';
import { type Call, HttpError, readJson } from '../../router.ts';
import { appHostname } from '../../utils.ts';

const CHALLENGE_TTL_MS = 300_000;
/** The library decodes base64 fields and parses them as JSON and CBOR, which the general body check cannot see into. */
const MAX_BODY_LENGTH = 65_536;

/** The WebAuthn relying party id and allowed origins. Outside production the request's own origin is allowed too. */
export function relyingParty({ env: original, url }: Call): { id: string; origins: string[] } {
  const env = withDefaultAppUrl(original, url);
  const id = appHostname(env);
  const origins = new Set([`https://${id}`, appOrigin(env)]);
  if (env.ENVIRONMENT !== 'production') origins.add(url.origin);
  return { id, origins: [...origins] };
}

export async function saveChallenge({ db }: Call, type: PasskeyCeremony, challenge: string, userId: string | undefined): Promise<void> {
  await db.savePasskeyChallenge({ id: newId('pwc'), userId, challenge, type, expiresAt: Date.now() + CHALLENGE_TTL_MS });
}

/** Reads the browser's response to a challenge. The library validates its shape. */
export async function readCeremonyResponse<T>(request: Request): Promise<{ challenge: string; response: T }> {
  const body = ((await readJson(request)) ?? {}) as { challenge?: unknown; response?: T };
  boundedJson(body, MAX_BODY_LENGTH);
  return { challenge: asText(body.challenge), response: (body.response ?? {}) as T };
}

/** Runs a verification and converts library errors into `PASSKEY_VERIFICATION_FAILED`, keeping their message. */
export async function verifying<T>(status: number, fallback: string, check: () => Promise<T>): Promise<T> {
  try {
    return await check();
  } catch (error) {
    if (error instanceof HttpError) throw error;
    console.warn('[KELUMI_AUTH] A passkey was refused:', error instanceof Error ? error.message : error);
    throw new HttpError(status, 'PASSKEY_VERIFICATION_FAILED', (error instanceof Error && error.message) || fallback);
  }
}

export const NOT_VERIFIED = 'Kelumi could not verify this passkey.';

export const transportsOf = (row: Pick<PasskeyRow, 'transports_json'>): string[] => parseJson<string[]>(row.transports_json, []);

/** A stored credential in the form used by `allowCredentials` and `excludeCredentials`. */
export function credentialReference(row: Pick<PasskeyRow, 'credential_id' | 'transports_json'>): { id: string; transports?: string[] } {
  const transports = transportsOf(row);
  return { id: row.credential_id, ...(transports.length > 0 && { transports }) };
}
