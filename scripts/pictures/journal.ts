/*
 * Builds the journal's pictures as SVG strings with a pixel size, ready to be looked up by file
 * path. The article scenes pass a list of sky colours and their markup to one frame function,
 * while the speaker portraits wrap a figure from the wumble module in a small square. Markup is
 * painted in the order it is written, so the sequence of pieces in a template decides what hides
 * what. Repeated things such as stars, windows and heads get their variety from index arithmetic,
 * not random numbers, so a rebuild places them the same way. The pictures are made while the
 * module loads, so the constants they use must be declared above the final record.
 */
import type { Poster, Posters } from './poster.ts';
import { range } from './scenes.ts';
import { CLOTHES, type Mood, wumble } from './wumble.ts';

/** Covers of the journal's articles, in a 1200 x 750 view box. */

const INK = '#140a10';

/**
 * Spreads the colours evenly from 0 to 1: four colours land at 0, 1/3, 2/3 and 1. At least two are
 * needed, because a single colour divides 0 by 0 and yields NaN as its offset. They must be
 * separated by exactly one space, since a double space would add a stop with an empty colour.
 */
const stops = (colours: string) =>
  colours
    .split(' ')
    .map((colour, index, all) => `<stop offset="${index / (all.length - 1)}" stop-color="${colour}"/>`)
    .join('');

/**
 * Paints the sky first and the content over it. The sky gradient runs from top to bottom, so the
 * first colour is the one at the top. The ids sky and glow belong to this frame: scenes refer to
 * glow for suns, moons and lamps, and any gradient or clip path they define themselves needs a
 * different id.
 */
const cover = (sky: string, content: string): Poster => ({
  width: 1200,
  height: 750,
  svg: `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1200 750"><defs><linearGradient id="sky" x2="0" y2="1">${stops(sky)}</linearGradient>
  <radialGradient id="glow"><stop stop-color="#fff3c9" stop-opacity=".95"/><stop offset="1" stop-color="#ffe08a" stop-opacity="0"/></radialGradient></defs>
  <rect width="1200" height="750" fill="url(#sky)"/>${content}</svg>`,
});

/**
 * Strokes an open path without filling it, which is how limbs, poles and smiles are drawn. The
 * round caps reach half the width past both ends, so a sleeve 18 wide ends 9 units beyond its last
 * point, and joints between two strokes look closed.
 */
const line = (d: string, width: number, colour: string) =>
  `<path d="${d}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`;

