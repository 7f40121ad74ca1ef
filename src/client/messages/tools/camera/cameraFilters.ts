/** Weights of red, green and blue for each channel, from the definitions of the CSS filter functions. */
const GREY = [
  [0.213, 0.715, 0.072],
  [0.213, 0.715, 0.072],
  [0.213, 0.715, 0.072],
];
const SEPIA = [
  [0.393, 0.769, 0.189],
  [0.349, 0.686, 0.168],
  [0.272, 0.534, 0.131],
];

/** `css` filters the live picture. The rest says the same for the pixels of a photo: how far they move towards a tone. */
export const CAMERA_FILTERS = [
  { id: 'none', css: 'none', tone: GREY, strength: 0, contrast: 1 },
  { id: 'warm', css: 'sepia(0.3) contrast(1.1)', tone: SEPIA, strength: 0.3, contrast: 1.1 },
  { id: 'vivid', css: 'saturate(1.5) contrast(1.1)', tone: GREY, strength: -0.5, contrast: 1.1 },
  { id: 'noir', css: 'grayscale(1) contrast(1.2)', tone: GREY, strength: 1, contrast: 1.2 },
] as const;

export type CameraFilter = (typeof CAMERA_FILTERS)[number];

/** Filters RGBA pixels in place, for Safari, whose canvas has no `filter`. */
export function filterPixels(pixels: Uint8ClampedArray, { tone, strength, contrast }: CameraFilter): void {
  const offset = 127.5 * (1 - contrast);
  const source = pixels.slice();
  for (const [channel, row] of tone.entries()) {
    const [r = 0, g = 0, b = 0] = row.map((weight, from) => contrast * (strength * weight + (from === channel ? 1 - strength : 0)));
    for (let at = 0; at < pixels.length; at += 4) {
      pixels[at + channel] = r * (source[at] ?? 0) + g * (source[at + 1] ?? 0) + b * (source[at + 2] ?? 0) + offset;
    }
  }
}
