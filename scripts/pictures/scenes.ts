/** Pictures for demo posts, in a 390 x 520 view box. Each loops seamlessly as `t` runs from 0 to 1, so it also works as a clip. */

export const wave = (t: number, turns = 1, shift = 0) => Math.sin((t * turns + shift) * 2 * Math.PI);
/**
 * Counts from 0 to `count - 1`, so `range(3)` gives 0, 1 and 2.
 */
export const range = (count: number) => Array.from({ length: count }, (_, index) => index);

/**
 * `background` is a list of colours with one space between them, spread evenly over the gradient:
 * three colours get the offsets 0, 0.5 and 1. It needs at least two, because one colour would
 * divide 0 by 0. A leading `>` turns the gradient from vertical to diagonal. `content` is painted
 * over the sky and can fill shapes with `url(#glow)`, which is defined here.
 */
export const scene = (background: string, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 390 520" preserveAspectRatio="xMidYMid slice"><defs><linearGradient id="sky" x2="${background.startsWith('>') ? 1 : 0}" y2="1">${background
    .replace('>', '')
    .split(' ')
    .map((colour, index, all) => `<stop offset="${index / (all.length - 1)}" stop-color="${colour}"/>`)
    .join(
      '',
    )}</linearGradient><radialGradient id="glow"><stop stop-color="#ffe08a" stop-opacity=".95"/><stop offset="1" stop-color="#ffe08a" stop-opacity="0"/></radialGradient></defs><rect x="-100" y="-100" width="590" height="720" fill="url(#sky)"/>${content}</svg>`;

function singer(t: number): string {
  // The rings move outwards by one step per loop: at `t` = 1 a ring has the radius that the next
  // one had at `t` = 0, for example 104 for the first two. This is why the jump back to 0 does not
  // show.
  const rings = range(10).map((ring) => {
    const radius = 70 + (ring + t) * 34;
    // A ring fades as it grows. The outermost ends at radius 410 with an opacity of about 0.005,
    // so it can vanish at the end of the loop unnoticed. The innermost starts at radius 70, mostly
    // behind the head, which is painted later.
    return `<circle cx="196" cy="212" r="${radius.toFixed(1)}" opacity="${(0.2 * (1 - radius / 420)).toFixed(3)}"/>`;
  });
  // Even diamonds start at y 436 and odd ones at 458, which gives a zigzag across the shirt.
  const diamonds = range(7).map((index) => `<path d="M${116 + index * 26} ${index % 2 ? 458 : 436}l10 12-10 12-10-12z"/>`);
  // Whole numbers of turns bring each sway back to its start at `t` = 1; a fraction such as 2.5
  // would make the loop jump. The head and the microphone both use `wave(t, 2)`, so they swing in
  // step, the microphone between 21 and 27 degrees. The mouth opens and closes four times per
  // loop.
  return scene(
    '>#5b1e7a #d3382f #ff8a1f',
    `<g stroke="#fff" stroke-width="2.5" fill="none">${rings.join('')}</g>
    <path d="M86 620c0-200 44-260 110-260s112 60 112 260z" fill="#ffb000"/><path d="M86 620c0-200 44-260 110-260 20 0 36 4 50 12-40 30-60 80-62 248z" fill="#ff7a00"/><g fill="#fff" opacity=".85">${diamonds.join('')}</g>
    <g transform="rotate(${(3 * wave(t, 2)).toFixed(2)} 197 350)">
      <rect x="172" y="300" width="50" height="76" rx="22" fill="#6b3a26"/><ellipse cx="197" cy="226" rx="72" ry="86" fill="#7d4630"/>
      <path d="M118 214c-6-86 40-128 84-126 50 2 88 48 76 124-10-38-30-56-58-60-38 14-78 16-102 62z" fill="#160b12"/><circle cx="206" cy="84" r="40" fill="#160b12"/>
      <circle cx="124" cy="250" r="9" fill="#ffcf4a"/><circle cx="270" cy="250" r="9" fill="#ffcf4a"/>
      <path d="M162 222q12-10 24 0M210 222q12-10 24 0" stroke="#160b12" stroke-width="5" fill="none" stroke-linecap="round"/><path d="M176 264q22 ${(30 + 12 * wave(t, 4)).toFixed(1)} 44 0-22 8-44 0z" fill="#fff"/>
    </g>
    <g transform="rotate(${(24 + 3 * wave(t, 2)).toFixed(2)} 270 330)"><rect x="252" y="300" width="20" height="90" rx="10" fill="#101014"/><rect x="244" y="262" width="36" height="50" rx="18" fill="#2b2b33"/><path d="M244 282h36M244 292h36" stroke="#60606c" stroke-width="2"/></g>`,
  );
}

function lagoon(t: number): string {
  const glints = range(9).map((index) => {
    // `Math.abs` keeps the width between 26 and 72 and makes each glint swell twice per loop. The
    // shift by index keeps neighbouring rows out of step.
    const width = 26 + 46 * Math.abs(wave(t, 1, index / 5));
    // Subtracting half the width centres the glint on x 250, below the sun, whatever its current
    // width. The second wave then moves it up to 10 units to either side.
    return `<rect x="${(250 - width / 2 + 10 * wave(t, 1, index / 9)).toFixed(1)}" y="${458 + index * 12}" width="${width.toFixed(1)}" height="4" rx="2"/>`;
  });
  const birds = range(3).map((index) => {
    // Six wing beats per loop, with the three birds a third of a beat apart.
    const flap = 7 * wave(t, 6, index / 3);
    // The control points of both wings lie 2 to 16 units above the wing ends, so the wings flatten
    // and arch but do not bend downwards.
    return `<path d="M${(-60 + t * 520 + index * 34).toFixed(1)} ${120 + index * 18}q9 ${(-9 - flap).toFixed(1)} 17 0 8 ${(-9 - flap).toFixed(1)} 17 0"/>`;
  });
  // Painted from far to near: sun, birds, pale skyline, dark skyline, water, glints, boat. The
  // boat sways sideways once per loop and bobs twice, so it follows a flat figure of eight.
  return scene(
    '#2a1a5e #d8452f #ffb347',
    `<circle cx="250" cy="250" r="${(190 + 10 * wave(t)).toFixed(1)}" fill="url(#glow)"/><circle cx="250" cy="250" r="62" fill="#ffe08a"/>
    <g fill="none" stroke="#1b0d14" stroke-width="4" stroke-linecap="round" stroke-linejoin="round">${birds.join('')}</g>
    <path d="M-100 372h126v-52h30v52h16v-90h34v90h20v-34h28v34h30v-120l17-26 17 26v120h18v-60h36v60h20v-30h34v30h22v-78h30v78h132v148h-610z" fill="#1b0d14" opacity=".55"/>
    <path d="M-100 420h160v-40h44v40h36v-66h40v66h60v-24h50v24h200v200h-590z" fill="#12070d"/>
    <path d="M-100 450h590v180h-590z" fill="#3a1620"/><g fill="#ffb347" opacity=".75">${glints.join('')}</g>
    <g transform="translate(${(96 + 8 * wave(t)).toFixed(1)} ${(474 + 3 * wave(t, 2)).toFixed(1)})"><path d="M-46 0h92q-12 20-46 20T-46 0z" fill="#12070d"/><path d="M-4-2v-34M-4-36q6 4 12 0" stroke="#12070d" stroke-width="5" stroke-linecap="round" fill="none"/><circle cx="-4" cy="-42" r="7" fill="#12070d"/></g>`,
  );
}

function drummer(t: number): string {
  // How far a hand is into its stroke, from 0 (raised) to 1 (on the drum). The negative half of
  // the wave is cut off, and side 1 runs half a turn later, so one hand rests while the other
  // strikes. Side 0 peaks first at `t` = 1/16, side 1 at 3/16. Squaring softens the start and end
  // of the stroke.
  const hit = (side: number) => Math.max(0, wave(t, 4, side / 2)) ** 2;
  const arm = (side: number) => {
    // At rest the lift is 60 and the hand is at y 248. At a full hit it is 0 and the hand reaches
    // y 308, on the drum skin. The control point at the elbow moves half as far, from 300 to 330.
    const lift = 60 * (1 - hit(side));
    return `<path d="M${side ? 300 : 90} 372Q${side ? 356 : 34} ${(330 - lift / 2).toFixed(1)} ${side ? 244 : 146} ${(308 - lift).toFixed(1)}" stroke="#6b3a26" stroke-width="25" stroke-linecap="round" fill="none"/>`;
  };
  // One ripple per hand, driven by the same `hit` as the arm, so it is widest and brightest at the
  // moment of contact. Between strokes its opacity is 0.
  const beats = [0, 1].map(
    (side) =>
      `<ellipse cx="195" cy="322" rx="${(70 + 90 * hit(side)).toFixed(1)}" ry="${(16 + 26 * hit(side)).toFixed(1)}" opacity="${(hit(side) * 0.7).toFixed(2)}"/>`,
  );
  // The head moves down 5 units with the strokes of side 0 and up with those of side 1, since both
  // follow `wave(t, 4)`. The arms come last, so that they lie over the drum and its ripples.
  return scene(
    '#0b3b3a #0f766e #ffb000',
    `<circle cx="195" cy="190" r="230" fill="url(#glow)" opacity=".45"/>
    <path d="M60 620c0-230 50-330 135-330s135 100 135 330z" fill="#fff4df"/><path d="M170 292h50v60h-50z" fill="#d93c00"/>
    <g transform="translate(0 ${(5 * wave(t, 4)).toFixed(1)})"><rect x="172" y="230" width="46" height="70" rx="20" fill="#5b3020"/><ellipse cx="195" cy="170" rx="62" ry="74" fill="#6b3a26"/><path d="M131 148c-4-60 30-84 64-84s68 24 64 84c-30-20-98-20-128 0z" fill="#d93c00"/><path d="M131 148c30-20 98-20 128 0" stroke="#ffb700" stroke-width="9" fill="none"/><path d="M160 176q11-9 22 0M208 176q11-9 22 0" stroke="#160b12" stroke-width="5" fill="none" stroke-linecap="round"/><path d="M172 204q23 26 46 0-23 8-46 0z" fill="#fff"/></g>
    <path d="M112 322h166l-40 92 40 110H112l40-110z" fill="#8a4b00"/><path d="M118 330l38 84-38 100M152 330l18 84-18 100M195 330v190M238 330l-18 84 18 100M272 330l-38 84 38 100" stroke="#ffcf4a" stroke-width="3" fill="none"/><ellipse cx="195" cy="322" rx="86" ry="20" fill="#ffe3b5" stroke="#5b3000" stroke-width="6"/><g fill="none" stroke="#fff" stroke-width="4">${beats.join('')}</g>${arm(0)}${arm(1)}`,
  );
}

function market(t: number): string {
  // The parasol is drawn around its own origin. SVG applies the transforms from right to left: it
  // is tilted by up to 2.4 degrees, then scaled, then moved to `x`, `y`. `shift` is a fraction of
  // a turn that keeps the parasols from swaying together.
  const stall = (
    x: number,
    y: number,
    size: number,
    colour: string,
    shift: number,
  ) => `<g transform="translate(${x} ${y}) scale(${size}) rotate(${(2.4 * wave(t, 1, shift)).toFixed(2)})">
      <path d="M0-80V70" stroke="#5b3000" stroke-width="6"/><path d="M-86-64Q0-150 86-64q-14-14-29 0-14-14-28 0-15-14-29 0-14-14-28 0-15-14-29 0-14-14-29 0z" fill="${colour}"/><path d="M0-107Q-38-100-57-64q14-14 28 0Q-26-96 0-107zM0-107Q38-100 57-64q-14-14-28 0Q26-96 0-107z" fill="#fff" opacity=".35"/></g>`;
  // A tray 92 wide, centred on `x`, with five fruits 17 apart. Odd ones sit 9 higher, as a second
  // layer. The fruits follow the tray in the markup, so they overlap its rim.
  const fruit = (x: number, y: number, colour: string) =>
    `<path d="M${x - 46} ${y}h92l-10 40h-72z" fill="#8a4b00"/>${range(5)
      .map((index) => `<circle cx="${x - 34 + index * 17}" cy="${y - 4 - (index % 2) * 9}" r="12" fill="${colour}"/>`)
      .join('')}`;
  // The walker moves from x -70 to 460. The widest part reaches 40 to each side, so the figure is
  // out of view at both ends and the restart is not seen. The absolute value of four waves gives
  // eight small steps on the way.
  return scene(
    '#ffd9a0 #ff9a3d #d8452f',
    `<circle cx="90" cy="100" r="150" fill="url(#glow)"/><circle cx="90" cy="100" r="40" fill="#fff4c9"/>
    <path d="M-100 300l90-60 80 40 90-70 100 60 90-50 140 80v320h-590z" fill="#b8341f" opacity=".5"/>
    ${stall(80, 270, 0.8, '#0f766e', 0)}${stall(310, 262, 0.85, '#5b21b6', 0.3)}${stall(196, 300, 1.15, '#ffae00', 0.6)}
    <path d="M-100 380h590v240h-590z" fill="#6b1d12"/>${fruit(70, 380, '#ffd23f')}${fruit(194, 392, '#35c759')}${fruit(318, 380, '#ff4d2e')}
    <g transform="translate(${(-70 + t * 530).toFixed(1)} ${(440 - 5 * Math.abs(wave(t, 4))).toFixed(1)})"><path d="M-30 180c-4-90 8-120 30-120s34 30 30 120z" fill="#2a1a5e"/><circle cy="34" r="22" fill="#6b3a26"/><path d="M-24 30c-4-30 52-34 48 0-14-10-34-10-48 0z" fill="#ff0033"/><ellipse cy="4" rx="40" ry="13" fill="#ffcf4a"/><circle cx="-16" cy="-6" r="11" fill="#ff6a00"/><circle cx="6" cy="-9" r="12" fill="#ff6a00"/><circle cx="22" cy="-5" r="10" fill="#ff6a00"/></g>`,
  );
}

function football(t: number): string {
  // A parabola: 0 at both ends of the loop and 190 in the middle. At `t` = 0.25 the height is
  // 142.5.
  const height = 190 * (1 - (2 * t - 1) ** 2);
  // Runs from 270 to 120 and back, turning at `t` = 0.5, so the ball returns along the path it
  // came by.
  const x = 120 + 150 * Math.abs(2 * t - 1);
  // `at` is the x position of the figure. A `mirror` of -1 makes it face left. `kick` runs from 0
  // to 1 and swings one foot from (16, 6) to (42, -14), forwards and up.
  const player = (at: number, colour: string, mirror: number, kick: number) =>
    `<g transform="translate(${at} 424) scale(${mirror} 1)"><path d="M0-70L-14 6M0-70L${(16 + 26 * kick).toFixed(1)} ${(6 - 20 * kick).toFixed(1)}" stroke="#2b1208" stroke-width="13" stroke-linecap="round"/><path d="M0-130V-74" stroke="${colour}" stroke-width="30" stroke-linecap="round"/><path d="M0-132l-28 34M0-132l30 24" stroke="#2b1208" stroke-width="10" stroke-linecap="round"/><circle cy="-168" r="18" fill="#2b1208"/></g>`;
  // The shadow stays on the ground and shrinks from 18 to about 9.4 as the ball rises. The ball
  // makes two full rotations, 720 degrees, so its pattern matches again when the loop restarts.
  return scene(
    '#14295e #8b2f6b #ff7a2e',
    `<circle cx="195" cy="330" r="210" fill="url(#glow)"/><circle cx="195" cy="330" r="70" fill="#ffe08a"/>
    <path d="M-100 392q295-34 590 0v230h-590z" fill="#3a1a10"/><path d="M-100 430q295-30 590 0" stroke="#ffb347" stroke-width="3" opacity=".4" fill="none"/>
    ${player(84, '#35c759', 1, Math.max(0, wave(t, 1, 0.25)) * (t > 0.3 && t < 0.7 ? 0 : 1))}${player(306, '#ffae00', -1, t > 0.4 && t < 0.6 ? 1 : 0)}
    <ellipse cx="${x.toFixed(1)}" cy="432" rx="${(18 - height / 22).toFixed(1)}" ry="4" opacity=".5"/><g transform="translate(${x.toFixed(1)} ${(414 - height).toFixed(1)}) rotate(${(t * 720).toFixed(0)})"><circle r="17" fill="#fff"/><path d="M0-7l7 5-3 8h-8l-3-8z" fill="#18181b"/><path d="M0-7v-9M7-2l8-4M4 6l5 8M-4 6l-5 8M-7-2l-8-4" stroke="#18181b" stroke-width="2.5"/></g>`,
  );
}

function jollof(t: number): string {
  // The grains do not depend on `t`, so they lie still; the steam is what moves in this scene.
  const grains = range(120).map((index) => {
    // 2.4 radians are about 137.5 degrees, the golden angle, which keeps successive grains from
    // lining up in spokes.
    const angle = index * 2.4;
    // The square root gives each grain about the same area, so the spiral is equally dense
    // everywhere. The last grain, index 119, is centred about 102.5 from the middle, inside the
    // rice disc of radius 108.
    const radius = 9.4 * Math.sqrt(index);
    // `rotate` gets the grain's own centre, so the grain tilts in place. Without it, the grain
    // would swing around the corner of the picture.
    return `<ellipse cx="${(195 + radius * Math.cos(angle)).toFixed(1)}" cy="${(300 + radius * Math.sin(angle)).toFixed(1)}" rx="7" ry="3.2" transform="rotate(${(index * 47) % 180} ${(195 + radius * Math.cos(angle)).toFixed(1)} ${(300 + radius * Math.sin(angle)).toFixed(1)})" fill="${['#ff7a1f', '#ff9a3d', '#e85a10'][index % 3]}"/>`;
  });
  // The wisps rise and fall by 12 units, a third of a turn apart. The closing `t` command mirrors
  // the previous curve, which makes each wisp an S.
  const steam = range(3).map(
    (index) => `<path d="M${140 + index * 55} ${(150 - 12 * wave(t, 1, index / 3)).toFixed(1)}q-16-22 0-44t0-44"/>`,
  );
  return scene(
    '>#0f4d48 #0f766e #14a085',
    `<g stroke="#fff" stroke-opacity=".09" stroke-width="10" fill="none">${range(14)
      .map((index) => `<path d="M-100 ${index * 48 - 60}l49 24 49-24 49 24 49-24 49 24 49-24 49 24 49-24 49 24 49-24"/>`)
      .join('')}</g>
    <circle cx="195" cy="312" r="158" opacity=".3"/><circle cx="195" cy="300" r="156" fill="#fff4df"/><circle cx="195" cy="300" r="126" fill="#ffe3b5"/><circle cx="195" cy="300" r="108" fill="#d9480f"/>${grains.join('')}
    <path d="M236 236c34-16 66 6 62 40-4 30-40 40-64 22-18-14-20-50 2-62z" fill="#8a3b12"/><path d="M250 246c18-6 34 4 34 20" stroke="#ffb347" stroke-width="7" stroke-linecap="round" fill="none"/><path d="M228 306l-22 26" stroke="#fff4df" stroke-width="12" stroke-linecap="round"/>
    <g fill="#ffae00" stroke="#c26a00" stroke-width="3"><ellipse cx="124" cy="258" rx="26" ry="14" transform="rotate(-30 124 258)"/><ellipse cx="112" cy="292" rx="26" ry="14" transform="rotate(-12 112 292)"/><ellipse cx="118" cy="328" rx="26" ry="14" transform="rotate(14 118 328)"/></g><path d="M196 222c10-18 30-16 34-4-10 10-24 12-34 4z" fill="#35c759"/>
    <g stroke="#fff" stroke-opacity=".5" stroke-width="9" stroke-linecap="round" fill="none">${steam.join('')}</g>`,
  );
}

/**
 * Each scene maps `t` to a complete SVG document, so callers can pick one by name and treat them
 * alike.
 */
export const SCENES = { singer, lagoon, drummer, market, football, jollof };
