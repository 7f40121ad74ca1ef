/*
 * Draws four craft scenes as strings of SVG markup: dyed cloths, a radio, a stringed instrument
 * and a game on a phone. Each function first prepares its repeated or moving parts, then passes a
 * colour string and the assembled body to scene(). No state is kept between calls, so a frame
 * depends on `t` alone. Later elements cover earlier ones, so the order inside the strings is the
 * depth order. The body refers to a gradient with the id `glow`, which has to come from the frame
 * that scene() puts around it.
 */
import { range, scene, wave } from './scenes.ts';

/** Pictures of crafts for demo posts. `t` is the position in the animation loop, from 0 to 1. */

function indigo(t: number): string {
  // Numbers a grid row by row: with five columns, dot 7 is in column 2 of row 1, at x = 0 and y =
  // 54. The fixed start of -36 centres the grid for five columns and no other number.
  const dots = (columns: number, rows: number) =>
    range(columns * rows)
      .map((index) => `<circle cx="${-36 + (index % columns) * 18}" cy="${34 + Math.floor(index / columns) * 20}" r="5.500"/>`)
      .join('');
  // Only the start point depends on the index. The arcs use relative commands, so the whole spiral
  // moves along with it.
  const spirals = range(4)
    .map((index) => `<path d="M0 ${54 + index * 44}m-20 0a20 20 0 1 1 20 20a13 13 0 1 1 0-26a7 7 0 1 1-7 7"/>`)
    .join('');
  const leaves = range(5)
    .map((index) => `<path d="M0 ${36 + index * 36}q-34-4-42 20 32 8 42-20q34-4 42 20-32 8-42-20z"/>`)
    .join('');
  // The origin is the middle of the top edge, and the pattern uses the same coordinates, so it
  // sways with the cloth. A skew leaves y = 0 in place, which keeps the cloth fixed to the line
  // while the hem moves: 3 degrees shift a hem at 262 by about 14. The three scallops of 36 add up
  // to the width of 108, and `shift` puts the cloths out of step.
  const cloth = (x: number, length: number, colour: string, pattern: string, shift: number) =>
    `<g transform="translate(${x} 118) skewX(${(3 * wave(t, 1, shift)).toFixed(2)})"><path d="M-54 0H54V${length}q-18 12-36 0t-36 0-36 0z" fill="${colour}"/><path d="M-54 0H54V14H-54z" opacity=".25"/>${pattern}<path d="M-30 0q10 ${length / 2} 0 ${length}M26 0q-10 ${length / 2} 0 ${length}" stroke="#000" stroke-opacity=".16" stroke-width="9" fill="none"/></g>`;
  // Rim, dye and shine all scale with `width`. The dye lies 3 units higher than the rim, so more
  // of the rim shows at the front, and the shine gets wider and narrower with the wave.
  const pit = (x: number, y: number, width: number) =>
    `<ellipse cx="${x}" cy="${y}" rx="${width}" ry="${width * 0.34}" fill="#7a4a26"/><ellipse cx="${x}" cy="${y - 3}" rx="${width * 0.8}" ry="${width * 0.25}" fill="#17114a"/><ellipse cx="${x - width * 0.2}" cy="${y - 6}" rx="${width * (0.3 + 0.05 * wave(t))}" ry="${width * 0.06}" fill="#6366f1" opacity=".8"/>`;
  return scene(
    '#ffe7bf #f9b668 #c7743a',
    `<circle cx="320" cy="70" r="120" fill="url(#glow)"/><path d="M-100 372h590v250h-590z" fill="#a85b2c"/><path d="M-100 372h590v16h-590z" opacity=".14"/>
    <path d="M-60 92q255 46 510 0" stroke="#3b1d0c" stroke-width="5" fill="none"/>
    ${cloth(62, 226, '#312e81', `<g fill="#e0e7ff">${dots(5, 9)}</g>`, 0)}
    ${cloth(195, 262, '#1e1b4b', `<g fill="none" stroke="#a5b4fc" stroke-width="5" stroke-linecap="round">${spirals}</g>`, 0.3)}
    ${cloth(328, 214, '#4338ca', `<g fill="#eef2ff" opacity=".92">${leaves}</g>`, 0.6)}
    ${pit(86, 446, 74)}${pit(272, 470, 96)}`,
  );
}

