import type { Envelope } from './envelope.ts';

/** An error response from the API. */
export class ApiFailure extends Error {
  readonly code: string | undefined;
  /** How many more times a PIN or code may be tried. */
  readonly attemptsRemaining: number | undefined;

  constructor(message: string, code?: string, attemptsRemaining?: number, cause?: unknown) {
    super(message, { cause });
    this.name = 'ApiFailure';
    this.code = code;
    this.attemptsRemaining = attemptsRemaining;
  }
}

/** The response's error message, or the fallback. */
export function responseErrorText(response: Envelope | null | undefined, fallback: string): string {
  const error = response?.error;
  return (typeof error === 'string' ? error : error?.message) || fallback;
}

/** Returns the response's data, which may be null, or throws an `ApiFailure`. A body without `data` is returned whole. */
export function readData<Data>(response: Envelope<Data> | null | undefined, fallback: string): Data {
  if (response && response.success !== false) return response.data === undefined ? (response as unknown as Data) : response.data;
  const { code, attemptsRemaining } = { ...response, ...(typeof response?.error === 'object' ? response.error : undefined) };
  throw new ApiFailure(
    responseErrorText(response, fallback),
    code,
    attemptsRemaining,
    response?.error instanceof Error ? response.error : undefined,
  );
}
