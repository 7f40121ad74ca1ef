import { notifyFailure } from './failureText.ts';

interface Optimistic<Result> {
  /** Applies the change locally. */
  apply(): void;
  /** Reverts only this change; the state may have changed in other ways since. */
  undo(): void;
  send(): Promise<Result>;
  /** Applies the server's value. */
  adopt?(result: Result): void;
  /** The toast text when the error has no usable message. */
  failure?: string;
  /** The subject of a toast that announced the change early, so that the failure replaces it. */
  subject?: string;
}

/** Resolves to true if the server accepted the change. Otherwise rolls it back and shows a toast. */
export async function optimistic<Result>(change: Optimistic<Result>): Promise<boolean> {
  const { apply, undo, send, adopt, failure, subject } = change;
  apply();
  let result: Result;
  try {
    result = await send();
  } catch (error) {
    undo();
    notifyFailure(error, failure ?? 'That did not work. Please try again.', { subject });
    return false;
  }
  adopt?.(result);
  return true;
}
