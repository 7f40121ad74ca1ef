import type { PasskeyCeremony, PasskeyRow } from '../../../server/data/passkeys.ts';
import { newId } from '../../../server/ids.ts';
import { asText, parseJson } from '../../../server/values.ts';
import { appOrigin, withOwnName } from '../../origin.ts';
import { type Call, HttpError, readJson } from '../../router.ts';
import { appHostname } from '../../utils.ts';

const CHALLENGE_TTL_MS = 300_000;

/** For whom passkeys are made and on whose pages they may be used: a developer's own address counts outside production. */
export function relyingParty({ env: given, url }: Call): { id: string; origins: string[] } {
  const env = withOwnName(given, url);
  const id = appHostname(env);
  const origins = new Set([`https://${id}`, appOrigin(env)]);
  if (env.ENVIRONMENT !== 'production') origins.add(url.origin);
  return { id, origins: [...origins] };
}

export async function saveChallenge({ db }: Call, type: PasskeyCeremony, challenge: string, userId: string | undefined): Promise<void> {
  await db.savePasskeyChallenge({ id: newId('pwc'), userId, challenge, type, expiresAt: Date.now() + CHALLENGE_TTL_MS });
}

/** A browser's answer to a challenge. The library checks the form of its response. */
export async function readAnswer<T>(request: Request): Promise<{ challenge: string; response: T }> {
  const body = ((await readJson(request)) ?? {}) as { challenge?: unknown; response?: T };
  return { challenge: asText(body.challenge), response: (body.response ?? {}) as T };
}

/** Runs the check of an answer; whatever the library throws becomes this refusal with its message. */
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

/** A stored credential as the lists of a ceremony's options name it. */
export function credentialReference(row: Pick<PasskeyRow, 'credential_id' | 'transports_json'>): { id: string; transports?: string[] } {
  const transports = transportsOf(row);
  return { id: row.credential_id, ...(transports.length > 0 && { transports }) };
}
