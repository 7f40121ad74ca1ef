/** The user stopped the upload: nothing tries again. */
export class UploadCancelled extends Error {}

interface Patience {
  attempts: number;
  /** Doubles with every failure. */
  firstWait: number;
  longestWait: number;
}

/** Runs until it succeeds, and throws the last failure when the attempts are used up. */
export async function keepTrying<Result>({ attempts, firstWait, longestWait }: Patience, run: () => Promise<Result>): Promise<Result> {
  for (let failures = 1; ; failures += 1) {
    try {
      return await run();
    } catch (error) {
      if (failures === attempts || error instanceof UploadCancelled) throw error;
      const wait = Math.min(longestWait, firstWait * 2 ** (failures - 1));
      await new Promise((resolve) => setTimeout(resolve, wait));
    }
  }
}
