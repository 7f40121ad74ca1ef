import { formatCount } from '#/services/lib/index.ts';

/** 999, 1.0K, 12.3M. */
export const formatCompactCount = (count: number | null | undefined): string => formatCount(count, { upper: true, keepZero: true });

const PREVIEW_WORDS = 3;
/** Only an endless word reaches it. */
const PREVIEW_CHARACTERS = 100;

/** The start of a caption as one line, and whether it leaves anything out. */
export function captionPreview(caption: string): { text: string; isCut: boolean } {
  const words = caption.match(/\S+/g) ?? [];
  const text = [...words.slice(0, PREVIEW_WORDS).join(' ')].slice(0, PREVIEW_CHARACTERS).join('');
  return { text, isCut: text !== words.join(' ') };
}

/** Escapes spaces and non-ASCII letters without escaping them twice. A malformed URL is only trimmed. */
export function normalizeMediaUrl(url: string | null | undefined): string {
  const trimmed = (url ?? '').trim();
  if (/^(data|blob):/.test(trimmed)) return trimmed;
  try {
    return encodeURI(decodeURI(trimmed));
  } catch {
    return trimmed;
  }
}