function radio(t: number): string {
  const signals = range(4).map((index) => {
    // Each ring covers a quarter of the way per loop and ends where the next one began. The last
    // reaches 1 with opacity 0, so its return to the start is not seen. Ring 2 at t = 0.5 has
    // reach 0.625, radius about 95 and opacity 0.30.
    const reach = (index + t) / 4;
    return `<circle cx="307" cy="80" r="${(14 + 130 * reach).toFixed(1)}" opacity="${(0.8 * (1 - reach)).toFixed(2)}"/>`;
  });
  const slots = range(9).map((index) => `<path d="M78 ${250 + index * 15}h116"/>`);
  // Maps a wave value from -1 to 1 onto x from 226 to 278, which stays on the dial between 222 and
  // 328. The tuning knob below turns with the same wave(t), so knob and needle move together.
  const needle = 226 + 52 * (0.5 + 0.5 * wave(t));
  return scene(
    '>#083344 #0e7490 #f59e0b',
    `<path d="M-100 424h590v200h-590z" fill="#5b2c12"/><path d="M-100 424h590v12h-590z" fill="#8a4b1f"/>
    <g fill="none" stroke="#fde68a" stroke-width="6" stroke-linecap="round">${signals.join('')}</g><path d="M268 216L306 84" stroke="#d4d4d8" stroke-width="6" stroke-linecap="round"/><circle cx="307" cy="80" r="8" fill="#f4f4f5"/>
    <path d="M118 208q77-62 154 0" stroke="#3f1d0b" stroke-width="12" fill="none"/><rect x="46" y="206" width="298" height="214" rx="26" fill="#dc2626"/><rect x="46" y="206" width="298" height="40" rx="22" fill="#fff" opacity=".12"/><rect x="60" y="226" width="152" height="174" rx="16" fill="#7f1d1d"/><g stroke="#fca5a5" stroke-width="6" stroke-linecap="round">${slots.join('')}</g>
    <rect x="222" y="232" width="106" height="58" rx="10" fill="#fef3c7"/><path d="M232 274h86M232 268v6M249 264v10M266 268v6M283 264v10M300 268v6M317 264v10" stroke="#7c2d12" stroke-width="3"/><path d="M${needle.toFixed(1)} 240v42" stroke="#dc2626" stroke-width="4"/>
    <g transform="rotate(${(70 * wave(t)).toFixed(1)} 250 346)"><circle cx="250" cy="346" r="27" fill="#fcd34d"/><path d="M250 324v16" stroke="#7c2d12" stroke-width="5" stroke-linecap="round"/></g><circle cx="306" cy="338" r="18" fill="#fcd34d"/><circle cx="306" cy="384" r="8" fill="#86efac" opacity="${(0.6 + 0.4 * wave(t, 4)).toFixed(2)}"/>
    <g transform="rotate(-24 96 466)"><rect x="40" y="456" width="96" height="20" rx="10" fill="#0f766e"/><path d="M136 466h44" stroke="#a1a1aa" stroke-width="8"/><path d="M180 466h20" stroke="#f97316" stroke-width="5" stroke-linecap="round"/></g><g fill="#d4d4d8"><circle cx="262" cy="470" r="8"/><circle cx="290" cy="486" r="6"/><circle cx="318" cy="466" r="7"/></g>`,
  );
}

function kora(t: number): string {
  // The ends of the strings stay fixed and only the control point of the curve moves, so the
  // middle vibrates. String 4 runs straight down at x = 195, and the others fan out to meet the
  // bridge at y = 372. The shift of index / 9 keeps them from moving as one.
  const strings = range(9).map(
    (index) =>
      `<path d="M${181 + index * 3.5} ${70 + index * 17}Q${(176 + index * 5 + 5 * wave(t, 6, index / 9)).toFixed(1)} 250 ${159 + index * 9} 372"/>`,
  );
  const rings = range(8).map((index) => `<path d="M184 ${78 + index * 18}h23"/>`);
  // The faint circles grow by 36 per loop, which is also their spacing, so each ends at the radius
  // where the next one started.
  return scene(
    '#064e3b #0f766e #fbbf24',
    `<circle cx="195" cy="330" r="${(226 + 8 * wave(t)).toFixed(1)}" fill="url(#glow)" opacity=".8"/>
    <g stroke="#fff" stroke-opacity=".1" stroke-width="3" fill="none">${range(7)
      .map((index) => `<circle cx="195" cy="372" r="${150 + (index + t) * 36}"/>`)
      .join('')}</g>
    <rect x="186" y="36" width="19" height="450" rx="9" fill="#5b2c12"/><circle cx="195" cy="378" r="116" fill="#b45309"/><path d="M195 262a116 116 0 0 1 0 232q44-116 0-232z" opacity=".14"/><circle cx="195" cy="374" r="99" fill="#fdecc8"/><circle cx="195" cy="374" r="99" fill="none" stroke="#7c2d12" stroke-width="5" stroke-dasharray="2 13" stroke-linecap="round"/>
    <path d="M136 300v148M254 300v148" stroke="#5b2c12" stroke-width="11" stroke-linecap="round"/><circle cx="234" cy="420" r="15" fill="#3b1d0c"/><rect x="153" y="366" width="84" height="13" rx="6" fill="#7c2d12"/>
    <g stroke="#fbbf24" stroke-width="7" stroke-linecap="round">${rings.join('')}</g><g fill="none" stroke="#fff7ed" stroke-width="2.200">${strings.join('')}</g>`,
  );
}

