import { whenOnline } from '../lib/whenOnline.ts';

/** The user cancelled the upload, so it is not retried. */
export class UploadCancelled extends Error {}

/** The server rejected the upload for a reason that a quick retry cannot fix. */
export class UploadRejected extends Error {
  readonly status: number;

  constructor(message: string, status: number) {
    super(message);
    this.status = status;
  }
}

/** The status of a server whose disk is full. */
export const INSUFFICIENT_STORAGE = 507;

interface RetryPolicy {
  attempts: number;
  /** Doubles after each failure. */
  firstDelayMs: number;
  maxDelayMs: number;
}

/** Retries with exponential backoff, once the network is back, and throws the last error when no attempts are left. */
export async function withRetries<Result>(
  { attempts, firstDelayMs, maxDelayMs }: RetryPolicy,
  run: () => Promise<Result>,
): Promise<Result> {
  for (let failures = 1; ; failures += 1) {
    try {
      return await run();
    } catch (error) {
      if (failures === attempts || error instanceof UploadCancelled || error instanceof UploadRejected) throw error;
      const wait = Math.min(maxDelayMs, firstDelayMs * 2 ** (failures - 1));
      await new Promise((resolve) => setTimeout(resolve, wait));
      await whenOnline();
    }
  }
}
