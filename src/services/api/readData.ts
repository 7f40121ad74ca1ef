import type { Envelope } from './envelope.ts';

/** A refusal by the API, with what its caller may branch on. */
export class ApiFailure extends Error {
  readonly code: string | undefined;
  /** How many more times a PIN or code may be tried. */
  readonly attemptsRemaining: number | undefined;

  constructor(message: string, code?: string, attemptsRemaining?: number) {
    super(message);
    this.name = 'ApiFailure';
    this.code = code;
    this.attemptsRemaining = attemptsRemaining;
  }
}

/** The server's own words for its refusal, else the caller's. */
export function refusalText(answer: Envelope | null | undefined, fallback: string): string {
  const error = answer?.error;
  return (typeof error === 'string' ? error : error?.message) || fallback;
}

/** What the API answered, or an `ApiFailure`. Null is an answer; a record that is no envelope is passed on as it is. */
export function readData<Data>(answer: Envelope<Data> | null | undefined, fallback: string): Data {
  if (answer && answer.success !== false) return answer.data === undefined ? (answer as unknown as Data) : answer.data;
  const { code, attemptsRemaining } = { ...answer, ...(typeof answer?.error === 'object' ? answer.error : undefined) };
  throw new ApiFailure(refusalText(answer, fallback), code, attemptsRemaining);
}
