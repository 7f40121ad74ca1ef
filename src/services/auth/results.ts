import type { Envelope } from '../api/apiClient.ts';
import { ApiFailure, readData } from '../api/readData.ts';
import { failureText } from '../lib/index.ts';

/** Returns the response's data if it has the given fields. Otherwise throws the server's message or `failure`. */
export function requireData<Data extends object>(response: Envelope<Data>, failure: string, ...fields: (keyof Data)[]): Data {
  // A string error is the API client's own technical text, so users get `failure` instead.
  const data = readData(typeof response.error === 'string' ? { ...response, error: undefined } : response, failure);
  if (fields.some((field) => !data?.[field])) throw new ApiFailure(failure);
  return data;
}

export const NO_CONNECTION = 'Kelumi could not be reached. Check your connection and try again.';

export interface Failed {
  success: false;
  error: string;
  /** The server's error code, such as "USERNAME_TAKEN". */
  errorCode?: string;
  /** Tells `notifyFailure` if the session has ended. */
  cause?: unknown;
}

export const failed = (error: unknown, fallback: string): Failed => ({
  success: false,
  error: failureText(error, fallback),
  errorCode: error instanceof ApiFailure ? error.code : undefined,
  cause: Object(error).cause,
});

/** Converts a promise to a success or failure result that never rejects. */
export async function settle<Done extends object>(work: Promise<Done>, fallback: string): Promise<({ success: true } & Done) | Failed> {
  try {
    return { success: true, ...(await work) };
  } catch (error) {
    return failed(error, fallback);
  }
}
