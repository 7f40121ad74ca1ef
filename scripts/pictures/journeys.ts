/*
 * Builds five animated SVG pictures as strings, each a pure function of the loop position, so one
 * `t` gives one frame and no state carries over between frames. Moving parts are computed first as
 * small lists or numbers and then spliced into one large template. SVG paints in document order,
 * so the order of the elements decides what covers what. Four pictures hand a string of colours
 * and their markup to `scene`, while `danfo` writes its own root element, gradients and view box.
 * `JOURNEYS` at the end is the only way in from outside.
 */
import { range, scene, wave } from './scenes.ts';

/** Street and landscape pictures for demo posts. `t` is the position in the animation loop, from 0 to 1. */

/** The only landscape-format picture, in a 640 x 360 view box. */
function danfo(t: number): string {
  // Railing posts slide left and wrap around. The 720 added before the modulo keeps the left side
  // positive, because `%` in JavaScript keeps the sign of a negative number. One loop moves them
  // 160, exactly two gaps of 80, so the end of the loop matches its start. Index 0 at t 0.5 gives
  // 640 % 720 - 40 = 600.
  const posts = range(9).map((index) => `<path d="M${(((index * 80 - t * 160 + 720) % 720) - 40).toFixed(1)} 246v26" />`);
  const piers = range(5).map((index) => {
    // Same wrapping as the posts, but five piers 160 apart need a span of 800. A loop moves them
    // by one whole gap, so each pier ends where its neighbour began. The -80 lets a pier of width
    // 26 leave the view fully before it reappears on the right.
    const x = ((index * 160 - t * 160 + 800) % 800) - 80;
    return `<path d="M${x.toFixed(1)} 292h26l-5 70h-16z"/>`;
  });
  // Two full turns per loop, so the spokes end at the angle they started from. The hub is the
  // origin of the group, which makes `rotate` spin the wheel in place.
  const wheel = (x: number) =>
    `<g transform="translate(${x} 268) rotate(${(t * 720).toFixed(0)})"><circle r="23" fill="#18181b"/><circle r="10" fill="#d4d4d8"/><path d="M-9 0h18M0-9v18" stroke="#52525b" stroke-width="3"/></g>`;
  // Only `x` varies, as the passengers all sit at the height of the windows. The hat is 28 wide
  // against a head of 26, so it overhangs by 1 on both sides.
  const head = (x: number, skin: string, hat: string) =>
    `<circle cx="${x}" cy="156" r="13" fill="${skin}"/><path d="M${x - 14} 152q14-22 28 0z" fill="${hat}"/>`;
  // The ids `sky` and `glow` are defined here because this picture does not go through `scene`.
  // Piers come before the road deck, which hides their tops, and the railing comes last so that it
  // passes in front of the bus. The wheels sit inside the group that bobs, so they move up and
  // down with the body.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 640 360" preserveAspectRatio="xMidYMid slice"><defs><linearGradient id="sky" x2="0" y2="1"><stop stop-color="#4c1d95"/><stop offset=".45" stop-color="#e11d48"/><stop offset=".8" stop-color="#fbbf24"/></linearGradient><radialGradient id="glow"><stop stop-color="#fff4c9" stop-opacity=".95"/><stop offset="1" stop-color="#ffe08a" stop-opacity="0"/></radialGradient></defs><rect width="640" height="360" fill="url(#sky)"/>
    <circle cx="470" cy="210" r="170" fill="url(#glow)"/><circle cx="470" cy="210" r="46" fill="#fff0b8"/>
    <path d="M0 232h40v-40h26v40h22v-74h22v74h30v-28h30v28h26v-96h16v-18h10v18h14v96h34v-46h28v46h40v-62h24v62h60v-30h30v30h50v-52h24v52h74v-36h30v36h50v60H0z" fill="#3b0764" opacity=".55"/>
    <path d="M0 286h640v74H0z" fill="#7c2d5a"/><g fill="#fbbf24" opacity=".6">${range(8)
      .map(
        (index) =>
          `<rect x="${(420 + 20 * wave(t, 1, index / 8) - index * 4).toFixed(1)}" y="${300 + index * 8}" width="${90 + index * 6}" height="3" rx="1.500"/>`,
      )
      .join('')}</g><g fill="#27111f">${piers.join('')}</g>
    <path d="M0 268h640v28H0z" fill="#3f1d33"/><path d="M0 268h640" stroke="#1c0b16" stroke-width="3"/>
    <g transform="translate(0 ${(2.5 * wave(t, 6)).toFixed(2)})"><path d="M150 262V138q0-22 24-22h232q24 0 36 22l30 54 22 10q10 4 10 16v44z" fill="#facc15"/><path d="M150 208h346v13H150zM150 228h354v8H150z" fill="#18181b"/><path d="M150 138q0-22 24-22h232q24 0 36 22l2 4H150z" fill="#fff" opacity=".25"/>
      <path d="M166 136h58v48h-58zM236 136h58v48h-58zM306 136h50v48h-50zM398 136h26l30 48h-56z" fill="#fde9c8"/><g>${head(194, '#6b3a26', '#0f766e')}${head(262, '#8a4f35', '#dc2626')}${head(330, '#5b3020', '#4338ca')}${head(418, '#7d4630', '#18181b')}</g><path d="M166 172h58v12h-58zM236 172h58v12h-58zM306 172h50v12h-50z" fill="#eab308"/>
      <path d="M366 134v122" stroke="#a16207" stroke-width="4"/><circle cx="494" cy="216" r="9" fill="#fff7d6"/>
      <g><path d="M372 250l-4-56" stroke="#1e3a8a" stroke-width="15" stroke-linecap="round"/><path d="M366 196l-4-40" stroke="#f43f5e" stroke-width="21" stroke-linecap="round"/><path d="M362 158l38-34" stroke="#5b3020" stroke-width="9" stroke-linecap="round"/><path d="M358 160q-40 ${(-10 + 16 * wave(t, 3)).toFixed(1)}-48 ${(-34 + 14 * wave(t, 3)).toFixed(1)}" stroke="#5b3020" stroke-width="9" stroke-linecap="round" fill="none"/><circle cx="362" cy="126" r="14" fill="#5b3020"/><path d="M347 122q14-20 30 0l8 2q-18 4-38-2z" fill="#22c55e"/></g>
      <g fill="#57290c"><ellipse cx="210" cy="104" rx="40" ry="13"/><ellipse cx="270" cy="102" rx="34" ry="15"/><ellipse cx="238" cy="88" rx="36" ry="12"/></g><path d="M180 116L216 76M300 116L250 76" stroke="#fde68a" stroke-width="3"/>${wheel(206)}${wheel(432)}</g>
    <path d="M0 272h640" stroke="#d6a2c4" stroke-width="5"/><g stroke="#d6a2c4" stroke-width="5">${posts.join('')}</g></svg>`;
}

function hills(t: number): string {
  // The blades are 120 degrees apart, so a turn of 120 per loop puts each blade where the next one
  // was and the jump back to t 0 cannot be seen. `shift` is a fraction of that turn: 0.2 starts a
  // mill at 24 degrees, which keeps the three mills from turning in unison. The tower hangs down
  // from the hub at the origin.
  const mill = (x: number, y: number, size: number, shift: number) =>
    `<g transform="translate(${x} ${y}) scale(${size})"><path d="M-2.500 0h5l3 116h-11z" fill="#fff"/><g transform="rotate(${((t + shift) * 120).toFixed(1)})" fill="#fff">${[
      0, 120, 240,
    ]
      .map((turn) => `<path d="M0 0q7-26 0-66-9 34 0 66z" transform="rotate(${turn})"/>`)
      .join('')}</g><circle r="4.500" fill="#e4e4e7"/></g>`;
  // One value drives both legs, both arms and the bounce, which keeps them in step. At 1 the feet
  // are at x -36 and 38 and the body is 5 higher; at 0 the feet are at -10 and 6. `Math.abs` lifts
  // the body on strides to either side.
  const stride = wave(t, 3);
  // The markup fills with `url(#glow)` without defining it, so it relies on `scene` to supply that
  // id. Hills are listed from far to near, with the mills between the first ridge and the green
  // ones.
  return scene(
    '#1e3a8a #f472b6 #fde68a',
    `<circle cx="108" cy="262" r="200" fill="url(#glow)"/><circle cx="108" cy="262" r="46" fill="#fff4c9"/>
    <path d="M-100 330q90-90 190-40 90-110 190-30 90-60 210 20v340h-590z" fill="#7c3a8a" opacity=".65"/>${mill(214, 178, 0.8, 0)}${mill(300, 150, 1.1, 0.2)}${mill(366, 196, 0.7, 0.45)}
    <path d="M-100 400q120-100 250-50 120-90 340-10v290h-590z" fill="#3f6212"/><path d="M-100 452q200-90 590-30v200h-590z" fill="#27440b"/><path d="M210 620q-70-90 20-130t150-84" stroke="#d97706" stroke-width="26" fill="none" stroke-linecap="round"/><path d="M210 620q-70-90 20-130t150-84" stroke="#fbbf24" stroke-width="4" stroke-dasharray="12 16" fill="none" opacity=".6"/>
    <g transform="translate(172 ${(404 - 5 * Math.abs(stride)).toFixed(1)})"><path d="M0 34L${(-18 * stride).toFixed(1)} 64l${(-10 - 8 * stride).toFixed(1)} 22M0 34L${(20 * stride).toFixed(1)} 62l${(6 + 12 * stride).toFixed(1)} 24" stroke="#4d2818" stroke-width="10" stroke-linecap="round" stroke-linejoin="round" fill="none"/><path d="M2-14L0 32" stroke="#e11d48" stroke-width="23" stroke-linecap="round"/><path d="M4-12l${(20 * stride).toFixed(1)} 22 14-8M2-12l${(-20 * stride).toFixed(1)} 22 10 8" stroke="#6b3a26" stroke-width="8" stroke-linecap="round" stroke-linejoin="round" fill="none"/><circle cx="5" cy="-42" r="14" fill="#6b3a26"/><circle cx="-5" cy="-56" r="7" fill="#140a10"/><circle cx="13" cy="-57" r="7" fill="#140a10"/><path d="M-9-44q14-18 28 0-14-8-28 0z" fill="#140a10"/></g>`,
  );
}

function rainyWindow(t: number): string {
  const drops = range(26).map((index) => {
    // Multiplying by 71 and wrapping at 292 scatters the drops without random numbers, so a drop
    // keeps its column in every frame. Index 5 gives 355 % 292 = 63, so x is 113. The result stays
    // between 50 and 341, inside the window frame.
    const x = 50 + ((index * 71) % 292);
    const y = 62 + ((index * 97 + t * 180) % 270);
    return `<path d="M${x} ${y.toFixed(1)}q-5 11 0 14 5-3 0-14z"/>`;
  });
  // Blurred lights drift left as the drops fall. Index 0 goes from x 80 at t 0 to x 20 at t 1, and
  // the added 420 keeps the value before the modulo from going below zero. Radius and colour both
  // follow `index % 3`, so lights of one colour share one size: 14, 23 or 32.
  const lights = range(7).map(
    (index) =>
      `<circle cx="${(((index * 61 - t * 60 + 420) % 360) + 20).toFixed(1)}" cy="${210 + ((index * 37) % 90)}" r="${14 + (index % 3) * 9}" fill="${['#fbbf24', '#f43f5e', '#fde68a'][index % 3]}" opacity=".5"/>`,
  );
  // The inner `svg` has a view box equal to its own position and size, so coordinates inside it
  // are not rescaled. It is there to clip: lights near the edge and drops near the bottom would
  // otherwise spill onto the wall. The brown frame is drawn afterwards, over the clipped edge.
  return scene(
    '#3f1d0b #5b2c12 #27140a',
    `<svg x="36" y="44" width="318" height="300" viewBox="36 44 318 300"><rect x="36" y="44" width="318" height="300" rx="34" fill="#1e3a5f"/><path d="M36 250l40-60 36 30 50-70 46 60 40-30 60 50 50-40v160H36z" fill="#12263f"/>${lights.join('')}<g fill="#dbeafe" opacity=".75">${drops.join('')}</g><path d="M70 44h60L50 344H36V170z" fill="#fff" opacity=".07"/></svg>
    <rect x="36" y="44" width="318" height="300" rx="34" fill="none" stroke="#a16207" stroke-width="13"/><path d="M36 132h318" stroke="#a16207" stroke-width="7"/>
    <path d="M-100 396h590v230h-590z" fill="#7f1d1d"/><path d="M-100 396h590v20h-590z" fill="#991b1b"/><path d="M30 416v200M195 416v200M360 416v200" stroke="#5f1414" stroke-width="4"/>
    <g transform="rotate(-7 200 430)"><path d="M92 372q54-22 108 4 54-26 108-4v106q-54-20-108 6-54-26-108-6z" fill="#fff7ed"/><path d="M200 376v108" stroke="#d6bfa5" stroke-width="4"/><g fill="none" stroke="#a8a29e" stroke-width="4" stroke-linecap="round">${range(
      5,
    )
      .map((index) => `<path d="M110 ${392 + index * 15}q36-10 ${index === 4 ? 36 : 72} 4M218 ${396 + index * 15}q36-14 72-4"/>`)
      .join('')}</g><path d="M252 366l6 52 10-12 12 8-6-52z" fill="#f43f5e"/></g>`,
  );
}

function parade(t: number): string {
  const step = (shift: number) => wave(t, 4, shift);
  // Draws one musician around an origin at the hips. The move comes before the scale, so the lift
  // of up to 4 is the same for small and large figures. The head follows the instrument and hides
  // the near end of the trumpet. Equal `shift` values make marchers step together.
  const marcher = (x: number, y: number, size: number, drum: boolean, shift: number) => {
    const leg = 16 * step(shift);
    const instrument = drum
      ? `<ellipse cx="0" cy="-26" rx="27" ry="30" fill="#fff7ed" stroke="#b91c1c" stroke-width="7"/><path d="M-24-58l${(12 + 8 * step(shift)).toFixed(1)} 22M24-58l${(-12 + 8 * step(shift)).toFixed(1)} 22" stroke="#7c2d12" stroke-width="5" stroke-linecap="round"/>`
      : `<path d="M0-84l34-14 16-10v34l-16-8z" fill="#fbbf24"/><path d="M14-72q-4 20 14 18t8-18" stroke="#f59e0b" stroke-width="6" fill="none"/>`;
    return `<g transform="translate(${x} ${(y - 4 * Math.abs(step(shift))).toFixed(1)}) scale(${size})"><path d="M-9 0l${(-leg).toFixed(1)} 56M9 0l${leg.toFixed(1)} 56" stroke="#18181b" stroke-width="15" stroke-linecap="round"/><path d="M-26-76q26-14 52 0l-4 84h-44z" fill="#166534"/><path d="M-22-70L22 4M22-70L-22 4" stroke="#fff" stroke-width="5"/><path d="M-24-6h48v9h-48z" fill="#fbbf24"/>${instrument}<circle cy="-98" r="18" fill="#6b3a26"/><path d="M-19-102l3-34h32l3 34q-19-8-38 0z" fill="#b91c1c"/><path d="M-19-103q19-9 38 0" stroke="#fbbf24" stroke-width="5" fill="none"/><path d="M0-136q-8-22 2-32 10 12-2 32z" fill="#fff"/></g>`;
  };
  // The sine makes the string of flags sag: 76 at both ends and 90 in the middle, at index 5.
  // Eleven flags 42 apart start at x -20 and 400, so the row runs past both sides.
  const bunting = range(11).map(
    (index) =>
      `<path d="M${index * 42 - 20} ${76 + 14 * Math.sin((index / 10) * Math.PI)}l28 0-14 32z" fill="${['#16a34a', '#fff', '#facc15', '#dc2626'][index % 4]}"/>`,
  );
  // Marchers are listed from back to front, with larger sizes further down, so that nearer ones
  // cover those behind.
  return scene(
    '#38bdf8 #bae6fd #fef3c7',
    `<circle cx="300" cy="120" r="160" fill="url(#glow)"/><path d="M-100 250h110v-50h60v50h46v-80h64v80h60v-36h60v36h80v-60h70v60h40v180h-590z" fill="#c2703a" opacity=".5"/>${bunting.join('')}
    <path d="M-100 372h590v250h-590z" fill="#78716c"/><path d="M-100 372h590v14h-590z" fill="#a8a29e"/><path d="M110 386L20 620M280 386l90 234" stroke="#fff" stroke-width="5" opacity=".45"/>
    ${marcher(112, 360, 0.62, false, 0)}${marcher(195, 352, 0.62, false, 0)}${marcher(278, 360, 0.62, false, 0)}${marcher(80, 428, 0.95, true, 0)}${marcher(310, 428, 0.95, true, 0)}${marcher(195, 452, 1.15, true, 0)}`,
  );
}

function dancer(t: number): string {
  const sway = wave(t, 2);
  const kick = wave(t, 4);
  // The top of a beam stays put while its foot swings by 40 times the wave. `index / 5` spaces the
  // phases, so the five beams do not swing together.
  const beams = range(5).map(
    (index) =>
      `<path d="M${40 + index * 78} -100L${(index * 110 - 60 + 40 * wave(t, 1, index / 5)).toFixed(1)} 620h90z" fill="${['#f472b6', '#fbbf24', '#22d3ee'][index % 3]}" opacity=".13"/>`,
  );
  // The shoes repeat the x expressions of the leg ends, so both must change together or the feet
  // come off. With `kick` at 1 they are at -50 and 56. Hair tips use `sway` with a minus sign and
  // so trail behind the lean; `index % 4` is 0 for the first and last braid, which hang down 70
  // while the middle three end 16 above their roots.
  return scene(
    '#1e0b3a #6d1a6b #ea580c',
    `${beams.join('')}<ellipse cx="195" cy="480" rx="220" ry="44" fill="url(#glow)" opacity=".8"/>
    <g transform="translate(${(195 + 14 * sway).toFixed(1)} ${(322 - 7 * Math.abs(kick)).toFixed(1)}) rotate(${(5 * sway).toFixed(2)})">
      <path d="M-16 10Q${(-52 - 12 * kick).toFixed(1)} 66 ${(-36 - 14 * kick).toFixed(1)} 150M16 10Q${(54 + 12 * kick).toFixed(1)} 60 ${(30 + 26 * kick).toFixed(1)} 146" stroke="#fbbf24" stroke-width="36" stroke-linecap="round" fill="none"/><path d="M${(-36 - 14 * kick).toFixed(1)} 156h-26M${(30 + 26 * kick).toFixed(1)} 152h30" stroke="#fff" stroke-width="17" stroke-linecap="round"/>
      <path d="M-32-108q32-16 64 0l-6 124q-26 12-52 0z" fill="#ec4899"/><path d="M-30-70h60M-29-44h58" stroke="#fde68a" stroke-width="7"/>
      <path d="M-30-100Q${(-96 + 10 * kick).toFixed(1)}-96 ${(-92 + 12 * kick).toFixed(1)}-162M30-100Q${(92 + 10 * kick).toFixed(1)}-70 ${(104 + 8 * kick).toFixed(1)}-132" stroke="#8a4f35" stroke-width="19" stroke-linecap="round" fill="none"/>
      <rect x="-11" y="-134" width="22" height="32" rx="10" fill="#7a452d"/><ellipse cy="-160" rx="31" ry="36" fill="#8a4f35"/><path d="M-34-148c-10-70 78-74 68 0-6-26-20-34-34-34s-28 8-34 34z" fill="#140a10"/><g stroke="#140a10" stroke-width="8" stroke-linecap="round">${range(
        5,
      )
        .map(
          (index) =>
            `<path d="M${-32 + index * 16}-186q${(-26 * sway).toFixed(1)} 30 ${(-40 * sway + (index - 2) * 12).toFixed(1)} ${index % 4 ? -16 : 70}" fill="none"/>`,
        )
        .join(
          '',
        )}</g><path d="M-18-162q6-6 12 0M6-162q6-6 12 0" stroke="#140a10" stroke-width="4" fill="none" stroke-linecap="round"/><path d="M-12-144q12 15 24 0-12 4-24 0z" fill="#fff"/></g>`,
  );
}

/**
 * Keys are the names that importers look up, and `window` is the one that differs from its
 * function's name.
 */
export const JOURNEYS = { danfo, hills, window: rainyWindow, parade, dancer };
