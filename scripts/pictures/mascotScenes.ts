/*
 * Puts the mascot from `wumble` into finished SVG pictures. A `Mood` describes the pose, and one
 * of three wrappers adds the surroundings: none, a dark panel or a coloured banner. Their view
 * boxes differ in size but are all centred on x 100, so the mascot keeps its own coordinates in
 * each. The tables then map names to moods, to finished strings, or to functions of `t` that
 * rebuild the whole picture for every frame.
 */
import { CLOTHES, HELD_OBJECTS, type Mood, wumble } from './wumble.ts';

/** Wumble on a transparent background. */
export const figure = (mood: Mood) => `<svg xmlns="http://www.w3.org/2000/svg" viewBox="-20 -14 240 240">${wumble(mood)}</svg>`;

/**
 * Shared by `EXPRESSIONS` and `MASCOT_PICTURES`, as is `LETTER`, so a change of pose shows up in
 * both tables.
 */
const HELLO: Mood = { eyes: 'open', mouth: 'laugh', arms: 'wave' };
const LETTER: Mood = { eyes: 'bright', mouth: 'smile', arms: 'hold', held: HELD_OBJECTS.letter };

export const EXPRESSIONS: Record<string, Mood> = {
  hello: HELLO,
  letter: LETTER,
  happy: { eyes: 'joy', mouth: 'laugh', arms: 'up' },
  sad: { eyes: 'sad', mouth: 'sad', arms: 'down' },
  corny: { eyes: 'lazy', mouth: 'cheese', arms: 'hips' },
  saucy: { eyes: 'wink', mouth: 'smirk', arms: 'hips', lean: -5 },
  mischievous: { eyes: 'sly', mouth: 'smirk', arms: 'plot' },
};

/** Wumble on a background that fades to the colour of a sheet, so that the picture blends into the sheet. */
const onPanel = (mood: Mood) => `<svg xmlns="http://www.w3.org/2000/svg" viewBox="-50 -40 300 300"><defs>
  <radialGradient id="light"><stop stop-color="#ff7a12" stop-opacity=".5"/><stop offset=".6" stop-color="#ff6a00" stop-opacity=".14"/><stop offset="1" stop-color="#ff6a00" stop-opacity="0"/></radialGradient></defs>
  <rect x="-50" y="-40" width="300" height="300" fill="#131316"/><circle cx="100" cy="110" r="148" fill="url(#light)"/>${wumble(mood)}</svg>`;

/**
 * `behind` is painted after the sky but before the light and the mascot, so the glow also tints
 * the decorations. It should keep to the sides, since the mascot covers the middle. The id `light`
 * also occurs in `onPanel` with other colours, so two of these pictures must not be inlined into
 * one page, where the first definition would win.
 */
const banner = (
  sky: [string, string],
  behind: string,
  mood: Mood,
) => `<svg xmlns="http://www.w3.org/2000/svg" viewBox="-140 -30 480 270"><defs>
  <linearGradient id="sky" x2="1" y2="1"><stop stop-color="${sky[0]}"/><stop offset="1" stop-color="${sky[1]}"/></linearGradient>
  <radialGradient id="light"><stop stop-color="#fff2c4" stop-opacity=".55"/><stop offset="1" stop-color="#fff2c4" stop-opacity="0"/></radialGradient></defs>
  <rect x="-140" y="-30" width="480" height="270" fill="url(#sky)"/>${behind}<circle cx="100" cy="110" r="170" fill="url(#light)"/>${wumble(mood)}</svg>`;

/**
 * Transforms apply from right to left: the shape is scaled and turned around its own origin and
 * then moved, so `x` and `y` are plain picture coordinates. There is no fill here, because the
 * surrounding group sets it.
 */
const heart = (x: number, y: number, size: number, turn: number) =>
  `<path transform="translate(${x} ${y}) rotate(${turn}) scale(${size})" d="M0 9C-12 0-14-6-11-11-8-16-2-15 0-9 2-15 8-16 11-11 14-6 12 0 0 9z"/>`;
const star = (x: number, y: number, size: number) =>
  `<path transform="translate(${x} ${y}) scale(${size})" d="M0-10l3 7 7 1-5 5 1 7-6-4-6 4 1-7-5-5 7-1z"/>`;

