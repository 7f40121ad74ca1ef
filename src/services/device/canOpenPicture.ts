/** False for formats that this browser lacks, such as an iPhone's HEIC in Chromium. */
export async function canOpenPicture(picture: Blob | string): Promise<boolean> {
  const url = typeof picture === 'string' ? picture : URL.createObjectURL(picture);
  const isLoaded = await new Promise<boolean>((resolve) => {
    Object.assign(new Image(), { onload: () => resolve(true), onerror: () => resolve(false), src: url });
  });
  if (typeof picture !== 'string') URL.revokeObjectURL(url);
  return isLoaded;
}
