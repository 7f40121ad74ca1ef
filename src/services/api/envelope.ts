import { SessionEnded } from '../lib/index.ts';

export interface ApiError {
  message?: string;
  code?: string;
  attemptsRemaining?: number;
  details?: unknown;
}

/** What every API call resolves to, including error responses. `readData` unwraps it. */
export interface Envelope<Data = unknown> {
  success: boolean;
  data?: Data;
  /** A string when the client wrote the error itself. */
  error?: ApiError | string;
  code?: string;
  attemptsRemaining?: number;
  /** The HTTP status of an error response. */
  status?: number;
}

interface ResponseStatus {
  ok: boolean;
  status: number;
  statusText: string;
}

let hasSessionEnded = async (): Promise<boolean> => false;

/** Sets what finds out, after a request was rejected as a guest's, whether that is because the session has ended. */
export function watchUnauthorized(check: typeof hasSessionEnded): void {
  hasSessionEnded = check;
}

/** Parses a response body, and adds an error if it is not JSON or if a failed response has none. */
export async function readEnvelope<Data>(
  { ok, status, statusText }: ResponseStatus,
  body: string,
  invalidText: string,
  toError: (message: string) => ApiError | string = (message) => ({ message }),
): Promise<Envelope<Data>> {
  let envelope: Envelope<Data> | null = null;
  try {
    envelope = JSON.parse(body);
  } catch {
    // Handled below.
  }
  if (typeof envelope !== 'object' || envelope === null) return { success: false, error: toError(invalidText), ...(!ok && { status }) };
  if (ok) return envelope;
  let error = envelope.error ?? toError(`HTTP Error ${status}: ${statusText}`);
  // Other 401 responses are about a PIN or a code.
  if (Object(error).code === 'UNAUTHORIZED' && (await hasSessionEnded())) error = new SessionEnded();
  // A gateway's own JSON error has no `success`, and callers would read it as data.
  return { ...envelope, success: false, status, error };
}
