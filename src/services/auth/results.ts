import type { Envelope } from '../api/apiClient.ts';
import { ApiFailure, readData } from '../api/readData.ts';
import { failureText } from '../lib/index.ts';

/** What an answer holds, with the fields that its caller needs; else an error in the server's words or the caller's. */
export function needData<Data extends object>(answer: Envelope<Data>, failure: string, ...fields: (keyof Data)[]): Data {
  // A plain text is the API client's own and tells people nothing.
  const data = readData(typeof answer.error === 'string' ? { ...answer, error: undefined } : answer, failure);
  if (fields.some((field) => !data?.[field])) throw new ApiFailure(failure);
  return data;
}

export interface Failed {
  success: false;
  error: string;
  /** The server's code for a refusal, such as "USERNAME_TAKEN". */
  errorCode?: string;
}

export const failed = (error: unknown, fallback: string): Failed => ({
  success: false,
  error: failureText(error, fallback),
  errorCode: error instanceof ApiFailure ? error.code : undefined,
});

/** The outcome as a record, so that nothing is thrown. */
export async function settle<Done extends object>(work: Promise<Done>, fallback: string): Promise<({ success: true } & Done) | Failed> {
  try {
    return { success: true, ...(await work) };
  } catch (error) {
    return failed(error, fallback);
  }
}