/** A savings collector cycles past the doors of his customers. */
function collector(): Poster {
  // Draws with the origin at the foot of the left wall, on the street line at y 560, so heights
  // are negative. The parts use these same coordinates and are painted after the wall but before
  // the roof. The eaves stick out 22 units on both sides. The roof ribs start 18 apart and lean
  // away from the middle: for a width of 330 the first starts at x 14 and shifts (14 - 165) * 0.09
  // = -13.6 on its way down.
  const house = (x: number, width: number, height: number, wall: string, roof: string, parts: string) =>
    `<g transform="translate(${x} 560)"><path d="M0 0v${-height}h${width}V0z" fill="${wall}"/><path d="M0 ${-height}h${width}v26H0z" opacity=".22"/>${parts}
    <path d="M-22 ${-height + 4}l34-74h${width - 24}l34 74z" fill="${roof}"/><path d="${range(Math.floor(width / 18))
      .map((index) => `M${index * 18 + 14} ${-height - 68}l${((index * 18 + 14 - width / 2) * 0.09).toFixed(1)} 70`)
      .join('')}" stroke="#000" stroke-opacity=".16" stroke-width="5"/></g>`;
  // The x is the left edge of an opening 66 wide and 132 high. The open leaf hangs from that edge
  // and covers the 26 units to its left, so that strip of wall must be left free.
  const door = (x: number, colour: string) =>
    `<path d="M${x} 0v-132h66V0z" fill="#3b1420"/><path d="M${x} 0v-132l-26 10V6z" fill="${colour}"/><path d="M${x - 6} -2h78v10h-78z" fill="#fff" opacity=".28"/>`;
  // Here y is the top edge, negative because it lies above the street. The four slats are 13 apart
  // and fit a shutter of 64 by 62.
  const louvres = (x: number, y: number, colour: string) =>
    `<path d="M${x} ${y}h64v62h-64z" fill="${colour}"/><path d="M${x + 6} ${y + 12}h52M${x + 6} ${y + 25}h52M${x + 6} ${y + 38}h52M${x + 6} ${y + 51}h52" stroke="#fff" stroke-opacity=".55" stroke-width="5"/>`;
  // Stands on the house's floor line with x at the middle of the body, so 228 centres the figure
  // in the door that starts at 196. The arm is a path relative to the figure, and is drawn first
  // so that the dress covers its shoulder end.
  const neighbour = (x: number, skin: string, dress: string, wrap: string, arm: string) =>
    `<g transform="translate(${x} 0)">${line(arm, 11, skin)}<path d="M-20 2q-4-76 8-88h24q12 12 8 88z" fill="${dress}"/><circle cy="-104" r="15" fill="${skin}"/><path d="M-17-106q-4-28 20-26 20 0 14 26-16-10-34 0z" fill="${wrap}"/></g>`;
  // The hub sits 60 above the ground line and the tyre reaches 57 + 4 = 61 from it, so the wheel
  // just touches the road. Nine diameters, 20 degrees apart, give eighteen spokes. The coordinates
  // are rounded to strings first, then turned back into numbers for the opposite end, because
  // putting a minus sign before a string such as -8.7 would write two signs and break the path.
  const wheel = (x: number) =>
    `<g transform="translate(${x} -60)"><circle r="57" fill="none" stroke="#1c0f16" stroke-width="8"/><circle r="51" fill="none" stroke="#e9d8c4" stroke-width="3"/><path d="${range(
      9,
    )
      .map((index) => {
        const angle = (index * Math.PI) / 9;
        const [dx, dy] = [50 * Math.cos(angle), 50 * Math.sin(angle)].map((value) => value.toFixed(1));
        return `M${dx} ${dy}L${-Number(dx)} ${-Number(dy)}`;
      })
      .join('')}" stroke="#fff" stroke-opacity=".6" stroke-width="1.600"/><circle r="7" fill="#1c0f16"/></g>`;
  // Sets no fill, so it takes the colour of the group it is placed in.
  const bird = (x: number, y: number) => `<path d="M${x} ${y}q2-13 13-13 8 0 9 6l6 2-7 2q-3 8-14 8l-12 7z"/>`;
  // The houses stand 32 apart, for example 322 + 250 = 572 and then 604. With eaves of 22 on both
  // sides the roofs overlap by 12, and the later house lies on top. The row starts at -40 and ends
  // at 1256 so that it runs off both edges. The cyclist's origin is on the road midway between the
  // wheels, and the frame's ends at -92 and 92, 60 up, must match the wheel hubs. The greyer leg
  // comes before the white one, which puts it on the far side.
  return cover(
    '#f2765a #f9a66c #ffdca0 #fff0cc',
    `<circle cx="800" cy="270" r="330" fill="url(#glow)"/><circle cx="800" cy="270" r="92" fill="#fffaf0"/>
    <path d="M0 470V330h70v-40h60v40h90v-86l22-34 22 34v86h110v-50h90v50h120v-70h70v70h140v-100h16v-60h10v60h16v100h130v-44h90v44h110v-76h74v76h60v140z" fill="#ee9a72" opacity=".75"/>
    ${house(-40, 330, 196, '#1f8a80', '#7a2f22', `${louvres(84, -150, '#0c514f')}${door(196, '#ffc44d')}${neighbour(228, '#5b3020', '#e11d48', '#ffc44d', 'M12-70L44-112')}`)}
    ${house(322, 250, 168, '#f4b544', '#9c4a2c', `${door(52, '#1d6f8f')}${louvres(154, -128, '#a85a17')}`)}
    ${house(604, 300, 214, '#e4604f', '#6d2a2a', `${louvres(34, -156, '#8c2436')}${door(140, '#f7dcae')}${neighbour(172, '#7d4630', '#2563a8', '#f4b544', 'M-12-70L-42-116')}${louvres(222, -156, '#8c2436')}`)}
    ${house(936, 320, 180, '#f3dfbd', '#8a3c28', `${door(66, '#1f8a80')}${louvres(176, -136, '#c99a62')}`)}
    <path d="M0 560h1200v190H0z" fill="#c65a3a"/><path d="M0 560h1200v16H0z" fill="#7c2d25"/><path d="M0 576h1200v10H0z" fill="#e58a5c"/>
    <path d="M0 750V690q300-40 620-20t580-30v110z" fill="#a8452f" opacity=".6"/>
    ${line('M586 566V128', 13, '#4a1d1c')}${line('M536 160h100M546 190h80', 8, '#4a1d1c')}
    <path d="M-10 120Q270 236 540 158T1210 96M-10 150Q290 262 550 190T1210 140M630 158Q900 250 1210 170" stroke="#4a1d1c" stroke-width="3" fill="none"/><g fill="#4a1d1c">${bird(290, 194)}${bird(326, 197)}${bird(402, 188)}${bird(890, 196)}</g>
    <path d="M278 712Q380 690 500 712L420 750H120z" fill="#4a1515" opacity=".4"/>
    <g transform="translate(905 668)"><ellipse cx="6" cy="34" rx="60" ry="8" fill="#4a1515" opacity=".4"/>${line('M-6 6v24M12 6v24', 5, '#f4b544')}<path d="M-58-46q10 22 40 18 20-2 30-34 10-14 22-6 8 8 4 24-4 56-44 56-46 0-52-58z" fill="#fff4df"/><path d="M-34-18q20 20 44 0-4 26-24 24-16-2-20-24z" fill="#e3c9a0"/><path d="M14-64q-2-14 8-12 4-10 12-2 8 0 4 14zM36-44q6 8 0 14-6-4-4-12z" fill="#e11d48"/><path d="M38-54l16 6-16 6z" fill="#f4b544"/><circle cx="28" cy="-52" r="3.500"/></g>
    <g fill="#ffd23f">${range(3)
      .map(
        (index) =>
          `<g transform="translate(${1000 + index * 46} ${690 - (index % 2) * 8})"><circle r="13"/><circle cx="11" cy="-13" r="8.500"/><path d="M19-15l8 3-8 3z" fill="#e4604f"/><circle cx="13" cy="-15" r="1.800" fill="${INK}"/><path d="M-3 11v9M4 11v9" stroke="#e4604f" stroke-width="3"/></g>`,
      )
      .join('')}</g>
    <g transform="translate(380 712) scale(1.12)">${wheel(-92)}${wheel(92)}
      ${line('M-92-60L-34-158L66-158L-8-62ZM-8-62L-34-158M66-158L92-60M66-158L60-186L84-192', 8, '#14504d')}${line('M-58-166h44', 11, INK)}
      ${line('M-30-176L14-112L-18-92', 27, '#dbe7f2')}${line('M-28-82h22', 13, INK)}
      ${line('M-26-178L44-136L20-58', 29, '#fff')}${line('M13-41h28', 14, INK)}
      <path d="M-58-166q-10-84 34-124 34-18 52 10 14 40-6 116-34 22-80-2z" fill="#fff"/><path d="M-58-166q-10-84 34-124-2 66 4 130-20 2-38-6z" fill="#c9d9ea"/>
      ${line('M-28-276L40-172', 7, '#7a3b1c')}<path d="M16-196h54v44q-27 12-54 0z" fill="#9a4f24"/><path d="M16-196h54v16q-27 12-54 0z" fill="#7a3b1c"/>
      ${line('M12-262L50-222L70-204', 18, '#fff')}${line('M74-201L86-192', 13, '#5b3020')}
      ${line('M-14-270L-58-316L-53-346', 18, '#fff')}${line('M-52-354L-48-378', 13, '#5b3020')}
      <path d="M-2-300h26v30q-14 12-28 0z" fill="#4d2818"/><ellipse cx="18" cy="-326" rx="27" ry="31" fill="#5b3020"/><path d="M42-330q11 8 8 13-6 4-12 1z" fill="#5b3020"/><circle cx="4" cy="-322" r="6.500" fill="#4d2818"/><path d="M-13-328q-6-40 26-48 36-4 34 32-28-8-60 16z" fill="#e11d48"/><path d="M-13-334q26-24 60-18" stroke="#ffc44d" stroke-width="5" fill="none"/>
      ${line('M30-326q5-5 10 0', 3.5, INK)}<path d="M24-312q9 9 19 1-6 12-16 8z" fill="#fff"/>
    </g>`,
  );
}

