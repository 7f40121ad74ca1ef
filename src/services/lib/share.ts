/** Writes to the clipboard; throws when the browser refuses. */
export async function copyText(text: string): Promise<void> {
  if (navigator.clipboard) return navigator.clipboard.writeText(text);
  // Pages on plain http have no clipboard object.
  const field = document.createElement('textarea');
  field.value = text;
  field.style.cssText = 'position:fixed;opacity:0';
  // An open dialog keeps the focus to itself, so the field has to stand inside it.
  (document.activeElement?.closest('[role=dialog]') ?? document.body).append(field);
  field.select();
  const copied = document.execCommand('copy');
  field.remove();
  if (!copied) throw new Error('The clipboard is not available.');
}

export interface ShareContent {
  title: string;
  text: string;
  url: string;
}

export type ShareChannel = 'WhatsApp' | 'Messages' | 'system';
export type ShareOutcome = 'opened' | 'copied' | 'dismissed';

/** Hands something on. Where there is no share sheet the text and the link are copied; other failures are thrown. */
export async function shareVia(road: ShareChannel, { title, text, url }: ShareContent): Promise<ShareOutcome> {
  const message = `${text}\n${url}`;
  if (road === 'WhatsApp') {
    window.open(`https://wa.me/?text=${encodeURIComponent(message)}`, '_blank', 'noopener,noreferrer');
    return 'opened';
  }
  if (road === 'Messages') {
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

/** The address that opens a post. It is never taken from the page's own address, which may hold a sign-in code. */
export function postLink(id: string): string {
  return `${window.location.origin}/?post=${encodeURIComponent(id)}`;
}

export function downloadFile(file: Blob | string, name: string): void {
  const link = document.createElement('a');
  link.href = typeof file === 'string' ? file : URL.createObjectURL(file);
  link.download = name;
  // A file of another origin is opened instead of saved: not in place of the app.
  if (typeof file === 'string') link.target = '_blank';
  link.click();
  // The browser reads the address after this task has ended.
  if (typeof file !== 'string') setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
}
