/*
 * Draws three hovering vehicles as SVG fragments and uses them in the pictures of a racing game.
 * Small helpers for flames, pods, thrusters and heads take a position and return markup, and each
 * vehicle strings them together from back to front. `thumb` wraps a vehicle on an empty
 * background, while `cover` sets the bus into a full street scene. `danfo` is used in both, so a
 * change to it alters two pictures. Everything is computed once, when the module loads.
 */
import type { Posters } from './poster.ts';
import { range } from './scenes.ts';

/** The vehicles of the hover race, driving to the right in a 420 x 220 box. */

const flame = (x: number, y: number, size: number) =>
  `<g transform="translate(${x} ${y}) scale(${size})"><path d="M0-17C-36-21-66-8-112 0-66 8-36 21 0 17z" fill="#f97316"/><path d="M0-10C-24-12-42-5-70 0-42 5-24 12 0 10z" fill="#fef08a"/></g>`;

const pod = (x: number, y: number) =>
  `<ellipse cx="${x}" cy="${y + 17}" rx="30" ry="7" fill="#38bdf8" opacity=".75"/><path d="M${x - 25} ${y - 12}h50l-5 25h-40z" fill="#d4d4d8"/><path d="M${x - 25} ${y - 12}h50l-2 8h-46z" fill="#fafafa"/>`;

/**
 * The flame is painted first so that the nozzle hides its root. It starts at x - 34 and reaches
 * 112 further left, so the thruster at 130 has its tip at -16.
 */
const thruster = (x: number, y: number) =>
  `${flame(x - 34, y, 1)}<path d="M${x - 36} ${y - 21}h14v42h-14z" fill="#a1a1aa"/><path d="M${x - 24} ${y - 24}h76q12 24 0 48h-76z" fill="#f5b700"/><path d="M${x - 24} ${y + 4}h80q0 10-4 20h-76z" fill="#b87f00" opacity=".6"/><path d="M${x + 48} ${y - 24}h10q10 24 0 48h-10q10-24 0-48z" fill="#e4e4e7"/>`;

const head = (x: number, y: number, skin: string, cap: string) =>
  `<circle cx="${x}" cy="${y}" r="12" fill="${skin}"/><path d="M${x - 13} ${y - 3}q13-20 26 0z" fill="${cap}"/>`;

/**
 * The pods come first, so the body covers their upper edge. The yellow strips at 98 are painted
 * after the two passengers and hide their chins, which makes them look seated behind the windows.
 * The figure in the doorway follows the door, so that it leans out over the body.
 */
const danfo = `${pod(120, 172)}${pod(318, 172)}
  <path d="M96 46h100v-22q0-8 8-8h-96q-12 0-12 12z" fill="#7c4a21"/><path d="M96 30h112M130 14v34M176 14v34" stroke="#fde68a" stroke-width="6"/><path d="M214 34h64v13h-64z" fill="#be123c"/><path d="M222 22h48v12h-48z" fill="#0f766e"/><path d="M292 24h18v24h-18z" fill="#facc15"/>
  <path d="M84 46L62 8h18l34 38z" fill="#d4d4d8"/>
  <path d="M76 166V62q0-14 14-14h216q16 0 26 14l34 46 12 6q8 4 8 14v24q0 14-14 14z" fill="#f5b700"/><path d="M76 62q0-14 14-14h216q16 0 26 14z" fill="#fff" opacity=".3"/>
  <path d="M76 118h304v11H76zM76 135h310v5H76z" fill="#18181b"/>
  <path d="M92 64h54v42H92zM156 64h54v42h-54zM312 64h8l30 42h-38z" fill="#27211c"/>${head(118, 88, '#6b3a26', '#0f766e')}${head(182, 90, '#8a4f35', '#7c3aed')}${head(324, 92, '#5b3020', '#18181b')}<path d="M92 98h54v8H92zM156 98h54v8h-54z" fill="#d99f00"/>
  <path d="M224 60h66v100h-66z" fill="#18181b"/><path d="M224 60h66v100h-66z" fill="none" stroke="#b87f00" stroke-width="4"/>
  <path d="M262 158l4-40" stroke="#1e3a8a" stroke-width="17" stroke-linecap="round"/><path d="M266 116l4-34" stroke="#10b981" stroke-width="23" stroke-linecap="round"/><path d="M272 84l54-46" stroke="#5b3020" stroke-width="9" stroke-linecap="round"/>${head(272, 58, '#5b3020', '#ef4444')}
  <circle cx="380" cy="124" r="9" fill="#fff7d6"/><path d="M74 128h8v22h-8z" fill="#ff2d2d"/>${thruster(130, 138)}`;

