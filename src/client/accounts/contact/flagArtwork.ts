// The flags of African countries as simple SVG shapes, in a 180 x 120 view box.

const rect = (x: number, y: number, width: number, height: number, fill: string) =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" fill="${fill}"/>`;
/**
 * Later shapes paint over earlier ones, so a disc placed after a background covers it, and a
 * smaller disc placed after a larger one leaves a ring.
 */
const disc = (x: number, y: number, radius: number, fill: string) => `<circle cx="${x}" cy="${y}" r="${radius}" fill="${fill}"/>`;
/**
 * `points` holds "x,y" pairs separated by spaces. SVG closes a polygon by itself, so '0,0 60,60
 * 0,120' is already a whole triangle on the left edge.
 */
const shape = (points: string, fill: string) => `<polygon points="${points}" fill="${fill}"/>`;

/** Equal stripes, from left to right. */
const verticalStripes = (...colours: string[]) => {
  // Three colours give a width of 60, so the stripes start at x 0, 60 and 120.
  const width = 180 / colours.length;
  return colours.map((fill, index) => rect(index * width, 0, width, 120, fill)).join('');
};

/** Horizontal stripes from top to bottom, of equal height unless `heights` is given. */
function bands(colours: string[], heights = colours.map(() => 120 / colours.length)): string {
  // Running top edge of the next band, carried from one step of the map to the next, so the bands
  // must be visited in order. Heights of 30, 60 and 30 start at 0, 30 and 90 and fill the 120
  // units.
  let top = 0;
  return colours
    .map((fill, index) => {
      // A colour without a matching height gets a band of height 0, which does not show. Explicit
      // heights have to add up to 120 to cover the flag.
      const height = heights[index] ?? 0;
      // `top` moves on before the rectangle is drawn, so the next line subtracts the height again.
      // For heights 34 and 6, the second band moves `top` from 34 to 40 and is drawn at 34.
      top += height;
      return rect(0, top - height, 180, height, fill);
    })
    .join('');
}

/**
 * Walks clockwise around the centre in ten steps of 36 degrees, alternating between outer tips and
 * inner corners. For centre 90,61 and radius 20, the first corner is 90.0,41.0 and the second, at
 * length 7.64, is 94.5,54.8.
 */
function starPoints(x: number, y: number, radius: number): string {
  const corners = Array.from({ length: 10 }, (_, index) => {
    const length = index % 2 === 0 ? radius : radius * 0.382;
    const angle = (index * Math.PI) / 5;
    // The cosine is subtracted because y grows downwards in SVG. This puts corner 0 straight above
    // the centre, so the star stands on two tips.
    return `${(x + length * Math.sin(angle)).toFixed(1)},${(y - length * Math.cos(angle)).toFixed(1)}`;
  });
  return corners.join(' ');
}

/**
 * The star reaches a full radius above its centre but only about 0.81 of it below. With centre y
 * 61 and radius 20 it spans from 41 to about 77, so a centre slightly under 60 looks balanced in
 * the 120 units.
 */
const star = (x: number, y: number, radius: number, fill: string) => shape(starPoints(x, y, radius), fill);
/**
 * Fixed to the middle of the view box. The stroke is centred on the edge and adds 2 units outside
 * it: with radius 28 the top tip lies at y 32 and the paint starts at y 30.
 */
const outlinedStar = (radius: number, colour: string) =>
  `<polygon points="${starPoints(90, 60, radius)}" fill="none" stroke="${colour}" stroke-width="4" stroke-linejoin="round"/>`;
/** Opens to the right: a disc partly covered by one in the background colour. */
const crescent = (x: number, radius: number, fill: string, behind: string) =>
  disc(x, 60, radius, fill) + disc(x + radius * 0.3, 60, radius * 0.8, behind);

const WHITE = '#fff';
const BLACK = '#000';

/**
 * Fragments without an `<svg>` root, which `toCssImage` adds. Within an entry the order is the
 * stacking order, background first. The type promises a string for every key, but a code that is
 * not listed gives undefined, and `WavingCountryFlag` relies on that to fall back to the emoji.
 * The values are built when the module loads, so the arrow-function helpers and colour constants
 * must be declared above this object.
 */