/** Someone uses the cheap night bundle on a roof, below towers that rise like a signal indicator. */
function nightPlan(): Poster {
  // Takes the step from 0 to 4 and returns one bar of the signal indicator, made to look like a
  // tower block with windows.
  const tower = (index: number) => {
    // The steps are equal, giving heights of 120, 212, 304, 396 and 488.
    const height = 120 + index * 92;
    // Rows are 44 apart but counted with 46, which guarantees room for the margin at the top: r
    // rows end at 44r + 2, never more than 46r. The lowest tower gets 2 rows ending at 90 of its
    // 120, the highest 10 rows ending at 442 of 488.
    const windows = range(Math.floor(height / 46)).flatMap((row) =>
      range(3).map((column) => {
        // A fixed pattern instead of chance. In the first tower it lights column 0 of row 0,
        // column 1 of row 1 and column 2 of row 2, then leaves row 3 dark. The tower index shifts
        // the pattern so that neighbours differ.
        const isLit = (index * 7 + row * 5 + column * 3) % 4 === 0;
        return `<rect x="${20 + column * 30}" y="${22 + row * 44}" width="18" height="24" rx="3" fill="${isLit ? '#ffd98a' : '#0b1440'}" opacity="${isLit ? 1 : 0.55}"/>`;
      }),
    );
    // The first three bars are bright and the last two dim, so the indicator reads as three out of
    // five.
    const [front, edge] = index < 3 ? ['#2b8f9f', '#7fe3d8'] : ['#28377c', '#4456a5'];
    // Subtracting the height from 640 puts the feet of the towers on one level whatever their
    // size. The extra 20 units extend them to 660, behind the roof that is painted later from y
    // 606, so no gap can show below them.
    return `<g transform="translate(${566 + index * 126} ${640 - height})"><rect width="104" height="${height + 20}" rx="12" fill="${front}"/><rect width="104" height="9" rx="4" fill="${edge}"/>${windows.join('')}</g>`;
  };
  // Multiplying by 317 and 191 and keeping the remainder scatters the stars without a random
  // generator. Star 4 lands at 1268 % 1200 = 68 across and 764 % 430 = 334 down. The second
  // remainder keeps them above y 430.
  const stars = range(70).map((index) => {
    // Cycles through 1.2, 1.8, 2.4 and 3, while the opacity below repeats after three stars, so
    // size and brightness do not go in step.
    const radius = 1.2 + (index % 4) * 0.6;
    return `<circle cx="${(index * 317) % 1200}" cy="${(index * 191) % 430}" r="${radius.toFixed(1)}" opacity="${0.35 + (index % 3) * 0.25}"/>`;
  });
  // A plain rectangular grid around the figure's centre line, from -126 to 126. Its corners lie
  // outside the blanket, so it depends on the clip path below to trim it, and on the surrounding
  // group for its colour.
  const diamonds = range(5).flatMap((row) =>
    range(7).map((column) => `<path d="M${-126 + column * 42} ${-150 + row * 38}l12 14-12 14-12-14z"/>`),
  );
  // The blanket's clip path is written outside the figure's group but in the figure's coordinates,
  // because a clip path is measured in the system of the element that uses it. The phone's glow is
  // painted twice: a wide one behind the figure and a faint one on the chest, before the arms and
  // the phone, so that these stay crisp. The flat roof comes after the towers and hides their
  // feet.
  return cover(
    '#060a2a #14205c #34408f #7a5aa8',
    `<g fill="#fff">${stars.join('')}</g>
    <circle cx="640" cy="170" r="210" fill="url(#glow)" opacity=".35"/><circle cx="640" cy="170" r="74" fill="#fff6da"/><g fill="#e9dcb4"><circle cx="616" cy="150" r="13"/><circle cx="660" cy="196" r="17"/><circle cx="666" cy="142" r="7"/></g>
    <path d="M0 640V520h80v-46h60v46h90v-70h76v70h120v-40h70v40h110v-30h640v190z" fill="#1b2766"/>${range(5).map(tower).join('')}
    <path d="M0 606h1200v144H0z" fill="#0a0f35"/><path d="M0 606h1200v12H0z" fill="#3c4a9a"/>
    <g transform="translate(40 606)"><path d="M0 0v-118q0-16 14-16h84q14 0 14 16V0z" fill="#111a4d"/><path d="M0-96h112M0-66h112M0-36h112" stroke="#2c3a86" stroke-width="5"/><path d="M36-134h40v-14H36z" fill="#111a4d"/></g>
    <g transform="translate(960 606)">${line('M0 0V-84M-44-70L44-98M-32-54L32-74M-20-38L20-50', 5, '#0a0f35')}</g>
    <defs><linearGradient id="lit" x2="0" y2="1">${stops('#6f3d2a #7d4630 #c58a68')}</linearGradient><radialGradient id="phone"><stop stop-color="#a5fff0" stop-opacity=".95"/><stop offset=".35" stop-color="#4fd6d2" stop-opacity=".5"/><stop offset="1" stop-color="#4fd6d2" stop-opacity="0"/></radialGradient>
    <clipPath id="blanket"><path d="M-150 78Q-140-118-58-158q58-26 116 0Q140-118 150 78z"/></clipPath></defs>
    <circle cx="372" cy="580" r="330" fill="url(#phone)" opacity=".8"/><g transform="translate(372 694) scale(1.26)"><g clip-path="url(#blanket)"><path d="M-160-190h320v280h-320z" fill="#d93c50"/><g fill="#ffb347">${diamonds.join('')}</g><path d="M-160-190h120q-70 120-50 280h-70z" opacity=".35"/><path d="M160-190H60q70 120 44 280h56z" opacity=".35"/></g>
      <path d="M-24-190h48v44q-24 22-48 0z" fill="#5b3020"/><circle cy="-256" r="74" fill="#120a1e"/><ellipse cy="-232" rx="46" ry="54" fill="url(#lit)"/>
      ${line('M-28-226q10 9 20 0M8-226q10 9 20 0', 4.5, INK)}<path d="M-15-206q15 9 30 0-4 15-15 15t-15-15z" fill="#fff"/>
      <circle cy="-96" r="120" fill="url(#phone)" opacity=".3"/>
      ${line('M-104 80Q-100-40-38-80M104 80Q100-40 38-80', 32, '#b02a44')}<rect x="-31" y="-142" width="62" height="100" rx="12" fill="#10162f"/><rect x="-31" y="-142" width="62" height="6" rx="3" fill="#c8fff6"/>${line('M-34-88h14M-34-74h14M34-88h-14M34-74h-14', 11, '#7d4630')}</g>
    <g transform="translate(690 606)" fill="#05081f"><path d="M-26 2q-8-50 14-66 4-8 2-20l12 8h12l12-8q4 22-4 32 14 22 6 54z"/>${line('M22-4q30 2 28-26', 8, '#05081f')}</g>`,
  );
}

