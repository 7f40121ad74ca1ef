/** The chat's built-in stickers, GIFs and wallpapers. Captions need the app's typeface on the page that renders them. */

import { range, wave } from './scenes.ts';
import { CLOTHES, HELD_OBJECTS, type Mood, wumble } from './wumble.ts';

const INK = '#1a0d08';
const GOLD = '#ffc933';

const svg = (viewBox: string, content: string) => `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${viewBox}">${content}</svg>`;
const line = (d: string, width = 5, colour = INK) =>
  `<path d="${d}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`;
/**
 * Draws the left half and then its mirror image about x = 100: the matrix maps x to 200 - x, so a
 * shape at 46 reappears at 154. Use it only inside a 200-wide drawing, and keep ids out of the
 * half, as they would occur twice.
 */
const both = (half: string) => `${half}<g transform="matrix(-1 0 0 1 200 0)">${half}</g>`;

/**
 * Pieces share the mascot's 200-wide coordinates, so they can be joined as strings, with later
 * ones painted on top. The beads hang on a parabola: index 5 sits lowest at (100, 155), while
 * indexes 1 and 9 are level at y = 155 - 16 * 1.15 = 136.6.
 */
const WORN = {
  shades: `${both(`<path d="M46 72h50v16c0 13-9 21-24 21s-26-9-26-21z" fill="${INK}"/>${line('M56 94l12-14', 4, '#8a7f7a')}`)}${line('M32 78l14-3h108l14 3', 6)}`,
  crown: `<g transform="rotate(-7 100 40)"><path d="M64 46L56 2l26 18 18-28 18 28 26-18-8 44q-36-9-72 0z" fill="${GOLD}" stroke="#b86b00" stroke-width="3" stroke-linejoin="round"/><circle cx="100" cy="26" r="6" fill="#ff0033"/><circle cx="76" cy="32" r="4" fill="#0f9488"/><circle cx="124" cy="32" r="4" fill="#0f9488"/></g>`,
  beads: range(11)
    .map((index) => `<circle cx="${45 + index * 11}" cy="${155 - (index - 5) ** 2 * 1.15}" r="6.5" fill="#d6202f" stroke="#8f0f1b"/>`)
    .join(''),
  headphones: `${line('M26 92C18 4 182 4 174 92', 11, '#312e81')}${both('<rect x="10" y="70" width="28" height="52" rx="14" fill="#4f46e5"/><rect x="30" y="76" width="10" height="40" rx="5" fill="#1e1b4b"/>')}`,
  partyHat: `<g transform="rotate(10 100 44)"><path d="M74 42l26-56 26 56q-26 9-52 0z" fill="#7c3aed"/>${line('M84 22l34 6M92 5l17 3', 5, GOLD)}<circle cx="100" cy="-14" r="7" fill="#ff4d6d"/></g>`,
  halo: `<ellipse cx="100" cy="-2" rx="42" ry="10" fill="none" stroke="${GOLD}" stroke-width="7"/>`,
};

const naira = (colour: string) => line('M-6 8V-8L6 8V-8M-10-2h20M-10 2h20', 2.2, colour);
/**
 * The pivot at y = 196 lies 6 units below the note's lower edge (128 + 62 = 190), so notes drawn
 * with different turns spread like a fan held at one point.
 */
const banknote = (turn: number) =>
  `<g transform="rotate(${turn} 100 196)"><rect x="82" y="128" width="36" height="62" rx="4" fill="#35b56a" stroke="#14663a" stroke-width="2.5"/><circle cx="100" cy="150" r="13" fill="#c9f5d8"/><g transform="translate(100 150) scale(.85)">${naira('#14663a')}</g></g>`;
/**
 * Later notes cover earlier ones, so the order runs from the outer pair inwards and ends with the
 * upright note in front.
 */
const CASH = [-42, 42, -21, 21, 0].map(banknote).join('');

/** Eyes, cheeks and a smile for a thing, centred on the point. */
const face = (x: number, y: number) =>
  `<g transform="translate(${x - 100} ${y})">${both(`<circle cx="80" cy="0" r="6.5" fill="${INK}"/><circle cx="82" cy="-2" r="2.2" fill="#fff"/><circle cx="68" cy="13" r="6.5" fill="#ff4a5e" opacity=".5"/>`)}${line('M91 10q9 9 18 0', 4)}</g>`;
