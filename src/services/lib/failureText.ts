/**
 * What to tell the user about a failure: the error's own message, else the caller's sentence. A `TypeError` is a lost
 * connection or a fault of ours: its words are the browser's and help nobody.
 */
export function failureText(error: unknown, fallback: string): string {
  if (typeof error === 'string') return error || fallback;
  return (error instanceof Error && !(error instanceof TypeError) && error.message) || fallback;
}