/** A portrait studio. The customer has borrowed the radio. */
function studio(): Poster {
  // The printed pattern of the backdrop cloth, made larger than the cloth on the right and cut to
  // shape by its clip path.
  const leaves = range(9).flatMap((row) =>
    range(11).map((column) => {
      // Odd rows move half a column, 31 of 62, so the motifs are staggered like bricks. The last
      // one of an odd row is at 262 + 620 + 31 = 913, past the cloth's edge at 904.
      const x = 262 + column * 62 + (row % 2) * 31;
      const y = 84 + row * 56;
      // Two mirrored leaves grow from the same top point, and a berry hangs 40 below it, between
      // their tips.
      return `<path d="M${x} ${y}q22 8 22 30-22-8-22-30zM${x} ${y}q-22 8-22 30 22-8 22-30z"/><circle cx="${x}" cy="${y + 40}" r="4.500"/>`;
    }),
  );
  // A chequered floor: where row plus column is odd nothing is drawn and the pale floor shows
  // through. The tiles slant 14 to the left over their height of 42, and the next row starts 14
  // further left, so the edges continue: row 0 ends at x -44, y 634, exactly where row 1 begins.
  // The fourth row reaches 760 and is cut off by the view box.
  const tiles = range(4).flatMap((row) =>
    range(15).map((column) => ((row + column) % 2 ? '' : `<path d="M${column * 84 - 30 - row * 14} ${592 + row * 42}h84l-14 42h-84z"/>`)),
  );
  // The cloth is painted after the floor, so its sagging hem lies over the tiles. The customer's
  // sleeves and hands follow the radio, which makes him hold it instead of standing behind it. In
  // the same way the photographer's near arm comes after the camera. Both people have their own
  // origin at floor level, so they can be moved as a whole, with the stool or the tripod.
  return cover(
    '#0d3f3c #0f5c55',
    `<circle cx="190" cy="180" r="420" fill="url(#glow)" opacity=".4"/><path d="M0 592h1200v158H0z" fill="#f0d9ae"/><g fill="#93352b">${tiles.join('')}</g><path d="M0 592h1200v12H0z" opacity=".25"/>
    <path d="M220 52h700v14H220z" fill="#5b2c12"/><clipPath id="cloth"><path d="M236 62h668v560q-334 60-668 0z"/></clipPath><g clip-path="url(#cloth)"><path d="M236 62h668v620H236z" fill="#d98a1f"/><g fill="#7c2318">${leaves.join('')}</g><path d="M300 62q20 300 0 600h46q-20-300 0-600zM560 62q24 300 0 600h60q-24-300 0-600zM800 62q20 300 0 600h50q-20-300 0-600z" opacity=".12"/></g>
    <g transform="translate(520 640)"><ellipse cy="12" rx="170" ry="22" opacity=".3"/><path d="M-96-150h192v150h-26l-8-110h-124L-70 0h-26z" fill="#5b2c12"/>
      ${line('M-46-156Q-72-150-66-36M46-156Q78-150 70-36', 62, '#f7ecd6')}${line('M-46-156Q-72-150-66-20', 5, '#d9c6a2')}<path d="M-112 10q0-26 40-26h36v26zM112 10q0-26-40-26H38v26z" fill="#1c0f16"/><path d="M-84-14h30v8h-30zM84-14H54v8h30z" fill="#fff"/>
      <path d="M-104-150q-16-150 44-178h120q60 28 44 178-104 34-208 0z" fill="#f7ecd6"/><path d="M-26-328L0-214l26-114z" fill="#fff"/><path d="M-10-322h20l8 78-18 26-18-26z" fill="#b3182d"/><path d="M-60-328l34 0L0-206l-22 74zM60-328H26L0-206l22 74z" fill="#e7d6b4"/><path d="M-80-264h34v7h-34z" fill="#b3182d"/>
      <path d="M-22-372h44v48q-22 24-44 0z" fill="#4d2818"/><ellipse cy="-400" rx="47" ry="56" fill="#6b3a26"/><path d="M-82-428q82-30 164 0-82 22-164 0z" fill="#2a1a2e"/><path d="M-50-434q-2-62 50-62t50 62q-50-16-100 0z" fill="#3d2742"/><path d="M-50-442q50-18 100 0v12q-50-16-100 0z" fill="#ffb347"/>
      <g fill="#140a10"><rect x="-38" y="-414" width="33" height="24" rx="10"/><rect x="5" y="-414" width="33" height="24" rx="10"/></g>${line('M-44-408h88', 4, INK)}<path d="M-30-410l12 0-8 14zM13-410h12l-8 14z" fill="#fff" opacity=".45"/><path d="M-18-370q18 16 36 0-4 16-18 16t-18-16z" fill="#fff"/>
      <g transform="translate(34 -212) rotate(-4)"><rect width="136" height="92" rx="14" fill="#c81e3a"/><rect x="10" y="12" width="58" height="68" rx="8" fill="#7f1226"/><path d="M18 24h42M18 35h42M18 46h42M18 57h42M18 68h42" stroke="#ff9aa9" stroke-width="4" stroke-linecap="round"/><rect x="78" y="12" width="48" height="26" rx="5" fill="#fef3c7"/><path d="M100 15v20" stroke="#c81e3a" stroke-width="3"/><circle cx="91" cy="62" r="11" fill="#fcd34d"/><circle cx="116" cy="62" r="7" fill="#fcd34d"/>${line('M118 0L172-76', 4, '#e4e4e7')}</g>
      ${line('M88-300Q148-236 110-196', 44, '#f7ecd6')}${line('M108-196L84-190', 22, '#6b3a26')}${line('M-88-300Q-146-220-74-160', 44, '#efe0c2')}${line('M-74-160L-52-154', 22, '#6b3a26')}</g>
    <g transform="translate(960 660)"><ellipse cx="40" cy="20" rx="200" ry="20" opacity=".3"/>${line('M-50-250L-112 14M-30-250L-24 20M-10-250L70 14', 13, '#4a2410')}
      ${line('M116-170Q104-80 98-12M136-170Q166-80 171-12', 40, '#1b2f5c')}<path d="M70 18q0-20 30-20h22v20zM146 18q0-20 30-20h22v20z" fill="${INK}"/>
      <path d="M20-372q120-40 150 90 14 80-8 134H92q-14-90-72-110z" fill="#e8eef7"/><path d="M-26-400q96-34 150 40 20 70-16 122-46-30-134-26z" fill="#171120"/><path d="M4-394q70 0 96 62" stroke="#3b3048" stroke-width="6" fill="none" stroke-linecap="round"/>
      <path d="M-96-392h84v134h-84z" fill="#8a4b1f"/><path d="M-96-392h84v12h-84zM-96-270h84v12h-84z" fill="#c07a35"/><path d="M-136-366l40-12v106l-40-12z" fill="#2b1a16"/><path d="M-128-364v80M-118-367v86M-108-370v92" stroke="#6b4a3c" stroke-width="3"/><path d="M-152-372h18v94h-18z" fill="#8a4b1f"/><circle cx="-158" cy="-325" r="25" fill="#c9a15a"/><circle cx="-162" cy="-325" r="17" fill="#10182c"/><circle cx="-167" cy="-331" r="5" fill="#fff"/>
      ${line('M110-330Q60-280-8-300', 26, '#cfd9e8')}${line('M-8-300l-12-2', 18, '#4d2818')}</g>`,
  );
}