const steam = (x: number, y: number) => [-24, 0, 24].map((dx) => line(`M${x + dx} ${y}q-9-9 0-18t0-18`, 6, '#d9cfc7')).join('');
const animalEyes = (y: number) =>
  both(`<circle cx="72" cy="${y}" r="10" fill="${INK}"/><circle cx="75" cy="${y - 4}" r="3.6" fill="#fff"/>`);
/**
 * `y` is where the line below the nose starts. The nose reaches from y - 7 to y + 5 and is painted
 * last, so it covers the top of that line.
 */
const muzzle = (y: number, nose = INK) =>
  `${line(`M100 ${y}v9m-15 3q8 8 15-3 7 11 15 3`, 4)}<path d="M89 ${y - 7}h22q-3 12-11 12t-11-12z" fill="${nose}"/>`;

/**
 * The specks in the second drawing are scattered by remainders instead of random numbers, so every
 * run gives the same picture. Index 3 starts at x = 50 + 111 % 100 = 61 and y = 78 + 33 % 24 = 87.
 */
const FOOD = [
  `${steam(92, 56)}${line('M146 96c44-8 44 60-4 56', 14, '#0b7a70')}<path d="M32 72h120v68c0 30-22 46-60 46s-60-16-60-46z" fill="#19c2b0"/><ellipse cx="92" cy="72" rx="60" ry="13" fill="#d8fff9"/><ellipse cx="92" cy="74" rx="51" ry="8" fill="#6b3a26"/>${face(92, 124)}`,
  `${steam(100, 44)}<path d="M28 108c0-72 144-72 144 0z" fill="#f0541e"/>${range(14)
    .map((index) =>
      line(`M${50 + ((index * 37) % 100)} ${78 + ((index * 11) % 24)}l5 ${index % 2 ? 3 : -3}`, 4, index % 4 ? '#ffa04a' : '#35c759'),
    )
    .join('')}<path d="M16 106h168c0 48-32 78-84 78s-84-30-84-78z" fill="#ffd596"/>${line('M18 108h164', 9, '#fff0d2')}${face(100, 138)}`,
  `${line('M108 70l14-52 30-8', 9, '#35c759')}<circle cx="54" cy="58" r="30" fill="#ffae00"/><circle cx="54" cy="58" r="22" fill="#ffe08a"/>${line('M32 58h44M54 36v44M38 42l32 32M70 42L38 74', 3, '#ffae00')}<path d="M48 58h106l-12 120q-1 12-13 12H73q-12 0-13-12z" fill="#ffd9de"/><path d="M57 80h88l-10 96q-1 7-8 7H75q-7 0-8-7z" fill="#ff5e6b"/>${face(101, 124)}`,
  `<g transform="rotate(-12 100 100)"><path d="M6 70h188c0 128-188 128-188 0z" fill="#1f9d4d"/><path d="M16 70h168c0 114-168 114-168 0z" fill="#eaffd9"/><path d="M23 70h154c0 104-154 104-154 0z" fill="#ff5e6b"/>${both(`<ellipse cx="44" cy="88" rx="3" ry="6" fill="${INK}"/><ellipse cx="78" cy="130" rx="3" ry="5" fill="${INK}"/>`)}${face(100, 98)}</g>`,
];

const CAT = `${both('<path d="M26 90L22 18l62 34z" fill="#9aa3b5"/><path d="M36 70l-2-34 30 18z" fill="#ffb3c1"/>')}<ellipse cx="100" cy="110" rx="82" ry="68" fill="#9aa3b5"/>${line('M100 48v20M82 50l3 14M118 50l-3 14', 6, '#6b7385')}<ellipse cx="100" cy="142" rx="36" ry="26" fill="#f1f3f8"/>${animalEyes(108)}${muzzle(130, '#ff7088')}${both(line('M52 130l-40-6M52 142l-36 8', 3))}`;
/**
 * The patch is centred at (130, 92), behind the right eye at (128, 94), so the two must move
 * together. The tongue comes before the muzzle so that the mouth line is drawn over its upper
 * edge.
 */
const DOG = `<rect x="32" y="32" width="136" height="148" rx="64" fill="#e0a562"/><ellipse cx="130" cy="92" rx="22" ry="25" fill="#b9763a"/>${both('<path d="M58 36C16 30 0 96 14 122c12 16 38-6 44-86z" fill="#7d4630"/>')}<ellipse cx="100" cy="140" rx="42" ry="34" fill="#fff0d2"/><path d="M88 141h24v16c0 17-24 17-24 0z" fill="#ff5e6b"/>${animalEyes(94)}${muzzle(126)}`;
/**
 * Twelve circles turned in steps of 30 degrees about (100, 102) close a full ring of 360. The mane
 * comes first, so the ears and face cover its inner part.
 */
