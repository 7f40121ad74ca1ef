const TYPE_BY_EXTENSION = new Map(
  Object.entries({
    mp4: 'video/mp4',
    m4v: 'video/mp4',
    mov: 'video/quicktime',
    webm: 'video/webm',
    ogv: 'video/ogg',
    ogg: 'video/ogg',
    '3gp': 'video/3gpp',
    '3g2': 'video/3gpp2',
    ts: 'video/mp2t',
    avi: 'video/x-msvideo',
    mkv: 'video/x-matroska',
    mpg: 'video/mpeg',
    mpeg: 'video/mpeg',
    mxf: 'application/mxf',
    flv: 'video/x-flv',
    wmv: 'video/x-ms-wmv',
    jpg: 'image/jpeg',
    jpeg: 'image/jpeg',
    png: 'image/png',
    webp: 'image/webp',
    gif: 'image/gif',
    avif: 'image/avif',
    heic: 'image/heic',
    heif: 'image/heic',
    bmp: 'image/bmp',
    tif: 'image/tiff',
    tiff: 'image/tiff',
  }),
);

// Parameters may list codecs but cannot contain a slash: given a list of types, browsers use the last one.
const MEDIA_TYPE = /^(?:image|video|audio)\/[\w.+-]+ *(?:;[ -.0-~]*)?$/i;

/** The media type for a file name's extension. */
export const typeOfName = (name: string): string | undefined => TYPE_BY_EXTENSION.get(name.slice(name.lastIndexOf('.') + 1).toLowerCase());

/**
 * The Content-Type to store for an upload. Media are served from the app's own origin, so a declared HTML or script type
 * is never kept.
 */
export function storedMediaType(declared: string, name: string): string {
  return MEDIA_TYPE.test(declared) ? declared : (typeOfName(name) ?? 'application/octet-stream');
}
