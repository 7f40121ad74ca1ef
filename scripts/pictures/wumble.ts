/** Wumble, the mascot: one figure, composed from variants of eyes, brows, mouth and arms, in a 200 x 210 view box. */

const FUR = '#ff7a12';
const SHADE = '#d93c00';
const DARK = '#1a0d08';
const LIP = '#7a1f00';

/**
 * An unfilled stroke with round ends and corners, used for the limbs and for most facial lines.
 */
const line = (d: string, width: number, colour: string) =>
  `<path d="${d}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`;

/** Adds the mirror image of a left half. */
const both = (half: string) => `${half}<g transform="matrix(-1 0 0 1 200 0)">${half}</g>`;

/** `dx` and `dy` move the pupils. */
function openEyes(dx = 0, dy = 0, size = 1): string {
  // `toMiddle` moves a pupil towards the nose, while `dx` moves both pupils the same way. With
  // `dx` = 5 they are at x 78 and 132. Both highlights move with the pupil. `size` scales the
  // radii but not these distances.
  const eye = (x: number, toMiddle: number) => `
    <ellipse cx="${x}" cy="88" rx="${15.5 * size}" ry="${18.5 * size}" fill="#fff"/>
    <circle cx="${x + toMiddle + dx}" cy="${91 + dy}" r="${9.5 * size}" fill="${DARK}"/>
    <circle cx="${x + toMiddle + dx + 3.2}" cy="${86.5 + dy}" r="${3.6 * size}" fill="#fff"/>
    <circle cx="${x + toMiddle + dx - 3.4}" cy="${95 + dy}" r="${1.7 * size}" fill="#fff" opacity=".8"/>`;
  // The right eye must come second and its markup must begin with `<ellipse cx="130"`: the `wink`
  // variant cuts the string at that text to keep the left eye alone.
  return eye(70, 3) + eye(130, -3);
}

/**
 * An arch 28 wide, centred on `x` and bending upwards, as in a happy squint.
 */
const closedEye = (x: number) => line(`M${x - 14} 93q14-19 28 0`, 6, DARK);
/** Fur-coloured eyelids, sloping from the outer to the inner corner of each eye. */
const lids = (outer: number, inner: number) =>
  `<clipPath id="eyes"><ellipse cx="70" cy="88" rx="17" ry="20"/><ellipse cx="130" cy="88" rx="17" ry="20"/></clipPath>
  <g clip-path="url(#eyes)">${both(`<path d="M50 ${outer}L90 ${inner}V60H50z" fill="#ff8f1f"/>${line(`M50 ${outer}L90 ${inner}`, 4, SHADE)}`)}</g>`;

/**
 * These strings are built once, when the module loads. Y grows downwards, so the larger number
 * given to `lids` is the lower end: `lids(86, 70)` droops at the outer corners and looks sad,
 * `lids(72, 87)` droops towards the nose and looks sly. Lids come after the eyes to cover them.
 * They are clipped to 17 by 20, so an eye below them must stay smaller: at size 1.05 it is about
 * 16.3 by 19.4.
 */
const EYES = {
  open: openEyes(),
  bright: openEyes(0, -2, 1.1),
  aside: openEyes(5, 0),
  joy: closedEye(70) + closedEye(130),
  wink: `${openEyes(2, -1).split('<ellipse cx="130"')[0]}${closedEye(130)}`,
  sad: openEyes(0, 4, 1.05) + lids(86, 70),
  lazy: openEyes(4, 2) + lids(84, 84),
  sly: openEyes(5, 2) + lids(72, 87),
};

/**
 * Within a mouth, later shapes cover earlier ones: `laugh` paints the dark opening, then the
 * tongue, then the teeth.
 */
const MOUTHS = {
  smile: line('M82 113q18 15 36 0', 4.5, LIP),
  laugh: `<path d="M76 109q24 7 48 0c1 22-10 32-24 32s-25-10-24-32z" fill="${LIP}"/><path d="M86 134q14-11 28 0-6 7-14 7t-14-7z" fill="#ff5e6b"/><path d="M81 111q19 5 38 0l-1 6q-18 4-36 0z" fill="#fff"/>`,
  sad: line('M85 122q15-14 30 0', 4.5, LIP),
  cheese: `<path d="M76 109q24 8 48 0 3 18-10 20-14 2-28 0-13-2-10-20z" fill="#fff" stroke="${LIP}" stroke-width="4" stroke-linejoin="round"/>${line('M79 119q21 6 42 0M91 112l-1 16M109 112l1 16', 2, '#d9b9a0')}`,
  smirk: line('M84 117q20 9 33-8', 4.5, LIP) + line('M115 105q5 2 5 6', 3.5, LIP),
  kiss: `<path d="M95 109q9-3 9 3 0 3-5 4 6 1 6 5 0 6-10 3" fill="none" stroke="${LIP}" stroke-width="4.5" stroke-linecap="round" stroke-linejoin="round"/>`,
};

