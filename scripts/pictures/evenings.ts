/*
 * Draws three scenes as SVG markup: a guitar in front of a dancing crowd, skewers over embers, and
 * cadets saluting a flag. As pure functions of `t`, they work out the moving parts first and then
 * lay the picture out from back to front in one string for scene(). Movement comes from wave()
 * with different speeds and shifts, or from a fraction that wraps around at 1. Repeated parts such
 * as bulbs, heads and stars take their places from the index, so they do not jump about between
 * frames.
 */
import { range, scene, wave } from './scenes.ts';

/** Pictures of evenings and mornings for demo posts. `t` is the position in the animation loop, from 0 to 1. */

/** A highlife guitar on a stage. */
function guitar(t: number): string {
  const bulbs = range(9).map((index) => {
    const x = -20 + index * 54;
    // Larger y is lower in SVG, so the sine lets the row sag like the cable: the outer bulbs hang
    // at 62 and the middle one at 88.
    const y = 62 + 26 * Math.sin((index / 8) * Math.PI);
    const light = 0.55 + 0.45 * wave(t, 2, index / 3);
    return `<circle cx="${x}" cy="${y.toFixed(1)}" r="22" fill="url(#glow)" opacity="${light.toFixed(2)}"/><circle cx="${x}" cy="${y.toFixed(1)}" r="7" fill="#fff4c9"/>`;
  });
  // Coordinates are relative to the guitar's own group, so the strings tilt with it. Both ends are
  // fixed, and only the control point at y = -60 swings, by 3 units for a wave value of 1.
  const strings = range(6).map(
    (index) =>
      `<path d="M${-11 + index * 4.4}-232Q${(-11 + index * 4.4 + 3 * wave(t, 8, index / 6)).toFixed(1)}-60 ${-13 + index * 5.2} 92"/>`,
  );
  // Cutting the wave at 0 makes the heads jump up from a resting line without dipping below it.
  // Heads with an odd index stand 14 higher, and numbers 0, 3 and 6 also raise their arms. Head 3
  // rests at x = 170 and y = 472.
  const heads = range(8).map((index) => {
    const lift = 7 * Math.max(0, wave(t, 4, index / 4));
    return `<g transform="translate(${-10 + index * 60} ${(486 - lift - (index % 2) * 14).toFixed(1)})"><circle r="27"/>${index % 3 ? '' : '<path d="M-22 6L-40-52M22 6L38-56" stroke="#1b0713" stroke-width="15" stroke-linecap="round"/>'}</g>`;
  });
  // SVG applies the transform list from right to left: the guitar is first moved to (236, 292) and
  // then turned about (236, 330), a point in its body. Swapping the two would swing it around a
  // different point.
  return scene(
    '#2a0f3d #7a1f4b #f2711c',
    `<path d="M195-40L20 470h350z" fill="#ffe08a" opacity=".16"/><path d="M-100 66q295 62 590 0" stroke="#1b0713" stroke-width="4" fill="none"/>${bulbs.join('')}
    <path d="M-100 404h590v216h-590z" fill="#4a1526"/><path d="M-100 404h590v9h-590z" fill="#ffb347" opacity=".5"/>
    <rect x="20" y="262" width="118" height="146" rx="12" fill="#1f1a24"/><rect x="32" y="292" width="94" height="104" rx="8" fill="#3a3242"/><circle cx="79" cy="344" r="${(38 + 2 * wave(t, 8)).toFixed(1)}" fill="#17121b"/><circle cx="79" cy="344" r="13" fill="#3a3242"/><g fill="#ffb000"><circle cx="42" cy="277" r="5"/><circle cx="60" cy="277" r="5"/><circle cx="78" cy="277" r="5"/></g>
    <g transform="rotate(${(17 + 1.5 * wave(t, 2)).toFixed(2)} 236 330) translate(236 292)">
      <path d="M-15-248h30l8-44q-23-14-46 0z" fill="#3b1d0c"/><g fill="#f4f4f5"><circle cx="-24" cy="-278" r="5"/><circle cx="-22" cy="-262" r="5"/><circle cx="24" cy="-278" r="5"/><circle cx="22" cy="-262" r="5"/></g>
      <path d="M-14-250h28V10h-28z" fill="#6b3410"/><g stroke="#fde68a" stroke-width="2.500">${range(9)
        .map((index) => `<path d="M-14 ${-232 + index * 22}h28"/>`)
        .join('')}</g>
      <path d="M-16-22c-44-16-74 8-70 46 2 22 14 30 8 48-22 52 18 92 78 92s100-40 78-92c-6-18 6-26 8-48 2-30-22-46-50-34 2 14-8 24-22 24s-28-12-30-36z" fill="#ff9d1c"/><path d="M-78 72c-22 52 18 92 78 92s100-40 78-92c14 60-20 76-78 76s-92-16-78-76z" fill="#b8460e"/>
      <path d="M-50 44q-14 24 0 48M50 44q14 24 0 48" stroke="#3b1d0c" stroke-width="7" stroke-linecap="round" fill="none"/><rect x="-24" y="28" width="48" height="15" rx="5" fill="#f4f4f5"/><rect x="-24" y="60" width="48" height="15" rx="5" fill="#f4f4f5"/><rect x="-27" y="90" width="54" height="10" rx="5" fill="#3b1d0c"/>
      <g stroke="#fff7ed" stroke-width="1.600" fill="none">${strings.join('')}</g></g>
    <g fill="#1b0713">${heads.join('')}</g>`,
  );
}