const LION = `${range(12)
  .map((index) => `<circle cx="100" cy="34" r="27" fill="#b8480f" transform="rotate(${index * 30} 100 102)"/>`)
  .join(
    '',
  )}${both('<circle cx="56" cy="58" r="17" fill="#ffb83d"/><circle cx="56" cy="58" r="8" fill="#b8480f"/>')}<circle cx="100" cy="106" r="62" fill="#ffb83d"/><ellipse cx="100" cy="136" rx="32" ry="24" fill="#fff0d2"/>${animalEyes(100)}${muzzle(126)}`;
const ELEPHANT = `${both('<ellipse cx="42" cy="88" rx="40" ry="54" fill="#7f93c9"/><ellipse cx="42" cy="90" rx="26" ry="38" fill="#f3b6cb"/>')}<circle cx="100" cy="92" r="58" fill="#9db0e0"/>${both(line('M76 132q-8 12-4 22', 9, '#fff0d2'))}${line('M100 112v44c0 26 32 28 38 8', 28, '#9db0e0')}${line('M92 122h16M92 134h16', 3, '#7f93c9')}${animalEyes(88)}`;

/** Lettering across the foot of a 200-wide figure. */
const caption = (text: string, y = 218) =>
  `<text x="100" y="${y}" text-anchor="middle" transform="rotate(-4 100 ${y})" font-family="Plus Jakarta Sans" font-weight="800" font-size="${Math.min(52, 320 / text.length)}" fill="#fff" stroke="${INK}" stroke-width="10" stroke-linejoin="round" paint-order="stroke">${text}</text>`;

/** The mascot without its shadow on the ground. */
const cutOut = (mood: Mood) => wumble(mood).replace(/<ellipse cx="100" cy="201"[^>]*>/, '');

/**
 * Turns the blurred outline into a hard white border. The matrix sets red, green and blue to 1 and
 * alpha to 28a - 2, so a blurred alpha below about 0.07 vanishes and one above about 0.11 is
 * opaque. The drawing is merged last and covers the middle.
 */
const WHITE_EDGE =
  '<filter id="edge" x="-20%" y="-20%" width="140%" height="140%"><feGaussianBlur in="SourceAlpha" stdDeviation="4"/><feColorMatrix values="0 0 0 0 1 0 0 0 0 1 0 0 0 0 1 0 0 0 28 -2"/><feMerge><feMergeNode/><feMergeNode in="SourceGraphic"/></feMerge></filter>';
/**
 * The default box leaves 14 units free on each side of a 200-wide drawing, as the border would
 * otherwise be cut off at the edge.
 */
const sticker = (content: string, viewBox = '-14 -14 228 228') => svg(viewBox, `${WHITE_EDGE}<g filter="url(#edge)">${content}</g>`);
/**
 * The caption is inside the filtered group, so it gets the white border too. Its size depends on
 * its length: 'REALLY?' is set at 320 / 7, about 45.7, while 'LOL' stays at the limit of 52.
 */
const mascotSticker = (mood: Mood, text = '') => sticker(cutOut(mood) + (text && caption(text, 208)), '-30 -24 260 260');

/** Four stickers for each category of the picker. */
export const STICKERS: Record<string, string[]> = {
  coffee: FOOD.map((food) => sticker(food)),
  memes: [
    mascotSticker({ eyes: 'joy', mouth: 'laugh', arms: 'up', lean: -6 }, 'LOL'),
    mascotSticker({ eyes: 'lazy', mouth: 'smirk', arms: 'hips' }, 'REALLY?'),
    mascotSticker({ eyes: 'sad', mouth: 'sad', arms: 'plot' }, 'ABEG'),
    mascotSticker({ eyes: 'bright', mouth: 'kiss', arms: 'up' }, 'OMO!'),
  ],
  animals: [CAT, DOG, LION, ELEPHANT].map((animal) => sticker(animal)),
  lifestyle: [
    mascotSticker({ eyes: 'open', mouth: 'smirk', arms: 'hips', worn: WORN.shades }),
    mascotSticker({ eyes: 'joy', mouth: 'smile', arms: 'down', lean: 5, worn: WORN.headphones }),
    mascotSticker({ eyes: 'lazy', mouth: 'smile', arms: 'hips', worn: WORN.crown + WORN.beads }),
    mascotSticker({ eyes: 'wink', mouth: 'smile', arms: 'hold', held: CASH }),
  ],
};

