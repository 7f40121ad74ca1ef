import { dismissToasts, notify } from './notify.ts';

/** The API's 404 messages for a path that it has no route for, as opposed to a missing record ("Post not found."). */
const MISSING_ENDPOINT = /^(Endpoint .* not found|Route not found:)/;

/** The error of a request that needs a new sign-in. A screen shows its message beside the form, to be read after the sign-in. */
export class SessionEnded extends Error {
  readonly code = 'UNAUTHORIZED';

  constructor() {
    super('Your session had ended. Please try again.');
    this.name = 'SessionEnded';
  }
}

/**
 * The text to show the user for a failure: the error's own message, or `fallback` when that would not help them. That is
 * the case for a missing endpoint and for the browser's own errors: a `TypeError` (a network failure or a bug) or a
 * `DOMException` (such as a timeout, which has another name and text in Safari).
 */
export function failureText(error: unknown, fallback: string): string {
  const isBrowsers = error instanceof TypeError || error instanceof DOMException;
  const text = error instanceof Error && !isBrowsers ? error.message : error;
  return typeof text === 'string' && text && !MISSING_ENDPOINT.test(text) ? text : fallback;
}

/** Whether the sign-in form is open because of this failure, so that no toast is needed. */
export const isSessionEnded = (error: unknown): boolean =>
  error instanceof SessionEnded || (error instanceof Object && 'cause' in error && isSessionEnded(error.cause));

/** Shows a failure as a toast, unless the session has ended. */
export function notifyFailure(error: unknown, fallback: string, { subject }: { subject?: string } = {}): void {
  if (!isSessionEnded(error)) notify(failureText(error, fallback), 'error', { subject });
  else if (subject) dismissToasts(subject);
}
