import { copyText } from './copyText.ts';
import { timeoutSignal } from './timeoutSignal.ts';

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