/** An open-air cinema with a hand-painted film. */
function cinema(): Poster {
  // The audience in silhouette, spaced 96 apart along the lower edge. The shapes have no fill and
  // take the dark colour of their group.
  const heads = range(13).map((index) => {
    const x = 30 + index * 96;
    // Makes the row uneven by up to 33 units: the first heads are at 640, 669 and 664.
    const y = 640 + ((index * 29) % 34);
    // Five hairstyles repeat while the size below repeats after three, so a pair of style and size
    // would come back only after fifteen heads, more than the thirteen drawn.
    const hair = [
      '<circle cy="-58" r="50"/>',
      '<path d="M-44-30q-14-92 44-92t44 92z"/>',
      '<path d="M-40-40q-4-64 40-64t40 64z"/><circle cx="-38" cy="-92" r="21"/><circle cx="38" cy="-92" r="21"/>',
      '<path d="M-44-36q-40-84 30-104 62-12 70 34 6 40-18 72z"/>',
      '<path d="M-40-40q-4-60 40-60t40 60z"/><path d="M-46-74q46-52 92 0z"/>',
    ][index % 5];
    // The shoulders reach 140 below the head's origin. Even the smallest scale, 0.92, at y 640
    // brings them to about 769, past the lower edge at 750, so no bust ends in mid-air.
    return `<g transform="translate(${x} ${y}) scale(${0.92 + (index % 3) * 0.08})"><path d="M-84 140q0-110 64-122h40q64 12 64 122z"/><path d="M-18-10h36v40h-36z"/><ellipse cy="-46" rx="36" ry="44"/>${hair}</g>`;
  });
  // The bulbs have to hang on the wire that the template draws from 0, 40 to 1200, 40 with its
  // control point at 600, 160.
  const bulbs = range(17).map((index) => {
    // Divides by 16, one less than the number of bulbs, so the first is at 0 and the last at 1, on
    // the two ends of the wire.
    const at = index / 16;
    // This is the wire's own curve worked out: 40 + 240 * at * (1 - at). Bulb 4 hangs at x 300, y
    // 85 and bulb 8 at the lowest point, x 600, y 100. A change to the wire's path needs the same
    // change here.
    return `<circle cx="${(at * 1200).toFixed(0)}" cy="${(40 + 150 * at * (1 - at) * 1.6).toFixed(0)}" r="7"/>`;
  });
  // A negative size mirrors the tree from left to right. The vertical scale takes the absolute
  // value, since the sign would otherwise turn the tree upside down as well.
  const palm = (x: number, size: number) =>
    `<g transform="translate(${x} 520) scale(${size} ${Math.abs(size)})" fill="#1a0a2c">${line('M0 20Q30-120 6-260', 17, '#1a0a2c')}<path d="M6-260q-60-60-124 6 74-26 124-6zM6-260q-90-10-104 72 44-56 104-72zM6-260q-20-84-96-84 66 26 96 84zM6-260q60-60 124 6-74-26-124-6zM6-260q90-10 104 72-44-56-104-72zM6-260q20-84 96-84-66 26-96 84z"/></g>`;
  const snake = 'M320 480Q360 300 470 376T650 404Q760 350 786 290T748 180';
  // Flames with tips of 70, 96 or 122. The same amount is added to the rise and to the last fall,
  // so the path returns to its base: for the first, -70 + 44 - 56 + 82 = 0. Change both together.
  // Their steps to the right, 14 + 24 + 10 + 20, add up to the spacing of 68, so the flames join
  // without gaps. The base at 470 is below the screen's edge at 456 and gets clipped.
  const flames = range(10).map(
    (index) =>
      `<path d="M${270 + index * 68} 470q-20-50 14-${70 + (index % 3) * 26} 0 30 24 44 22-26 10-56 52 60 20 ${82 + (index % 3) * 26}z"/>`,
  );
  // The twelve rays start 30 degrees apart and are 0.26 radians wide, about 15 degrees, so ray and
  // background take equal shares. Their length of 700 goes well past the screen's corners, and the
  // clip path trims them. The hero's arms come before the snake and his fingers after it, which
  // closes his grip around its body. The audience is last because it sits in front of everything.
  return cover(
    '#12082e #3a1360 #8a2568 #e0563f',
    `<path d="M0 500V380h90v-44h70v44h120V300h-20 700v80h90v-60h60v60h90v120z" fill="#2a0c45" opacity=".7"/>
    <path d="M0 40Q600 160 1200 40" stroke="#1a0a2c" stroke-width="3" fill="none"/><g fill="#ffd98a">${bulbs.join('')}</g>
    <circle cx="600" cy="290" r="520" fill="url(#glow)" opacity=".35"/>
    ${palm(120, 0.95)}${palm(1086, -1.1)}
    <path d="M600 1000L278 300h644z" fill="#fff3c9" opacity=".16"/><path d="M262 106h676v366H262z" fill="#1a0a2c"/><path d="M300 472v80M900 472v80" stroke="#1a0a2c" stroke-width="16"/><clipPath id="screen"><path d="M278 120h644v336H278z"/></clipPath>
    <g clip-path="url(#screen)"><path d="M278 120h644v336H278z" fill="#19a7a0"/><path d="${range(12)
      .map(
        (index) =>
          `M600 330L${(600 + 700 * Math.cos((index * Math.PI) / 6)).toFixed(0)} ${(330 + 700 * Math.sin((index * Math.PI) / 6)).toFixed(0)}L${(600 + 700 * Math.cos((index * Math.PI) / 6 + 0.26)).toFixed(0)} ${(330 + 700 * Math.sin((index * Math.PI) / 6 + 0.26)).toFixed(0)}z`,
      )
      .join('')}" fill="#ffd23f"/><g fill="#ff5a1f">${flames.join('')}</g>
      <path d="M470 470q-6-140 70-160h120q76 20 70 160z" fill="#7d4630"/><path d="M540 310q60 60 120 0l14 160H526z" fill="#fff"/><path d="M572 250h56v70q-28 26-56 0z" fill="#5b3020"/><ellipse cx="600" cy="216" rx="52" ry="60" fill="#7d4630"/><path d="M540 214q-20-90 60-90t60 90q-14-36-60-36t-60 36z" fill="${INK}"/>
      ${line('M562 200l26 8M638 200l-26 8', 8, INK)}<g fill="#fff"><ellipse cx="578" cy="220" rx="10" ry="7"/><ellipse cx="622" cy="220" rx="10" ry="7"/></g><circle cx="580" cy="220" r="5"/><circle cx="620" cy="220" r="5"/>${line('M574 244q26-12 52 0', 8, INK)}<path d="M580 254h40v10h-40z" fill="#fff"/>
      ${line('M494 352Q410 420 388 330L420 316', 42, '#7d4630')}${line('M706 352Q830 420 838 316L800 306', 42, '#7d4630')}
      ${line(snake, 46, '#14532d')}${line(snake, 34, '#35c759')}<path d="${snake}" stroke="#d9f99d" stroke-width="12" stroke-dasharray="4 26" stroke-linecap="round" fill="none"/>
      ${line('M402 322l40 16M412 300l40 12M770 296l44 14M764 318l42 12', 17, '#7d4630')}<path d="M700 176q6-44 54-36 38 10 30 46-12 30-46 26z" fill="#35c759" stroke="#14532d" stroke-width="6"/><circle cx="742" cy="162" r="8" fill="#fff"/><circle cx="740" cy="162" r="4"/>${line('M700 184l-30 8 -14-10M670 192l-12 12', 5, '#e11d48')}</g>
    <g fill="#150822">${heads.join('')}</g>`,
  );
}