/** A pixel-art game with a goat. */
function game(t: number): string {
  // One character is one pixel, and `1` is filled. At 9 units per pixel the ten rows are 90 high,
  // so with the group at y = 120 the feet touch the ground at 210. Adding or removing rows means
  // adjusting that 120.
  const goat = [
    '000000100000',
    '000000010000',
    '000000001100',
    '100000001111',
    '110000011110',
    '011111111010',
    '001111111000',
    '001111111000',
    '001000001000',
    '001000001000',
  ];
  // Negative wave values are cut to 0, so the goat waits on the ground between jumps and does not
  // sink into it.
  const hop = 52 * Math.max(0, wave(t, 2));
  // The empty array drops unfilled cells. Squares are 9.3 wide on a step of 9, and the overlap
  // hides thin seams between them.
  const pixels = goat.flatMap((row, y) =>
    [...row].flatMap((cell, x) => (cell === '1' ? `<path d="M${x * 9} ${y * 9}h9.300v9.300h-9.300z"/>` : [])),
  );
  const ground = range(14).map((index) => {
    // Tiles wrap after 14 * 27 = 378 units. Adding 378 keeps the left operand positive, because %
    // in JavaScript keeps the sign. One loop moves them 54, exactly two tiles: at t = 1 tile 2 is
    // at -54, where tile 0 of the same colour was at t = 0.
    const x = ((index * 27 - t * 54 + 378) % 378) - 54;
    return `<path d="M${x.toFixed(1)} 210h25v12h-25z" fill="${index % 2 ? '#16a34a' : '#22c55e'}"/>`;
  });
  // Travels from x = 250 to -50 and then starts again. The screen is 254 wide and the yam 27, so
  // at the jump it has left on the left and shows just 4 units on the right.
  const yam = (shift: number) => `<path d="M${(250 - ((t + shift) % 1) * 300).toFixed(1)} 183h27v27h-27z" fill="#a16207"/>`;
  // The inner svg element cuts off what lies outside its 254 by 248 area, so tiles and yam can
  // wait beyond its edges without showing on the phone's case.
  return scene(
    '>#7c2d12 #ea580c #fde047',
    `<g fill="#fff" opacity=".12">${range(24)
      .map((index) => `<path d="M${(index * 83) % 420} ${(index * 137) % 520}h14v14h-14z"/>`)
      .join('')}</g>
    <path d="M60 620c-10-130 20-190 60-210l40 60 90 0 36-60c44 20 74 90 64 210z" fill="#7d4630"/>
    <g transform="rotate(-5 195 270)"><rect x="52" y="84" width="286" height="386" rx="34" fill="#18181b"/><rect x="52" y="84" width="286" height="386" rx="34" fill="none" stroke="#3f3f46" stroke-width="5"/><path d="M286 88l-34 52 22 24-12 30" stroke="#71717a" stroke-width="2.500" fill="none"/>
      <svg x="68" y="118" width="254" height="248" viewBox="0 0 254 248"><rect width="254" height="248" rx="10" fill="#38bdf8"/><path d="M196 26h36v36h-36z" fill="#fde047"/><path d="M20 50h54v12H20zM32 38h27v12H32zM120 78h63v12h-63z" fill="#fff"/>${yam(0.15)}${ground.join('')}<path d="M0 222h254v26H0z" fill="#92400e"/><g transform="translate(54 ${(120 - hop).toFixed(1)})" fill="#fff">${pixels.join('')}</g></svg>
      <path d="M104 398h24v-20h20v20h24v20h-24v20h-20v-20h-24z" fill="#52525b"/><circle cx="276" cy="392" r="17" fill="#ef4444"/><circle cx="240" cy="422" r="17" fill="#22c55e"/></g>
    <path d="M40 400q-10-52 26-62 24-2 26 26l-4 60zM350 400q10-52-26-62-24-2-26 26l4 60z" fill="#8a4f35"/>`,
  );
}

/**
 * The function names double as the keys of this object, so renaming a function changes its key.
 */
export const CRAFTS = { indigo, radio, kora, game };
