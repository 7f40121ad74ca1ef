// What the export draws over a video and after it. Lengths are canvas pixels.

const WHITE = '#FFFFFF';
const ACCENT = '#FF5E00';

type Context = CanvasRenderingContext2D;

const font = (weight: number, size: number): string => `${weight} ${size}px sans-serif`;
/**
 * The size follows the canvas width but never falls below `least`: with a share of 0.035 and a
 * least of 14, a width of 720 gives 25, while 360 gives 12 and is raised to 14.
 */
const scaledSize = ({ canvas }: Context, least: number, share: number): number => Math.max(least, Math.floor(share * canvas.width));
/**
 * drawOpeningBadge measures the text before the bullet, both spaces included, so a change here
 * must be made there too.
 */
const credit = (handle: string): string => `KELUMI  •  ${handle}`;

function write(context: Context, text: string, x: number, y: number, colour: string, textFont: string): void {
  context.font = textFont;
  context.fillStyle = colour;
  context.fillText(text, x, y);
}

function traceRoundedRect(context: Context, x: number, y: number, width: number, height: number, radius: number): void {
  const [right, bottom] = [x + width, y + height];
  context.beginPath();
  context.moveTo(x + radius, y);
  context.arcTo(right, y, right, bottom, radius);
  context.arcTo(right, bottom, x, bottom, radius);
  context.arcTo(x, bottom, x, y, radius);
  context.arcTo(x, y, right, y, radius);
  context.closePath();
}

interface Badges {
  /** Opacities; 0 hides the badge. */
  opening: number;
  middle: number;
  /** The middle badge invites the viewer to earn instead of naming the creator. */
  invites: boolean;
}

/**
 * The middle badge shows while `phase` runs from 0 to 1, which is from 45% to 70% of the duration,
 * and fades over the first and last fifth of that. Of 20 seconds it takes 9 to 14, with fades of
 * one second; second 12 has phase 0.6, so the badge is at its full 0.85 and may invite. In a video
 * under about 5.5 seconds both badges show at once for a while, in opposite corners.
 */
export function badgesAt(seconds: number, duration: number, isMonetized: boolean): Badges {
  const opacity = (fade: number) => 0.85 * Math.min(1, Math.max(0, fade));
  const phase = (seconds - 0.45 * duration) / (0.25 * duration);
  return {
    opening: opacity((2.5 - seconds) / 0.5),
    middle: opacity(Math.min(phase, 1 - phase) / 0.2),
    invites: isMonetized && phase > 0.4 && phase < 0.7,
  };
}

function drawOpeningBadge(context: Context, handle: string): void {
  const size = scaledSize(context, 14, 0.035);
  const [x, y] = [0.06 * context.canvas.width, 0.08 * context.canvas.height];
  context.font = font(900, size);
  // `y` is the text's baseline, so the box starts 1.3 sizes above it and ends 0.5 below. The font
  // must be set before the text is measured.
  traceRoundedRect(context, x - 0.8 * size, y - 1.3 * size, context.measureText(credit(handle)).width + 1.6 * size, 1.8 * size, 0.6 * size);
  context.fillStyle = 'rgba(0, 0, 0, 0.55)';
  context.fill();
  write(context, credit(handle), x, y, WHITE, font(900, size));
  // The accent dot covers the text's own bullet.
  const bulletCentre = context.measureText('KELUMI  ').width + context.measureText('•').width / 2;
  // Without a new path, the fill below would also paint the rounded box in the accent colour.
  context.beginPath();
  context.arc(x + bulletCentre, y - 0.35 * size, 0.2 * size, 0, 2 * Math.PI);
  context.fillStyle = ACCENT;
  context.fill();
}

function drawMiddleBadge(context: Context, firstLine: string, secondLine = ''): void {
  const { width, height } = context.canvas;
  const size = scaledSize(context, 13, 0.032);
  context.font = font(900, size);
  const badgeWidth = Math.max(context.measureText(firstLine).width, context.measureText(secondLine).width) + 1.6 * size;
  const badgeHeight = (secondLine ? 3.4 : 1.8) * size;
  // The lower right corner stays at 94% of the width and 88% of the height, so a longer text or a
  // second line extends the box to the left and upwards.
  const [left, top] = [0.94 * width - badgeWidth, 0.88 * height - badgeHeight];
  traceRoundedRect(context, left, top, badgeWidth, badgeHeight, 0.5 * size);
  context.fillStyle = 'rgba(0, 0, 0, 0.6)';
  context.fill();
  write(context, firstLine, left + 0.8 * size, top + 1.3 * size, WHITE, font(900, size));
  write(context, secondLine, left + 0.8 * size, top + 2.5 * size, ACCENT, font(700, 0.85 * size));
}

export function drawAttribution(context: Context, handle: string, { opening, middle, invites }: Badges): void {
  // Opacity, font and colour would otherwise carry over into whatever is drawn next on this
  // context.
  context.save();
  context.globalAlpha = opening;
  if (opening > 0) drawOpeningBadge(context, handle);
  context.globalAlpha = middle;
  if (middle > 0) drawMiddleBadge(context, invites ? 'KELUMI' : credit(handle), invites ? 'Earn from your content' : '');
  context.restore();
}

/** `progress` runs from 0 to 1. */
export function drawEndCard(context: Context, handle: string, progress: number): void {
  const { width, height } = context.canvas;
  const glow = context.createRadialGradient(width / 2, height / 2, 10, width / 2, height / 2, 0.6 * width);
  glow.addColorStop(0, 'rgba(255, 94, 0, 0.25)');
  glow.addColorStop(1, 'rgba(9, 9, 11, 0)');
  context.save();
  // The opaque fill comes first and hides the previous picture. Both fills precede the opacity and
  // the transform, so they cover the whole canvas even at progress 0.
  for (const fill of ['#09090B', glow]) {
    context.fillStyle = fill;
    context.fillRect(0, 0, width, height);
  }
  context.globalAlpha = Math.min(1, 2 * progress);
  // The origin moves to the centre before the scaling, so the text grows from there. At progress
  // 0.25 it has opacity 0.5 and scale 0.925.
  context.translate(width / 2, height / 2);
  context.scale(0.9 + 0.1 * progress, 0.9 + 0.1 * progress);
  context.textAlign = 'center';
  const [nameSize, taglineSize, linkSize] = [scaledSize(context, 28, 0.08), scaledSize(context, 14, 0.035), scaledSize(context, 12, 0.03)];
  const site = (import.meta.env.VITE_SITE_ORIGIN || location.origin).replace(/^https?:\/\/|\/$/g, '');
  // Each y is a baseline relative to the centre: on a canvas 720 wide, the four lines lie at
  // -45.6, 0, 45 and 79.8.
  write(context, 'KELUMI', 0, -0.8 * nameSize, ACCENT, font(900, nameSize));
  write(context, handle, 0, 0, WHITE, font(800, scaledSize(context, 18, 0.045)));
  write(context, 'Create. Share. Earn.', 0, 1.8 * taglineSize, '#A1A1AA', font(600, taglineSize));
  write(context, `${site}/${handle}`, 0, 3.8 * linkSize, ACCENT, font(800, linkSize));
  context.restore();
}