/** A docker writes between two shifts, and his pipe smoke turns into film. */
function docker(): Poster {
  // The centre line of the film strip, which starts in the pipe smoke and leaves the picture at x
  // 1240. The template strokes it four times, from wide to narrow: a dark band of 62, pale dashes
  // of 50, a dark band of 34 and orange dashes of 30. What remains of the pale dashes is 8 at
  // either side, the perforation, and the orange ones are the frames.
  const film = 'M404 276C400 220 430 150 560 120S760 196 900 176S1080 60 1240 60';
  // Reflections under the sun, whose centre is at x 830. The first is 120 wide and starts at 770,
  // so it is centred there, and the others stray from it by their remainders. They are 13 apart
  // and the last ends at 452 + 169 + 5 = 626, just above the quay at 628.
  const glints = range(14).map(
    (index) =>
      `<rect x="${(830 - 60 - index * 6 + ((index * 37) % 50)).toFixed(0)}" y="${452 + index * 13}" width="${120 + ((index * 53) % 90)}" height="5" rx="2.500"/>`,
  );
  // Some pieces take the group's fill and the stroked ones its text colour through currentColor,
  // so the group around the cranes must set both to the same value. The feet stand on the
  // waterline at y 440 for any size.
  const crane = (x: number, size: number) =>
    `<g transform="translate(${x} 440) scale(${size})"><path d="M-34 0L-16-190h32L34 0H18L8-60H-8L-18 0z"/><path d="M-20-190h40v-40h-40z"/>${line('M-60-214L190-300M0-230L0-280L110-272M0-280L-60-214', 8, 'currentColor')}<path d="M186-300v120" stroke="currentColor" stroke-width="4"/><path d="M170-180h32v24h-32z"/></g>`;
  // The puffs of smoke are placed in picture coordinates, while the docker has his own origin at
  // 240, 700 and a scale of 1.3. His pipe bowl at 72, -306 therefore comes out at about 334, 302,
  // just below the first puff at 335, 288. Moving or resizing him means moving the smoke and the
  // start of the film too. The smoke is painted after the film and covers its blunt end.
  return cover(
    '#0e5a6b #2f9a94 #ffcf7a #ff9350',
    `<circle cx="830" cy="400" r="360" fill="url(#glow)"/><circle cx="830" cy="410" r="80" fill="#fffaf0"/>
    <g fill="#1b4a56" color="#1b4a56" opacity=".85">${crane(1010, 0.9)}${crane(620, 0.65)}<path d="M560 440h420l-40 0z"/></g>
    <path d="M0 440h1200v310H0z" fill="#146070"/><g fill="#ffe0a0" opacity=".8">${glints.join('')}</g>
    <g fill="#123c4a"><path d="M900 440h300v-40H930z"/><path d="M1010 400h120v-44h-120zM1060 356h34v-40h-34z"/></g>
    <path d="${film}" fill="none" stroke="#12262f" stroke-width="62"/><path d="${film}" fill="none" stroke="#fff4df" stroke-width="50" stroke-dasharray="9 11"/>${line(film, 34, '#12262f')}<path d="${film}" fill="none" stroke="#ffb347" stroke-width="30" stroke-dasharray="46 8"/>
    <path d="M0 628h1200v122H0z" fill="#3a1f1d"/><path d="M0 628h1200v14H0z" fill="#8a4a35"/><path d="M150 642L60 750M420 642L380 750M690 642l10 108M960 642l60 108" stroke="#24110f" stroke-width="5"/>
    <g fill="#fff4df"><circle cx="335" cy="288" r="8"/><circle cx="345" cy="268" r="13"/><circle cx="370" cy="262" r="20"/><circle cx="402" cy="276" r="25"/><circle cx="426" cy="290" r="15"/></g>
    <g transform="translate(240 700) scale(1.3)"><ellipse cx="40" cy="4" rx="170" ry="12" opacity=".35"/>
      <path d="M-92-122H46V0H-92z" fill="#b5702f"/><path d="M-92-122H46v14H-92zM-92-14H46V0H-92zM-92-122h14V0h-14zM32-122h14V0H32z" fill="#d99348"/><path d="M-78-108L32-14M-78-76h110M-78-44h110" stroke="#8a4f1c" stroke-width="5"/>
      ${line('M-10-136L72-128L67-22', 36, '#1f3552')}<path d="M48 2q-2-20 20-20h10q26 4 28 20z" fill="${INK}"/>${line('M-8-144L88-152L112-78', 36, '#2b4a70')}<path d="M94-62q0-22 18-24l12 4q22 8 22 20z" fill="${INK}"/>
      <path d="M-44-130q-12-116 34-140 40-10 50 24 10 60-10 122-40 14-74-6z" fill="#3b6ea5"/><path d="M-44-130q-12-116 34-140-16 80 0 148-18 2-34-8z" fill="#2b4a70"/>
      <g transform="translate(86 -178) rotate(-14)"><path d="M-36-8h72v10h-72z" fill="#c81e3a"/><path d="M-34-16q18-8 34 2 16-10 34-2v10h-68z" fill="#fff"/></g>
      ${line('M-2-244L28-178L72-194', 25, '#4a82bd')}${line('M70-194L80-198', 16, '#5b3020')}${line('M74-204L92-190', 4, '#ffcf4a')}
      <path d="M-16-292h30v32q-16 12-30 0z" fill="#4d2818"/><ellipse cx="6" cy="-318" rx="31" ry="36" fill="#5b3020"/><path d="M34-324q12 10 9 15-7 5-14 1z" fill="#5b3020"/><circle cx="-10" cy="-312" r="7" fill="#4d2818"/><path d="M-28-326q-8-44 34-44 34 0 34 36 12 2 26 10-40 4-60-8-20-2-34 6z" fill="#22304a"/>${line('M18-316q6 5 12 0', 4, INK)}
      ${line('M28-294l42 2', 5, '#2a1410')}<path d="M62-306h20l-2 20q-10 8-18 0z" fill="#7a3b1c"/><path d="M62-306h20v5H62z" fill="#ffb347"/></g>
    <g transform="translate(930 700)"><path d="M0-96h150V0H0z" fill="#8a4f2a"/><path d="M0-96h150v12H0zM0-12h150V0H0z" fill="#b5702f"/><path d="M0-48h150" stroke="#5e3218" stroke-width="5"/><path d="M60-190q60-14 120 0 14 50 0 94H60q-14-46 0-94z" fill="#e2c08a"/><path d="M92-192l-8-20h72l-8 20z" fill="#c99f61"/><path d="M180-84q50-12 92 4 12 40 0 80h-92z" fill="#d3ac70"/></g>
    <g transform="translate(770 640)" fill="#fff">${line('M-4 8v20M8 8v20', 4, '#ffb347')}<path d="M-50-6q36-32 66-22 6-22 24-18 10 4 8 16l-12 6q-6 36-40 36-26 0-46-18z"/><path d="M-52-6q30-16 58-8-14 20-58 8z" fill="#9fb4c0"/><path d="M46-40l18 6-18 5z" fill="#ffb347"/><circle cx="36" cy="-38" r="3" fill="${INK}"/></g>`,
  );
}

