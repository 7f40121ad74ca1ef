import { apiClient } from './apiClient.ts';
import type { Envelope } from './envelope.ts';

const REMEMBERED = 30_000;

/** Answers "not found" by path, so that no card asks for the same nothing on every scroll. */
const missing = new Map<string, { answer: Envelope; until: number }>();

/** Reads what the API may not have. */
export async function lookUp<Data>(path: string, get = apiClient.get): Promise<Envelope<Data>> {
  const [route = path] = path.split('?');
  const known = missing.get(route);
  if (known && known.until > Date.now()) return known.answer as Envelope<Data>;

  const answer = await get<Data>(path);
  if (isNotFound(answer.error)) missing.set(route, { answer, until: Date.now() + REMEMBERED });
  else missing.delete(route);
  return answer;
}

/** True for the refusal of an answer, and for the error that `readData` makes of it. */
export const isNotFound = (error: unknown): boolean => Object(error).code === 'NOT_FOUND';