const keke = `${pod(150, 172)}${pod(296, 172)}
  <path d="M112 56q0-14 16-14h122q18 0 26 12l28 50H112z" fill="#18181b"/><path d="M246 56h14q8 0 12 6l22 40h-48z" fill="#9bd3ea"/><path d="M172 58h58v44h-58z" fill="#3f3f46"/>${head(204, 86, '#6b3a26', '#dc2626')}<path d="M172 92h58v14h-58z" fill="#18181b"/>
  <path d="M104 46q0-14 16-14h138q16 0 24 12l4 8H104z" fill="#f5b700"/><path d="M108 104h202q32 6 36 38 0 20-18 20H122q-14 0-14-14z" fill="#f5b700"/><path d="M108 128h234v9H108z" fill="#18181b"/><circle cx="330" cy="124" r="9" fill="#fff7d6"/>
  ${flame(86, 140, 0.8)}<path d="M84 124h26v32H84z" fill="#a1a1aa"/>`;

const speeder = `${pod(120, 172)}${pod(316, 172)}
  <path d="M92 104L66 54h26l40 46z" fill="#d4d4d8"/><path d="M142 108q22-44 70-44h20q34 2 66 42z" fill="#f5b700"/><path d="M162 104q18-30 48-30h6v30zM226 74q26 2 50 30h-50z" fill="#16212b"/>
  <path d="M70 112q30-14 100-12h130q62 4 92 34 8 10 0 16l-8 8H84q-14 0-14-14z" fill="#f5b700"/><path d="M70 112q30-14 100-12h130q20 1 36 5H150q-50 0-80 16z" fill="#fff" opacity=".3"/><path d="M76 138h316l2 8H76z" fill="#18181b"/><path d="M366 122l22 12-26-2z" fill="#fff7d6"/>
  ${flame(66, 134, 0.9)}<path d="M62 118h22v32H62z" fill="#a1a1aa"/>`;

/**
 * The view box starts at -30 because the bus's flame runs left of 0. A height of 200 is enough, as
 * the glow under the pods ends at 196. 430 by 200 and 301 by 140 have the same proportions, so the
 * scale is 0.7 both ways. No background is painted, which leaves the area around the vehicle
 * transparent.
 */
const thumb = (vehicle: string) => ({
  svg: `<svg xmlns="http://www.w3.org/2000/svg" viewBox="-30 0 430 200">${vehicle}</svg>`,
  width: 301,
  height: 140,
});

/**
 * `SIGNS`, `WALLS` and `AWNINGS` are read with the same index in `shops` and need one entry per
 * shop. A missing entry would put the word "undefined" into the markup.
 */
const SIGNS = ['MAMA PUT', 'SUYA SPOT', 'BIG BARBER', 'AGEGE BREAD', 'VULCANIZER'];
const WALLS = ['#e07a5f', '#8ecae6', '#f2cc8f', '#81b29a', '#f4b183'];
const AWNINGS = ['#0f766e', '#dc2626', '#1d4ed8', '#7c3aed', '#f59e0b'];

const shops = range(5).map((index) => {
  const x = index * 200 - 20;
  // Gives uneven heights that are the same on every run: 132, 169, 156, 143 and 180.
  const height = 132 + ((index * 37) % 50);
  // Moving each shop to 410 - height puts all of them on one ground line, just below the top edge
  // of the pavement that is painted later. Window and door take their height from the shop: at 169
  // the window is 69 tall and ends 12 above the ground, and the door is 81 tall and reaches it.
  // The sign has a fixed font size, so a long name is not shrunk to its board, and the named font
  // must be available to whatever renders the picture.
  return `<g transform="translate(${x} ${410 - height})"><path d="M0 0h190v${height}H0z" fill="${WALLS[index]}"/><path d="M-8 2L8-20h174l16 22z" fill="#8a3a1c"/><rect x="26" y="14" width="138" height="26" rx="4" fill="#27110a"/><text x="95" y="33" font-size="17" font-weight="800" text-anchor="middle" fill="#fde68a" font-family="Plus Jakarta Sans">${SIGNS[index]}</text><path d="M14 62h162l12 20H2z" fill="${AWNINGS[index]}"/><path d="M30 88h74v${height - 100}H30z" fill="#ffe29a"/><path d="M124 88h40v${height - 88}h-40z" fill="#3f2a1d"/></g>`;
});