/** A left arm. The hand is at the end of the path. */
const limb = (d: string) => line(d, 17, SHADE) + line(d, 14, FUR);
/**
 * Each limb is a stroke of 17 under one of 14, which leaves an outline of 1.5 on both sides.
 * `wave` does not use `both`, because its arms differ: the left one hangs down and the mirrored
 * one is raised, with its hand at x 200 - 8 = 192. A new pose that crosses the belly must also be
 * named in `inFront`.
 */
const ARMS = {
  up: both(limb('M28 124C6 116 2 92 10 76')),
  wave: `${limb('M28 128C8 134 8 156 22 162')}<g transform="matrix(-1 0 0 1 200 0)">${limb('M28 122C2 112 -4 84 8 62')}</g>`,
  down: both(limb('M28 130C12 144 12 162 22 172')),
  hips: both(limb('M27 124C0 126 0 158 32 158')),
  /** These two poses cross the belly, so they are painted on top of the body. */
  hold: both(limb('M28 128C16 150 40 168 64 158')),
  plot: both(limb('M28 126C22 152 56 160 88 142')),
};

/**
 * The base of each ear reaches into the head. The body is painted later and hides it.
 */
const ears = both(
  `<path d="M52 60C28 32 38 10 52 10c13 0 22 18 24 34z" fill="${FUR}"/><path d="M55 46c-9-14-5-24 0-25 6 0 9 9 10 17z" fill="#ffd9a0"/>`,
);
const feet = both(
  `<ellipse cx="74" cy="192" rx="21" ry="10" fill="${SHADE}"/><ellipse cx="73" cy="189.5" rx="19" ry="8.5" fill="${FUR}"/>`,
);
/**
 * The belly pattern: a longer row above a shorter one, painted right after the belly.
 */
const zigzag = line('M72 152l9 8 9-8 9 8 9-8 9 8 9-8M81 170l9 8 9-8 9 8 9-8', 3.2, SHADE);

/**
 * The variant names come from the keys of the tables above, so a variant added there is accepted
 * here without another change.
 */
export interface Mood {
  eyes: keyof typeof EYES;
  mouth: keyof typeof MOUTHS;
  arms: keyof typeof ARMS;
  /** Rotates the whole figure, in degrees. */
  lean?: number;
  /** Extra SVG markup: `held` goes between the body and the arms, `worn` on top of everything. */
  held?: string;
  worn?: string;
}

/**
 * Returns a fragment without an `svg` element, which the caller has to put around it. The order of
 * the markup is the order of the layers: feet, arms behind the body, ears, body, face, held
 * object, arms in front, clothes. The figure leans around (100, 196), at its feet. The ground
 * shadow is outside that group, so it stays level.
 */
export function wumble({ eyes, mouth, arms, lean = 0, held = '', worn = '' }: Mood): string {
  // Decides which of the two places below gets the arms; the other stays empty. For `hold` and
  // `plot` they come after `held`, so the hands lie over the object. In the other poses the body
  // hides the shoulders, and a held object covers any arm it meets.
  const inFront = arms === 'hold' || arms === 'plot';
  return `<defs>
    <radialGradient id="fur" cx=".38" cy=".26" r=".92"><stop offset="0" stop-color="#ffc24a"/><stop offset=".55" stop-color="${FUR}"/><stop offset="1" stop-color="${SHADE}"/></radialGradient>
    <linearGradient id="belly" x2="0" y2="1"><stop offset="0" stop-color="#fff0d2"/><stop offset="1" stop-color="#ffd596"/></linearGradient>
  </defs>
  <ellipse cx="100" cy="201" rx="58" ry="7" opacity=".32"/>
  <g transform="rotate(${lean} 100 196)">
    ${feet}${inFront ? '' : ARMS[arms]}${ears}
    <path d="M92 34q-2-14 8-20-1 9 5 12 3-5 9-6-4 7-2 14z" fill="${FUR}"/>
    <path d="M100 30c52 0 78 36 78 86 0 48-30 78-78 78s-78-30-78-78c0-50 26-86 78-86z" fill="url(#fur)"/>
    <path d="M100 128c34 0 46 14 46 30 0 20-18 32-46 32s-46-12-46-32c0-16 12-30 46-30z" fill="url(#belly)"/>${zigzag}
    <path d="M44 74c6-18 20-30 38-34" fill="none" stroke="#fff" stroke-opacity=".35" stroke-width="7" stroke-linecap="round"/>
    ${both('<circle cx="48" cy="112" r="9" fill="#ff4a5e" opacity=".42"/>')}
    ${EYES[eyes]}${MOUTHS[mouth]}
    ${held}${inFront ? ARMS[arms] : ''}${worn}
  </g>`;
}