/** Skewers on a charcoal grill at night. */
function suya(t: number): string {
  // The origin lies on the stick, and `tilt` turns the skewer about that point. Five pieces, 27
  // high and 31 apart, leave gaps of 4 and reach from -112 to 39, so the stick shows at both ends.
  const skewer = (x: number, tilt: number) =>
    `<g transform="translate(${x} 318) rotate(${tilt})"><path d="M0-124V74" stroke="#fde9c8" stroke-width="5" stroke-linecap="round"/>${range(
      5,
    )
      .map(
        (index) =>
          `<rect x="-19" y="${-112 + index * 31}" width="38" height="27" rx="11" fill="${['#8a3b12', '#a34a17', '#742c0c'][index % 3]}"/><path d="M-10 ${-105 + index * 31}q10-6 20 2" stroke="#ffb347" stroke-width="4" stroke-linecap="round" fill="none" opacity=".8"/>`,
      )
      .join('')}</g>`;
  // `heat` turns wave values from -1 to 1 into 0 to 1, and the opacity then runs from 0.55 to 1,
  // so embers dim without going out. Speeds of 1, 2 and 3 keep neighbours from pulsing together.
  const embers = range(16).map((index) => {
    const heat = 0.5 + 0.5 * wave(t, 1 + (index % 3), index / 7);
    return `<ellipse cx="${32 + index * 22}" cy="${414 + (index % 2) * 12}" rx="19" ry="11" fill="${index % 3 ? '#ff5a1f' : '#ffb347'}" opacity="${(0.55 + 0.45 * heat).toFixed(2)}"/>`;
  });
  const sparks = range(12).map((index) => {
    // Spaces the twelve sparks evenly over the loop. Spark 3 at t = 0.5 has rise 0.75, so it is at
    // y = 152.5 with opacity 0.25. A spark is fully transparent when it reaches 1, which hides its
    // jump back to the coals.
    const rise = (t + index / 12) % 1;
    return `<circle cx="${(40 + ((index * 83) % 310) + 12 * wave(rise, 1)).toFixed(1)}" cy="${(400 - 330 * rise).toFixed(1)}" r="3.500" opacity="${(1 - rise).toFixed(2)}"/>`;
  });
  // Only the start height moves with the wave; the rest of the path is relative and follows. The
  // `t` command mirrors the first curve, which gives each wisp its S shape.
  const smoke = range(4).map(
    (index) => `<path d="M${66 + index * 86} ${(182 - 10 * wave(t, 1, index / 4)).toFixed(1)}q-22-34 0-66t0-66"/>`,
  );
  // Embers come before the grate, and the skewers after it, so the food lies on top of the bars
  // and the coals glow beneath them.
  return scene(
    '#0b1030 #2b1646 #a8321c',
    `<path d="M322 50a32 32 0 1 1-40 42 34 34 0 0 0 40-42z" fill="#fff0c2"/><g fill="#fff" opacity=".7">${range(18)
      .map((index) => `<circle cx="${(index * 97) % 390}" cy="${(index * 53) % 170}" r="${1 + (index % 2)}"/>`)
      .join('')}</g>
    <circle cx="195" cy="400" r="${(280 + 10 * wave(t)).toFixed(1)}" fill="url(#glow)" opacity=".55"/><g stroke="#fff" stroke-opacity=".16" stroke-width="17" stroke-linecap="round" fill="none">${smoke.join('')}</g>
    <path d="M-20 392h430l-26 88H6z" fill="#26262e"/><path d="M-4 400h398v32H-4z" fill="#3f0f08"/>${embers.join('')}
    <g stroke="#71717a" stroke-width="5"><path d="M-20 396h430"/>${range(14)
      .map((index) => `<path d="M${14 + index * 28} 390v46" opacity=".7"/>`)
      .join('')}</g>${skewer(74, -7)}${skewer(154, 3)}${skewer(236, -2)}${skewer(316, 8)}
    <g fill="#ffd23f">${sparks.join('')}</g><path d="M-100 480h590v140h-590z" fill="#160a10"/>
    <path d="M112 470l172-10 14 60H96z" fill="#f4ead2"/><path d="M122 482h70M122 492h58M210 478h66M210 488h58" stroke="#a8a29e" stroke-width="3"/><g fill="none" stroke="#c026a0" stroke-width="5"><circle cx="168" cy="500" r="12"/><circle cx="196" cy="504" r="9"/></g><circle cx="232" cy="500" r="12" fill="#ef4444"/>`,
  );
}

