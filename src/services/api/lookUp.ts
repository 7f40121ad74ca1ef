import { apiClient } from './apiClient.ts';
import type { Envelope } from './envelope.ts';

const CACHE_MS = 30_000;

/** The first request's result per service: the "endpoint not found" response, or null if the service exists. */
const probes = new Map<string, { notFound: Promise<Envelope | null>; requestedAt: number }>();

/** A GET for a service that the API may not have. Caches "endpoint not found" per service for 30 s. */
export async function lookUp<Data>(path: string, get = apiClient.get): Promise<Envelope<Data>> {
  const [service = path] = /^\/api\/[^/?]+/.exec(path) ?? [];
  const known = probes.get(service);
  if (known && Date.now() - known.requestedAt < CACHE_MS) return ((await known.notFound) as Envelope<Data> | null) ?? get<Data>(path);

  const response = get<Data>(path);
  const notFound = response.then(
    ({ success, error }) => (!success && isNoEndpoint(error) ? { success, error } : null),
    () => {
      // A network error does not show whether the service exists.
      probes.delete(service);
      return null;
    },
  );
  probes.set(service, { notFound, requestedAt: Date.now() });
  return response;
}

/** The server's error for an unknown route, as opposed to a missing record. */
export const isNoEndpoint = (error: unknown): boolean => isNotFound(error) && /^Endpoint .* not found/.test(Object(error).message);

/** Accepts a response's `error` or the `ApiFailure` thrown for it. */
export const isNotFound = (error: unknown): boolean => Object(error).code === 'NOT_FOUND';
