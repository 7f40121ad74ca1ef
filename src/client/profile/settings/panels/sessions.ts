import { whileCurrent } from '#/services/accountScope.ts';
import { type AuthSessionItem, authService } from '#/services/auth/index.ts';

const PARALLEL_REQUESTS = 5;

/** The account's sessions on other devices. Throws an error with a message for the user. */
export async function listOtherSessions(): Promise<AuthSessionItem[]> {
  const result = await whileCurrent(authService.listActiveSessions());
  if (!result.success) throw new Error(result.error, result);
  return result.sessions.filter(({ current }) => !current);
}

/** Revokes every session but the current one. The server lists at most 100, so this repeats until none is left. */
export async function terminateOtherSessions(): Promise<void> {
  for (let others = await listOtherSessions(); others.length > 0; others = await listOtherSessions()) {
    for (let start = 0; start < others.length; start += PARALLEL_REQUESTS) {
      const batch = others.slice(start, start + PARALLEL_REQUESTS);
      const results = await whileCurrent(Promise.all(batch.map(({ id }) => authService.revokeSession(id))));
      const failure = results.find((result) => !result.success);
      if (failure) throw new Error(failure.error, failure);
    }
  }
}

// The first match wins: most browsers also name their ancestors, and phones their desktop relatives.
const BROWSERS = { Edge: /Edg/, Opera: /OPR|Opera/, Firefox: /Firefox|FxiOS/, Chrome: /Chrome|CriOS/, Safari: /Safari/ };
const SYSTEMS = { Android: /Android/, iPhone: /iPhone/, iPad: /iPad/, Windows: /Windows/, Mac: /Macintosh/, Linux: /Linux/ };

/** Names a session's device, such as "Chrome on Android". */
export function deviceName(userAgent: string | null): string {
  const match = (table: Record<string, RegExp>) => Object.entries(table).find(([, pattern]) => pattern.test(userAgent ?? ''))?.[0];
  return [match(BROWSERS), match(SYSTEMS)].filter(Boolean).join(' on ') || 'Unknown device';
}