export const FLAG_ARTWORK: Record<string, string> = {
  NG: verticalStripes('#008751', WHITE, '#008751'),
  CI: verticalStripes('#f77f00', WHITE, '#009e60'),
  ML: verticalStripes('#14b53a', '#fcd116', '#ce1126'),
  GN: verticalStripes('#ce1126', '#fcd116', '#009460'),
  TD: verticalStripes('#002664', '#fecb00', '#c60c30'),
  SN: verticalStripes('#00853f', '#fdef42', '#e31b23') + star(90, 61, 20, '#00853f'),
  CM: verticalStripes('#007a5e', '#ce1126', '#fcd116') + star(90, 61, 20, '#fcd116'),
  DZ: rect(0, 0, 90, 120, '#006233') + rect(90, 0, 90, 120, WHITE) + algerianEmblem(),
  BJ: rect(0, 0, 72, 120, '#008751') + rect(72, 0, 108, 60, '#fcd116') + rect(72, 60, 108, 60, '#e8112d'),
  MG: rect(0, 0, 60, 120, WHITE) + rect(60, 0, 120, 60, '#fc3d32') + rect(60, 60, 120, 60, '#007e3a'),
  GH: bands(['#ce1126', '#fcd116', '#006b3f']) + star(90, 61, 21, BLACK),
  SL: bands(['#1eb53a', WHITE, '#0072c6']),
  GA: bands(['#009e60', '#fcd116', '#3a75c4']),
  EG: bands(['#ce1126', WHITE, BLACK]) + disc(90, 60, 14, '#c09300'),
  NE: bands(['#e05206', WHITE, '#0db02b']) + disc(90, 60, 15, '#e05206'),
  ET: bands(['#078930', '#fcdd09', '#da121a']) + disc(90, 60, 31, '#0f47af') + outlinedStar(24, '#fcdd09'),
  SD: bands(['#d21034', WHITE, BLACK]) + shape('0,0 60,60 0,120', '#007229'),
  LY: bands(['#e70013', BLACK, '#239e46'], [30, 60, 30]) + crescent(88, 17, WHITE, BLACK),
  BF: bands(['#ef2b2d', '#009e49']) + star(90, 62, 24, '#fcd116'),
  AO: `${bands(['#cc092f', BLACK])}<circle cx="90" cy="60" r="22" fill="none" stroke="#ffcb00" stroke-width="7" stroke-dasharray="9 5"/>`,
  RW: bands(['#00a1de', '#fad201', '#20603d'], [60, 30, 30]) + disc(145, 30, 15, '#e5be01'),
  MU: bands(['#ea2839', '#1a206d', '#ffd500', '#00a551']),
  KE:
    bands([BLACK, WHITE, '#bb0000', WHITE, '#006600'], [34, 6, 40, 6, 34]) +
    `<ellipse cx="90" cy="60" rx="17" ry="36" fill="#bb0000" stroke="${WHITE}" stroke-width="4"/><ellipse cx="90" cy="60" rx="7" ry="25"/>`,
  GM: bands(['#ce1126', WHITE, '#0c1c8c', WHITE, '#3a7728'], [40, 8, 24, 8, 40]),
  BW: bands(['#75aadb', WHITE, BLACK, WHITE, '#75aadb'], [44, 6, 20, 6, 44]),
  TG: bands(['#006a4e', '#ffce00', '#006a4e', '#ffce00', '#006a4e']) + rect(0, 0, 72, 72, '#d21034') + star(36, 38, 24, WHITE),
  UG: bands([BLACK, '#fcdc04', '#d90000', BLACK, '#fcdc04', '#d90000']) + disc(90, 60, 19, WHITE) + disc(90, 60, 8, '#d90000'),
  MA: rect(0, 0, 180, 120, '#c1272d') + outlinedStar(28, '#006233'),
  SO: rect(0, 0, 180, 120, '#4189dd') + star(90, 62, 28, WHITE),
  TN: rect(0, 0, 180, 120, '#e70013') + disc(90, 60, 32, WHITE) + crescent(88, 23, '#e70013', WHITE) + star(98, 60, 12, '#e70013'),
  ZM: rect(0, 0, 180, 120, '#198a00') + rect(126, 46, 18, 74, '#de2010') + rect(144, 46, 18, 74, BLACK) + rect(162, 46, 18, 74, '#ef7d00'),
  CD:
    rect(0, 0, 180, 120, '#007fff') +
    shape('0,120 0,84 126,0 180,0 180,36 54,120', '#f7d618') +
    shape('0,120 0,92 138,0 180,0 180,28 42,120', '#ce1021') +
    star(32, 31, 22, '#f7d618'),
  TZ:
    rect(0, 0, 180, 120, '#fcd116') +
    shape('0,0 122,0 0,81', '#1eb53a') +
    shape('180,120 58,120 180,39', '#00a3dd') +
    shape('0,120 0,90 135,0 180,0 180,30 45,120', BLACK),
  CG: rect(0, 0, 180, 120, '#fbde4a') + shape('0,0 120,0 0,120', '#009543') + shape('180,120 60,120 180,0', '#dc241f'),
  ZA:
    bands(['#e03c31', '#001489']) +
    `<path d="M0 0L90 60H180M0 120L90 60" fill="none" stroke="${WHITE}" stroke-width="40"/>` +
    '<path d="M0 0L90 60H180M0 120L90 60" fill="none" stroke="#007749" stroke-width="24"/>' +
    shape('0,14 69,60 0,106', '#ffb81c') +
    shape('0,25 52,60 0,95', BLACK),
};

/**
 * `FLAG_ARTWORK` calls this while it is being built, further up. That works because a function
 * declaration is hoisted; as a `const` arrow function here it would throw when the module loads.
 */
function algerianEmblem(): string {
  const red = '#d21034';
  // Needs a path instead of `crescent`, because its background has two colours.
  return `<path d="M104 39a27 27 0 1 0 0 42a21.5 21.5 0 1 1 0-42z" fill="${red}"/>${star(103, 60, 12, red)}`;
}
