import { apiClient } from './apiClient.ts';
import type { Envelope } from './envelope.ts';

/** By service, what its first look-up told: the refusal of an API that does not have it, else null. */
const refusals = new Map<string, Promise<Envelope | null>>();

/** Reads a service that the API may not have. Its first look-up tells for all, so that no card asks for the same nothing. */
export async function lookUp<Data>(path: string, get = apiClient.get): Promise<Envelope<Data>> {
  const [service = path] = /^\/api\/[^/?]+/.exec(path) ?? [];
  const known = refusals.get(service);
  if (known) return ((await known) as Envelope<Data> | null) ?? get<Data>(path);

  const answer = get<Data>(path);
  const refusal = answer.then(({ success, error }) => (!success && isNoEndpoint(error) ? { success, error } : null));
  refusals.set(
    service,
    refusal.catch(() => {
      // A lost connection tells nothing.
      refusals.delete(service);
      return null;
    }),
  );
  return answer;
}

/** The server's words for a path that it does not know at all. */
const isNoEndpoint = (error: unknown): boolean => isNotFound(error) && /^Endpoint .* not found/.test(Object(error).message);

/** True for the refusal of an answer, and for the error that `readData` makes of it. */
export const isNotFound = (error: unknown): boolean => Object(error).code === 'NOT_FOUND';
