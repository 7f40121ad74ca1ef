import { notify } from './notify.ts';
import { timeoutSignal } from './timeoutSignal.ts';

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

export interface ShareContent {
  title: string;
  text: string;
  url: string;
}

export type ShareChannel = 'WhatsApp' | 'Messages' | 'system';
export type ShareOutcome = 'opened' | 'copied' | 'dismissed';

/** Shares through the given channel. Without a system share sheet it copies the text and link instead. Throws on failure. */
export async function shareVia(channel: ShareChannel, { title, text, url }: ShareContent): Promise<ShareOutcome> {
  const message = `${text}\n${url}`;
  if (channel === 'WhatsApp') {
    window.open(`https://wa.me/?text=${encodeURIComponent(message)}`, '_blank', 'noopener,noreferrer');
    return 'opened';
  }
  if (channel === 'Messages') {
    window.location.href = `sms:?body=${encodeURIComponent(message)}`;
    return 'opened';
  }
  if (!navigator.share) {
    await copyText(message);
    return 'copied';
  }
  try {
    await navigator.share({ title, text, url });
    return 'opened';
  } catch (error) {
    if (error instanceof DOMException && error.name === 'AbortError') return 'dismissed';
    throw error;
  }
}

const READ_TIMEOUT_MS = 120_000;

export async function readFile(url: string): Promise<Blob> {
  const response = await fetch(url, { signal: timeoutSignal(READ_TIMEOUT_MS) });
  if (!response.ok) throw new Error(`The media request failed with status ${response.status}.`);
  return response.blob();
}

export function downloadFile(file: Blob | string, name: string): void {
  const link = document.createElement('a');
  link.href = typeof file === 'string' ? file : URL.createObjectURL(file);
  link.download = name;
  // Browsers open a cross-origin file instead of saving it; a new tab keeps it from replacing the app.
  if (typeof file === 'string') link.target = '_blank';
  link.click();
  // The download starts asynchronously, so the URL cannot be revoked at once.
  if (typeof file !== 'string') setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
}
