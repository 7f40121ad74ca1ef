// The name and MIME type under which a media item is uploaded.
import { extensionOfType, typeOfName } from '#/shared/mediaTypes.ts';

const GENERIC_TYPE = 'application/octet-stream';
const EXTENSION = /\.([a-z0-9]{2,8})$/i;
/** The server keeps the last 80 characters of a name. A longer one would be cut differently from its 480p rendition's. */
const MAX_BASE_LENGTH = 64;

const extensionOf = (name: string): string | undefined => EXTENSION.exec(name)?.[1]?.toLowerCase();

export const withoutExtension = (name: string): string => name.replace(EXTENSION, '').trim();

interface Origin {
  /** Empty if unknown. */
  name: string;
  mimeType?: string;
  url: string;
  /** Used if `name` has no extension. */
  fallbackName: string;
}

/** Names the bytes and gives them a specific MIME type: phones provide files with neither. */
export function toUploadFile(body: Blob, { name, mimeType, url, fallbackName }: Origin): File {
  const ownExtension = extensionOf(name);
  const knownExtension = ownExtension ?? extensionOf(url.replace(/[?#].*/s, '')) ?? '';
  const type = (
    [body.type, mimeType, typeOfName(knownExtension)].find((known) => known && known !== GENERIC_TYPE) ?? GENERIC_TYPE
  ).toLowerCase();
  const extensionByType = extensionOfType(type) ?? (type.startsWith('video/') ? 'mp4' : '');
  const base = (ownExtension && withoutExtension(name).slice(-MAX_BASE_LENGTH)) || fallbackName;
  return new File([body], `${base}.${ownExtension || extensionByType || knownExtension || 'bin'}`, { type });
}