/**
 * Drawn in the speaker's view box, where the middle is x 100. It rises to about y -10, which stays
 * visible because that view box starts at -14.
 */
const GELE = `<path d="M34 66C10 30 40-8 84 2c20-22 76-14 84 18 14 18 6 38-8 46-34-18-86-20-126 0z" fill="#c81e5a"/>${line('M40 60C44 30 74 14 100 16M60 54C76 32 110 20 140 24M96 50C118 40 140 38 158 46', 5, '#ff8ab0')}<path d="M32 68q68-28 134 0" stroke="#ffcf4a" stroke-width="9" fill="none" stroke-linecap="round"/>`;
/**
 * The lenses run from 46 to 94 and from 106 to 154, mirrored around the middle at x 100, and the
 * bar across the top joins them.
 */
const SUNGLASSES = `<path d="M46 80h48q4 34-22 34T46 80zM106 80h48q0 34-26 34T106 80z" fill="${INK}"/>${line('M40 82h120', 7, INK)}<path d="M56 86h12l-8 16zM116 86h12l-8 16z" fill="#fff" opacity=".4"/>`;
/**
 * A fragment without a wrapper, like the two above, so it can be joined with another one by adding
 * the strings.
 */
const FILA = `<path d="M44 52C40 4 84-4 124 2c40 4 50 30 36 50-36-16-80-16-116 0z" fill="#14505c"/>${line('M52 38q50-24 104 0M62 22q40-18 88 0', 5, '#ffcf4a')}`;

