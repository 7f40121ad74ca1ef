import { notify } from './notify.ts';

/** Writes to the clipboard; throws if the browser does not allow it. */
export async function copyText(text: string): Promise<void> {
  if (navigator.clipboard) return navigator.clipboard.writeText(text);
  // Pages on plain http have no clipboard object.
  const field = document.createElement('textarea');
  field.value = text;
  field.style.cssText = 'position:fixed;opacity:0';
  // An open dialog traps focus, so the field has to be inside it.
  (document.activeElement?.closest('[role=dialog]') ?? document.body).append(field);
  field.select();
  const copied = document.execCommand('copy');
  field.remove();
  if (!copied) throw new Error('The clipboard is not available.');
}

/** Copies the text and confirms it with a toast. Returns false if the browser does not allow it. */
export async function copyAndNotify(text: string, success: string, failure = 'Could not copy. Please try again.'): Promise<boolean> {
  try {
    await copyText(text);
    notify(success);
    return true;
  } catch (error) {
    console.error('Failed to copy URL:', error);
    notify(failure, 'error');
    return false;
  }
}
