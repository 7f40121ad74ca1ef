import { failureText } from './failureText.ts';
import { type NoticeKind, notify } from './notify.ts';

interface Optimistic<Answer> {
  /** Shows the change at once. */
  apply(): void;
  /** Takes back this one change from the state as it is by then. */
  undo(): void;
  send(): Promise<Answer>;
  /** Takes over what the server says. */
  adopt?(answer: Answer): void;
  /** What to say when the failure has no words of its own. */
  failure?: string;
  kind?: NoticeKind;
}

/** True when the server took the change. Otherwise it is undone and the user is told why. */
export async function optimistic<Answer>({ apply, undo, send, adopt, failure, kind = 'error' }: Optimistic<Answer>): Promise<boolean> {
  apply();
  let answer: Answer;
  try {
    answer = await send();
  } catch (error) {
    undo();
    notify(failureText(error, failure ?? 'That did not work. Please try again.'), kind);
    return false;
  }
  adopt?.(answer);
  return true;
}