/** A flag at dawn, and three cadets who salute it. */
function flag(t: number): string {
  // Lists 13 points along the flag at height y, for use after an `M`. The factor index / 12 is 0
  // at the pole and 1 at the free end, so the cloth stays attached and swings up to 13 units at
  // its edge.
  const edge = (y: number) =>
    range(13)
      .map((index) => `${96 + index * 20} ${(y + 13 * (index / 12) * wave(-t, 1, index / 9)).toFixed(1)}`)
      .join('L');
  // Five points span four columns of 20, so stripes starting at 0, 4 and 8 share their border
  // columns. The sway formula is the same as in edge(); if one changes, the other must too, or the
  // shading will drift off the cloth.
  const stripe = (from: number, colour: string) => {
    const points = range(5).map((index) => {
      const column = from + index;
      return { x: 96 + column * 20, sway: 13 * (column / 12) * wave(-t, 1, column / 9) };
    });
    const top = points.map(({ x, sway }) => `${x} ${(70 + sway).toFixed(1)}`);
    // The lower edge runs backwards so that the outline goes round the stripe. In the same
    // direction as the top, the joining lines would cross and the shape would fold over itself.
    const bottom = points.toReversed().map(({ x, sway }) => `${x} ${(228 + sway).toFixed(1)}`);
    return `<path d="M${[...top, ...bottom].join('L')}z" fill="${colour}"/>`;
  };
  // Drawn around an origin at (x, 500) and scaled as a whole, outlines included. The sizes 0.8,
  // 0.88 and 0.96 used below make the row seem to come closer towards the right.
  const cadet = (x: number, size: number) =>
    `<g transform="translate(${x} 500) scale(${size})"><path d="M-42 130L-28-104Q0-122 28-104L42 130z" fill="#3f5a2a"/><path d="M-31-42h62v11h-62z" fill="#1c2a12"/><path d="M26-98L56-130 22-156" stroke="#3f5a2a" stroke-width="16" stroke-linejoin="round" stroke-linecap="round" fill="none"/><circle cy="-146" r="24" fill="#5b3020"/><path d="M-26-152q-4-26 26-26 34 0 28 18-6 10-54 8z" fill="#7f1d1d"/><circle cx="-12" cy="-162" r="4" fill="#fcd34d"/></g>`;
  // The shading band follows y = 149, halfway between the flag's edges at 70 and 228. It comes
  // after the stripes because it has to darken them.
  return scene(
    '#1e3a6e #e0735a #ffd59a',
    `<circle cx="276" cy="372" r="190" fill="url(#glow)"/><circle cx="276" cy="372" r="56" fill="#fff0c2"/>
    <path d="M-100 392l96-46 70 34 94-58 84 50 90-38 156 62v220h-590z" fill="#7a3b4a" opacity=".6"/><path d="M-100 424h590v200h-590z" fill="#5b2f22"/><path d="M-100 424h590v7h-590z" fill="#ffb347" opacity=".5"/>
    <path d="M92 46v400" stroke="#f4f4f5" stroke-width="8" stroke-linecap="round"/><circle cx="92" cy="42" r="9" fill="#fcd34d"/>${stripe(0, '#15803d')}${stripe(4, '#fff')}${stripe(8, '#15803d')}
    <path d="M${edge(149)}" stroke="#000" stroke-opacity=".07" stroke-width="26" fill="none"/>${cadet(150, 0.8)}${cadet(232, 0.88)}${cadet(320, 0.96)}`,
  );
}

export const EVENINGS = { guitar, suya, flag };
