import { apiClient } from './apiClient.ts';
import type { Envelope } from './envelope.ts';

const REMEMBERED_MS = 30_000;

/** By service, what its first look-up told: the refusal of an API that does not have it, else null. */
const probes = new Map<string, { refusal: Promise<Envelope | null>; askedAt: number }>();

/** Reads a service that the API may not have. One look-up tells for all for a while, so that no card asks for the same nothing. */
export async function lookUp<Data>(path: string, get = apiClient.get): Promise<Envelope<Data>> {
  const [service = path] = /^\/api\/[^/?]+/.exec(path) ?? [];
  const known = probes.get(service);
  if (known && Date.now() - known.askedAt < REMEMBERED_MS) return ((await known.refusal) as Envelope<Data> | null) ?? get<Data>(path);

  const answer = get<Data>(path);
  const refusal = answer.then(
    ({ success, error }) => (!success && isNoEndpoint(error) ? { success, error } : null),
    () => {
      // A lost connection tells nothing.
      probes.delete(service);
      return null;
    },
  );
  probes.set(service, { refusal, askedAt: Date.now() });
  return answer;
}

/** The server's words for a path that it does not know at all. */
const isNoEndpoint = (error: unknown): boolean => isNotFound(error) && /^Endpoint .* not found/.test(Object(error).message);

/** True for the refusal of an answer, and for the error that `readData` makes of it. */
export const isNotFound = (error: unknown): boolean => Object(error).code === 'NOT_FOUND';