/** JPEG pictures by file name, without the extension. */
export const MASCOT_PICTURES: Record<string, string> = {
  // Still requested by clients that have not updated.
  'hello i am wumble': onPanel(HELLO),
  'Kelumi email mascot': onPanel(LETTER),
  'Like button mascot': banner(
    ['#7a0a3c', '#ff6a00'],
    `<g fill="#ff4d6d" opacity=".75">${heart(-92, 30, 1.8, -18)}${heart(-60, 120, 2.6, 12)}${heart(-108, 196, 1.4, -8)}${heart(284, 44, 2.4, 16)}${heart(250, 130, 1.5, -14)}${heart(306, 190, 2, 8)}</g>`,
    { eyes: 'joy', mouth: 'smile', arms: 'hold', held: HELD_OBJECTS.heart },
  ),
  'Military reel mascot': banner(
    ['#1f2a16', '#8a7a2e'],
    `<path d="M-140 190l90-70 60 44 70-60 90 66 60-40 110 66v60h-480z" fill="#141c0e" opacity=".65"/><g fill="#ffb700" opacity=".8">${star(-80, 40, 1.6)}${star(-110, 100, 0.9)}${star(276, 36, 1.2)}${star(304, 100, 1.7)}</g>`,
    { eyes: 'open', mouth: 'smirk', arms: 'hold', held: HELD_OBJECTS.radio, worn: CLOTHES.beret },
  ),
  'Science reel mascot': banner(
    ['#0b1a4a', '#0f9488'],
    `<g fill="none" stroke="#7fe3ff" stroke-opacity=".5" stroke-width="3"><ellipse cx="-74" cy="80" rx="52" ry="18"/><ellipse cx="-74" cy="80" rx="52" ry="18" transform="rotate(60 -74 80)"/><ellipse cx="-74" cy="80" rx="52" ry="18" transform="rotate(120 -74 80)"/></g><circle cx="-74" cy="80" r="9" fill="#ffb700"/>
    <g fill="#27d3a2" opacity=".8"><circle cx="268" cy="60" r="16"/><circle cx="300" cy="96" r="9"/><circle cx="262" cy="116" r="6"/></g><g fill="#fff" opacity=".8">${star(300, 30, 0.7)}${star(-112, 170, 0.8)}${star(-24, 14, 0.6)}${star(310, 170, 0.9)}</g>`,
    { eyes: 'bright', mouth: 'smile', arms: 'hold', held: HELD_OBJECTS.flask, worn: CLOTHES.goggles },
  ),
};

/** Animated reaction stickers for comments. `t` is the position in the loop, from 0 to 1. */
export const REACTIONS: Record<string, (t: number) => string> = {
  // A whole sine period: the lean is 0 at t 0, 7 at 0.25, -7 at 0.75 and 0 again at 1, so the loop
  // closes without a jump.
  laughing: (t) => onPanel({ eyes: 'joy', mouth: 'laugh', arms: 'up', lean: 7 * Math.sin(t * 2 * Math.PI) }),
  // The heart beats between 0.9 and 1.1 of its size. Scaling alone would pull it towards the
  // origin, so the translation holds the point (100, 150) still: at t 0.25 the scale is 1.1 and
  // the shift -10 and -15, and 100 * 1.1 - 10 is 100 again. The factor 0.1 stands in all three
  // expressions and has to be changed in all of them.
  love: (t) =>
    onPanel({
      eyes: 'joy',
      mouth: 'smile',
      arms: 'hold',
      held: `<g transform="translate(${-100 * 0.1 * Math.sin(t * 2 * Math.PI)} ${-150 * 0.1 * Math.sin(t * 2 * Math.PI)}) scale(${1 + 0.1 * Math.sin(t * 2 * Math.PI)})">${HELD_OBJECTS.heart}</g>`,
    }),
  // Two fixed poses instead of a smooth movement. The switch falls at exactly 0.5, which already
  // belongs to the second pose.
  shocked: (t) => onPanel({ eyes: t < 0.5 ? 'bright' : 'open', mouth: 'kiss', arms: t < 0.5 ? 'up' : 'down' }),
};
