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
  /** The HTTP status of a rejected upload. */
  status?: number;
}

interface ResponseStatus {
  ok: boolean;
  status: number;
  statusText: string;
}

/** Parses a response body, and adds an error if it is not JSON or if a failed response has none. */
export function readEnvelope<Data>(
  { ok, status, statusText }: ResponseStatus,
  body: string,
  invalidText: string,
  toError: (message: string) => ApiError | string = (message) => ({ message }),
): Envelope<Data> {
  let envelope: Envelope<Data> | null = null;
  try {
    envelope = JSON.parse(body);
  } catch {
    // Handled below.
  }
  if (typeof envelope !== 'object' || envelope === null) return { success: false, error: toError(invalidText) };
  if (ok) return envelope;
  // A gateway's own JSON error has no `success`, and callers would read it as data.
  return { ...envelope, success: false, error: envelope.error ?? toError(`HTTP Error ${status}: ${statusText}`) };
}
