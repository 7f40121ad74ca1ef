// The name and MIME type under which a media item is uploaded.

/** The first extension is the one given to a file without a name. */
const EXTENSIONS_BY_TYPE = Object.entries({
  'video/mp4': ['mp4', 'm4v'],
  'video/quicktime': ['mov'],
  'video/webm': ['webm'],
  'video/x-matroska': ['mkv'],
  'video/ogg': ['ogv', 'ogg'],
  'video/3gpp': ['3gp'],
  'video/3gpp2': ['3g2'],
  'video/x-msvideo': ['avi'],
  'video/mpeg': ['mpg', 'mpeg'],
  'video/mp2t': ['ts', 'mts', 'm2ts'],
  'video/x-ms-wmv': ['wmv'],
  'image/jpeg': ['jpg', 'jpeg'],
  'image/png': ['png'],
  'image/webp': ['webp'],
  'image/gif': ['gif'],
  'image/avif': ['avif'],
});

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
  const typeByExtension = EXTENSIONS_BY_TYPE.find(([, extensions]) => extensions.includes(knownExtension))?.[0];
  const type = ([body.type, mimeType, typeByExtension].find((known) => known && known !== GENERIC_TYPE) ?? GENERIC_TYPE).toLowerCase();
  const extensionByType = EXTENSIONS_BY_TYPE.find(([known]) => known === type)?.[1][0] ?? (type.startsWith('video/') ? 'mp4' : '');
  const base = (ownExtension && withoutExtension(name).slice(-MAX_BASE_LENGTH)) || fallbackName;
  return new File([body], `${base}.${ownExtension || extensionByType || knownExtension || 'bin'}`, { type });
}

/** The only name under which the server finds a stored video's 480p rendition. The video's URL ends in "<index>-<name>". */
export const renditionName = (mediaUrl: string): string => `${withoutExtension(mediaUrl.replace(/.*\/\d+-/, ''))}-480.mp4`;
