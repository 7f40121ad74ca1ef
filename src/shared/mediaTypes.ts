/** The first extension is the one given to a file without a name. Of two types with the same extension, files have the first. */
export const EXTENSIONS_BY_TYPE = Object.entries({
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
  'video/x-flv': ['flv'],
  'application/mxf': ['mxf'],
  'image/jpeg': ['jpg', 'jpeg'],
  'image/png': ['png'],
  'image/webp': ['webp'],
  'image/gif': ['gif'],
  'image/avif': ['avif'],
  'image/heic': ['heic', 'heif'],
  'image/bmp': ['bmp'],
  'image/tiff': ['tif', 'tiff'],
  'audio/webm': ['webm'],
  'audio/ogg': ['ogg'],
  'audio/mp4': ['m4a'],
  'audio/mpeg': ['mp3'],
  'audio/wav': ['wav'],
  'audio/aac': ['aac'],
});

/** The media type for a file name's extension. */
export function typeOfName(name: string): string | undefined {
  const extension = name.slice(name.lastIndexOf('.') + 1).toLowerCase();
  return EXTENSIONS_BY_TYPE.find(([, extensions]) => extensions.includes(extension))?.[0];
}

/** Ignores parameters such as the codecs. */
export function extensionOfType(type: string): string | undefined {
  const [name] = type.toLowerCase().split(';');
  return EXTENSIONS_BY_TYPE.find(([known]) => known === name?.trim())?.[1][0];
}