/** A looping clip of a figure that sways and hops. Flat colours keep a GIF small. */
function clip(background: string, text: string, figure: Mood | string, sway = 6, hop = 0) {
  // A string is taken as a finished drawing and must bring its own flat colours. A mood is drawn
  // as the mascot, and its two `url(#...)` fills are replaced by plain colours: the GIF palette
  // has room for 32 colours and no dithering, so shading would show as bands.
  const flat = typeof figure === 'string' ? figure : cutOut(figure).replace('url(#fur)', '#ff8f1f').replace('url(#belly)', '#ffe3b4');
  // The figure is prepared once, and each frame only moves it. It rotates about (100, 180), low in
  // the drawing, so the top swings widest; the caption is outside the moving group and stays
  // still.
  return (t: number) =>
    svg(
      '-36 -30 272 272',
      `<rect x="-36" y="-30" width="272" height="272" fill="${background}"/><circle cx="100" cy="100" r="118" fill="#fff" opacity=".14"/>
      <g transform="translate(0 ${hop * wave(t, 1, 0.25)}) rotate(${sway * wave(t)} 100 180)">${flat}</g>${caption(text, 222)}`,
    );
}

/** By file name. `t` is the position in the loop, from 0 to 1. */
export const GIFS: Record<string, (t: number) => string> = {
  'how-far': clip('#0a7d45', 'HOW FAR?', { eyes: 'open', mouth: 'laugh', arms: 'wave' }),
  'no-wahala': clip('#0e7490', 'NO WAHALA', { eyes: 'open', mouth: 'smile', arms: 'down', worn: WORN.shades }, 3),
  oya: clip('#be123c', 'OYA!', { eyes: 'bright', mouth: 'laugh', arms: 'hips' }, 0, 7),
  gbedu: clip('#a21caf', 'GBEDU', { eyes: 'joy', mouth: 'smile', arms: 'down', worn: WORN.headphones }, 7, 3),
  'e-choke': clip('#1d4ed8', 'E CHOKE!', { eyes: 'bright', mouth: 'cheese', arms: 'up' }, 2, 6),
  legwork: clip('#6d28d9', 'LEGWORK', { eyes: 'wink', mouth: 'laugh', arms: 'hips' }, 11, 4),
  odogwu: clip('#3b1d0e', 'ODOGWU', { eyes: 'lazy', mouth: 'smile', arms: 'hips', worn: WORN.crown + WORN.beads }, 3),
  chai: clip('#334155', 'CHAI!', { eyes: 'sad', mouth: 'sad', arms: 'up' }),
  abeg: clip('#115e59', 'ABEG', { eyes: 'sad', mouth: 'sad', arms: 'plot' }, 0, 4),
  lol: clip('#4338ca', 'LOL', { eyes: 'joy', mouth: 'laugh', arms: 'hold' }, 9),
  yes: clip('#15803d', 'YES!', { eyes: 'joy', mouth: 'laugh', arms: 'up', worn: WORN.partyHat }, 0, 6),
  thanks: clip('#9d174d', 'THANK YOU', { eyes: 'joy', mouth: 'smile', arms: 'plot' }, 0, 4),
  wow: clip('#7e22ce', 'WOW', { eyes: 'bright', mouth: 'kiss', arms: 'up' }, 0, 6),
  hmm: clip('#3f3f46', 'HMM...', { eyes: 'sly', mouth: 'smirk', arms: 'plot' }, 3),
  cat: clip('#b45309', 'MEOW', CAT),
  dog: clip('#0369a1', 'WOOF!', DOG, 7, 3),
  love: clip('#831843', 'LOVE YOU', { eyes: 'joy', mouth: 'smile', arms: 'hold', held: HELD_OBJECTS.heart }, 4),
};