/**
 * The skyline needs 22 towers at steps of 46 to reach the right edge: the last one starts at 956.
 */
const towers = range(22).map((index) => {
  const height = 70 + ((index * 53) % 120);
  // All towers end at y 370, whatever their height. The top is 26 to 43 wide but the base 44, so
  // the left side slopes outwards.
  return `<path d="M${index * 46 - 10} ${330 - height}h${26 + ((index * 13) % 18)}v${height + 40}h-44z"/>`;
});

/**
 * The hips are fixed at y 470, and `size` scales around that point, so a larger figure also stands
 * lower: at 0.9 the feet are near 508.
 */
const hawker = (x: number, size: number, cloth: string) =>
  `<g transform="translate(${x} 470) scale(${size})"><path d="M-9 0l-3 42M9 0l5 42" stroke="#1e3a8a" stroke-width="12" stroke-linecap="round"/><path d="M-17-50h34l8 56h-50z" fill="${cloth}"/><path d="M14-44L30-84" stroke="#4a2a1a" stroke-width="8" stroke-linecap="round"/><circle cy="-66" r="14" fill="#4a2a1a"/><path d="M-36-86h72l-6 8h-60z" fill="#e7e5e4"/><path d="M-28-104h14v18h-14zM-8-108h12v22H-8z" fill="#f59e0b"/><path d="M10-102h16v16H10z" fill="#22c55e"/></g>`;

/**
 * The bus is enlarged by 1.42, moved into place and then tilted by 9 degrees with its nose up. Its
 * shadow stays outside that group and therefore lies flat on the road. The pavement and road
 * follow the shops and cover their lower edge.
 */
const cover = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 960 540" preserveAspectRatio="xMidYMid slice"><defs><linearGradient id="sky" x2="0" y2="1"><stop stop-color="#6d5a9c"/><stop offset=".35" stop-color="#f39a7b"/><stop offset=".68" stop-color="#fde68a"/></linearGradient><radialGradient id="sun"><stop stop-color="#fff8d8"/><stop offset=".3" stop-color="#ffe9a3" stop-opacity=".8"/><stop offset="1" stop-color="#ffd36b" stop-opacity="0"/></radialGradient></defs>
  <rect width="960" height="540" fill="url(#sky)"/><circle cx="680" cy="196" r="230" fill="url(#sun)"/><circle cx="680" cy="196" r="52" fill="#fffbe6"/>
  <g fill="#d98c4a" opacity=".7">${towers.join('')}</g>${shops.join('')}
  <path d="M0 408h960v18H0z" fill="#d6d3d1"/><path d="M0 424h960v10H0z" fill="#f59e0b"/><path d="M0 434h960v106H0z" fill="#2b2b31"/><g fill="#fff">${range(
    7,
  )
    .map((index) => `<path d="M${index * 160 - 30} 486h84l-8 9h-84z"/>`)
    .join('')}</g>
  <ellipse cx="500" cy="474" rx="230" ry="22" fill="#000" opacity=".4"/>${hawker(120, 0.9, '#f97316')}${hawker(880, 0.95, '#db2777')}
  <g stroke="#fffbeb" stroke-width="4" stroke-linecap="round" opacity=".7"><path d="M40 168h150M10 236h90M60 318h80M230 120h90"/></g>
  <g transform="rotate(-9 480 250) translate(206 84) scale(1.42)">${danfo}</g></svg>`;

/**
 * The vehicles are PNG files, which can keep the transparent background of `thumb`. The cover
 * fills its whole area, so JPEG loses nothing there.
 */
export const RACE_PICTURES: Posters = {
  'games/race-cover.jpg': { svg: cover, width: 960, height: 540 },
  'games/hover_danfo.png': thumb(danfo),
  'games/hover_keke.png': thumb(keke),
  'games/hover_speeder.png': thumb(speeder),
};
