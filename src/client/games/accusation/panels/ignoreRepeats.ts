import type { KeyboardEvent } from 'react';

/** For `onKeyDown`: holding a key down must not press one button after the other. */
export function ignoreRepeats(event: KeyboardEvent): void {
  if (event.repeat && [' ', 'Enter'].includes(event.key)) event.preventDefault();
}
