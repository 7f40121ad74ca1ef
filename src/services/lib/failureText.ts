/** The API's 404 messages for a path that it has no route for, as opposed to a missing record ("Post not found."). */
const MISSING_ENDPOINT = /^(Endpoint .* not found|Route not found:)/;

/** The sign-in form shows this message, so it gets no toast. */
export const SESSION_ENDED = 'Your session has ended. Please sign in again.';

/**
 * The text to show the user for a failure: the error's own message, or `fallback` when that would not help them. That is
 * the case for a `TypeError` (a network failure or a bug) and for a missing endpoint.
 */
export function failureText(error: unknown, fallback: string): string {
  const text = error instanceof Error && !(error instanceof TypeError) ? error.message : error;
  return typeof text === 'string' && text && !MISSING_ENDPOINT.test(text) ? text : fallback;
}
