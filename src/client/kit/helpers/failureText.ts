/** What to tell the user about a failure: the error's own message, else the caller's sentence. */
export function failureText(error: unknown, fallback: string): string {
  if (typeof error === 'string') return error || fallback;
  return (error instanceof Error && error.message) || fallback;
}
