/** Usually enough to decide. A slow phone takes seconds to load a whole photo. */
const START_BYTES = 256 * 1024;

async function loads(picture: Blob | string): Promise<boolean> {
  const url = typeof picture === 'string' ? picture : URL.createObjectURL(picture);
  const isLoaded = await new Promise<boolean>((resolve) => {
    Object.assign(new Image(), { onload: () => resolve(true), onerror: () => resolve(false), src: url });
  });
  if (typeof picture !== 'string') URL.revokeObjectURL(url);
  return isLoaded;
}

/** False for formats that this browser lacks, such as an iPhone's HEIC in Chromium, and for SVG, which the server does not show. */
export async function canOpenPicture(picture: Blob | string): Promise<boolean> {
  if (typeof picture === 'string') return loads(picture);
  if (picture.type.startsWith('image/svg')) return false;
  return (await loads(picture.slice(0, START_BYTES, picture.type))) || loads(picture);
}
