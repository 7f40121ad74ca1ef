interface EncodeOptions {
  quality: number;
  /** Keeps transparency where the browser cannot encode WebP, at the price of a large PNG. */
  transparent?: boolean;
}

/** Encodes a canvas as WebP, or as JPEG where the browser cannot, as in Safari. */
export async function encodePicture(canvas: HTMLCanvasElement, { quality, transparent = false }: EncodeOptions): Promise<Blob | null> {
  const encode = (type: string) => new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, type, quality));
  // For a type that it does not know, a browser returns a PNG.
  const picture = await encode('image/webp');
  return transparent || picture?.type === 'image/webp' ? picture : encode('image/jpeg');
}