/**
 * Spans x 58 to 142 and y 117 to 188, in front of the belly. It is drawn twice: a darker copy 4
 * units lower gives the heart its thickness.
 */
const HEART = 'M100 188c-30-20-42-34-42-50 0-12 9-21 20-21 9 0 17 5 22 14 5-9 13-14 22-14 11 0 20 9 20 21 0 16-12 30-42 50z';

/** Objects that Wumble can hold, as SVG markup. */
export const HELD_OBJECTS = {
  heart: `<path d="${HEART}" fill="#c4002a" transform="translate(0 4)"/><path d="${HEART}" fill="#ff0033"/><path d="M68 134c1-7 6-11 12-11" fill="none" stroke="#fff" stroke-opacity=".6" stroke-width="5" stroke-linecap="round"/>`,
  letter: `<g transform="rotate(-5 100 190) translate(14 30) scale(.86)"><rect x="58" y="130" width="84" height="56" rx="9" fill="#d9d4cc"/><rect x="58" y="127" width="84" height="56" rx="9" fill="#fff"/><path d="M62 133l38 29 38-29" fill="none" stroke="#ff7a12" stroke-width="5" stroke-linecap="round" stroke-linejoin="round"/><circle cx="136" cy="130" r="11" fill="#ff0033"/><path d="M136 125v10M132.5 127.500l3.5-2.5" stroke="#fff" stroke-width="3" stroke-linecap="round" fill="none"/></g>`,
  flask: `<g transform="translate(26 54) scale(.74)"><path d="M90 116h20v20l20 36c4 8-1 14-9 14H79c-8 0-13-6-9-14l20-36z" fill="#dff6ff" fill-opacity=".55" stroke="#f4fcff" stroke-width="4" stroke-linejoin="round"/><path d="M83 152h34l10 19c3 6 0 11-7 11H80c-7 0-10-5-7-11z" fill="#27d3a2"/><circle cx="94" cy="166" r="4" fill="#c9ffee"/><circle cx="108" cy="172" r="3" fill="#c9ffee"/><circle cx="103" cy="104" r="5" fill="#27d3a2"/><circle cx="94" cy="92" r="3.5" fill="#27d3a2"/><path d="M86 116h28" stroke="#f4fcff" stroke-width="6" stroke-linecap="round"/></g>`,
  radio: `<g transform="translate(29 54) scale(.71) rotate(6 100 150)"><path d="M82 124V98" stroke="#2c3a20" stroke-width="5" stroke-linecap="round"/><rect x="74" y="120" width="52" height="66" rx="9" fill="#4c6234"/><rect x="82" y="128" width="36" height="16" rx="4" fill="#b7e07a"/><path d="M84 154h32M84 163h32M84 172h32" stroke="#2c3a20" stroke-width="4" stroke-linecap="round"/></g>`,
};

export const CLOTHES = {
  beret: `<path d="M48 56c-8-26 26-44 62-40 34 3 56 22 46 36-6 8-18 4-28 3-28-5-52-4-80 1z" fill="#4c6234"/><path d="M46 57c26-9 60-10 92-2" fill="none" stroke="#2c3a20" stroke-width="9" stroke-linecap="round"/><path d="M72 30l4 8 9 1-6 6 1 9-8-4-8 4 1-9-6-6 9-1z" fill="#ffb700"/>`,
  goggles: `<path d="M42 60q58-26 116 0" fill="none" stroke="#2b2b33" stroke-width="9"/><circle cx="76" cy="50" r="20" fill="#2b2b33"/><circle cx="124" cy="50" r="20" fill="#2b2b33"/><circle cx="76" cy="50" r="14" fill="#7fe3ff"/><circle cx="124" cy="50" r="14" fill="#7fe3ff"/><path d="M68 46q3-7 10-7M116 46q3-7 10-7" stroke="#fff" stroke-width="4" stroke-linecap="round" fill="none"/>`,
};