/** A speaker of the journal's conversations. */
const speaker = (background: string, mood: Partial<Mood>): Poster => ({
  width: 132,
  height: 132,
  svg: `<svg xmlns="http://www.w3.org/2000/svg" viewBox="10 -14 180 180"><rect x="10" y="-14" width="180" height="180" fill="${background}"/>${wumble({ eyes: 'open', mouth: 'smile', arms: 'down', ...mood })}</svg>`,
});

/**
 * The scenes are called right here, once, when the module is first imported. A speaker only names
 * what differs from open eyes, a smile and lowered arms, because the given mood is spread over
 * those defaults: the general changes his eyes and keeps the smile, and the professor keeps the
 * whole face. Two things are worn at once by adding their strings, with the later one painted on
 * top. A new constant for a picture has to be declared above this record, or the import fails.
 */
export const JOURNAL_PICTURES: Posters = {
  'journal/collector.jpg': collector(),
  'journal/night-plan.jpg': nightPlan(),
  'journal/studio.jpg': studio(),
  'journal/cinema.jpg': cinema(),
  'journal/docker.jpg': docker(),
  'journal/wumble.jpg': speaker('#ffd98a', { eyes: 'bright', mouth: 'laugh' }),
  'journal/auntie-wumble.jpg': speaker('#0f766e', { eyes: 'aside', mouth: 'smirk', worn: GELE }),
  'journal/boss-wumble.jpg': speaker('#f4b544', { eyes: 'joy', mouth: 'smirk', worn: SUNGLASSES + FILA }),
  'journal/general-wumble.jpg': speaker('#c9b26a', { eyes: 'lazy', worn: CLOTHES.beret }),
  'journal/professor-wumble.jpg': speaker('#3557b0', { worn: CLOTHES.goggles }),
};
