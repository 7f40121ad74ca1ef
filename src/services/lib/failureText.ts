/** The API's 404 messages for a path that it has no route for, as opposed to a missing record ("Post not found."). */
const MISSING_ENDPOINT = /^(Endpoint .* not found|Route not found:)/;

/** The error of a request that needs a new sign-in, which a screen shows after it. The sign-in form opens instead of a toast. */
export const SESSION_ENDED = 'Your session had ended. Please try again.';

/**
 * The text to show the user for a failure: the error's own message, or `fallback` when that would not help them. That is
 * the case for a `TypeError` (a network failure or a bug) and for a missing endpoint.
 */
export function failureText(error: unknown, fallback: string): string {
  const text = error instanceof Error && !(error instanceof TypeError) ? error.message : error;
  return typeof text === 'string' && text && !MISSING_ENDPOINT.test(text) ? text : fallback;
}