/** Small outlines, about 24 units across and centred on the origin. */
const MOTIFS = {
  crown: 'M-11 8l-2-16 8 6 5-9 5 9 8-6-2 16z',
  gem: 'M-12-3l5-7H7l5 7L0 11zM-12-3h24M-4-3L0 11 4-3',
  star: 'M0-12l4 8 8 1-6 6 2 9-8-4-8 4 2-9-6-6 8-1z',
  chevrons: 'M-10-2L0-9l10 7M-10 4L0-3l10 7M-10 10L0 3l10 7',
  shield: 'M0-12l10 4v8C10 6 6 10 0 12-6 10-10 6-10 0v-8z',
  note: 'M-4 7V-8l13-3V4M-4 7a3.5 3.5 0 1 1 0-.1M9 4a3.5 3.5 0 1 1 0-.1',
  glass: 'M-10-10h20L0 2zM0 2v9M-5 11H5',
  sparkle: 'M0-11Q1-1 11 0 1 1 0 11-1 1-11 0-1-1 0-11z',
  naira: 'M-6 9V-9L6 9V-9M-10-2h20M-10 2h20',
  cowrie: 'M0-12C10-9 10 9 0 12-10 9-10-9 0-12zM0-8v16M-3-4h6M-3 0h6M-3 4h6',
};

/** A pattern of motifs with the mascot as a tinted emblem, quiet enough to read messages on. */
function wallpaper([top, bottom]: [string, string], tint: string, motifs: (keyof typeof MOTIFS)[], mood: Mood): string {
  // Lays out 16 rows of 7, with odd rows shifted by half a step like bricks. Index 9 is row 1,
  // column 2, so x = 130 + 32.5 = 162.5 and y = 64.
  const pattern = range(16 * 7).map((index) => {
    const row = Math.floor(index / 7);
    const x = (index % 7) * 65 + (row % 2) * 32.5;
    const y = row * 56 + 8;
    // Leaves a hole for the emblem around the same centre. Its radius of 148 exceeds the emblem's
    // 122 by 26, more than the 12 or so units that a motif extends from its own centre.
    if (Math.hypot(x - 195, y - 480) < 148) return '';
    // Adding the row keeps motifs from lining up in columns: with three of them, the cell one row
    // down is 7 + 1 = 8 places on, and 8 % 3 = 2, so it differs. The fallback covers an empty
    // list, where the remainder is NaN.
    const motif = MOTIFS[motifs[(index + row) % motifs.length] ?? 'star'];
    // The angle falls between -25 and 24 degrees and is fixed by the index: for 9, 423 % 50 = 23,
    // which gives -2.
    return `<g transform="translate(${x} ${y}) rotate(${((index * 47) % 50) - 25})">${line(motif, 1.6, tint)}</g>`;
  });
  // The box is scaled by 1.5 when saved at 585 x 1266. The mascot's centre line, x = 100, lands at
  // 113 + 82 = 195, the middle of the emblem, so a change of scale needs a new offset as well.
  return svg(
    '0 0 390 844',
    `<linearGradient id="wall" x2=".3" y2="1"><stop stop-color="${top}"/><stop offset="1" stop-color="${bottom}"/></linearGradient>
    <rect width="390" height="844" fill="url(#wall)"/><g opacity=".26">${pattern.join('')}</g>
    <circle cx="195" cy="480" r="122" fill="${tint}" fill-opacity=".07" stroke="${tint}" stroke-opacity=".26" stroke-width="1.6"/>
    <g transform="translate(113 400) scale(.82)" opacity=".42">${cutOut(mood)}</g>`,
  );
}

/** By file name, without the extension. */
export const WALLPAPERS: Record<string, string> = {
  'Kelumi the boss': wallpaper(['#140a05', '#4a1f06'], '#ffae00', ['crown', 'gem', 'sparkle'], {
    eyes: 'open',
    mouth: 'smirk',
    arms: 'hips',
    worn: WORN.shades + WORN.crown,
  }),
  'Kelumi the commander': wallpaper(['#0e140a', '#36451f'], '#c5d98a', ['star', 'chevrons', 'shield'], {
    eyes: 'sly',
    mouth: 'smirk',
    arms: 'hips',
    worn: CLOTHES.beret,
  }),
  'Kelumi the party goer': wallpaper(['#1c0b3a', '#6b1241'], '#ff9ad5', ['note', 'glass', 'sparkle'], {
    eyes: 'joy',
    mouth: 'laugh',
    arms: 'up',
    worn: WORN.partyHat,
  }),
  'Kelumi the prophet': wallpaper(['#0a1530', '#0b4a46'], '#ffe08a', ['naira', 'cowrie', 'sparkle'], {
    eyes: 'joy',
    mouth: 'smile',
    arms: 'hold',
    held: CASH,
    worn: WORN.halo,
  }),
};
