import type { AddToast } from '../types.ts';

/** Goes on once a part of the card has arrived. A lost connection costs the reader a sentence, not the card. */
export async function loadPart(load: () => Promise<unknown>, onAddToast: AddToast, goOn: () => void): Promise<void> {
  try {
    await load();
  } catch {
    return onAddToast('Could not open this. Check your connection and try again.', 'error');
  }
  goOn();
}
