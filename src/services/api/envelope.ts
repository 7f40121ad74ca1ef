export interface ApiError {
  message?: string;
  code?: string;
  attemptsRemaining?: number;
  details?: unknown;
}

/** What every call to the API resolves to, a refusal too. `readData` opens it. */
export interface Envelope<Data = unknown> {
  success: boolean;
  data?: Data;
  /** A plain text where no server wrote it. */
  error?: ApiError | string;
  code?: string;
  attemptsRemaining?: number;
  /** The HTTP status, on a refused upload. */
  status?: number;
}

interface Answer {
  ok: boolean;
  status: number;
  statusText: string;
}

/** Reads the body of an answer and puts into words what it leaves unsaid. */
export function readEnvelope<Data>(
  { ok, status, statusText }: Answer,
  body: string,
  invalidText: string,
  toError: (message: string) => ApiError | string = (message) => ({ message }),
): Envelope<Data> {
  let envelope: Envelope<Data> | null = null;
  try {
    envelope = JSON.parse(body);
  } catch {
    // No JSON: answered below.
  }
  if (typeof envelope !== 'object' || envelope === null) return { success: false, error: toError(invalidText) };
  if (!ok) envelope.error ??= toError(`HTTP Error ${status}: ${statusText}`);
  return envelope;
}
