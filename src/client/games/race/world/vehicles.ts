/*
 * Builds the race's vehicles, and the view from the driver's seat, out of boxes, tubes, balls,
 * panes and extruded side views. In all of them x runs across, y up, and +z points forward, so
 * lights and flames at the back have negative z. buildPlayerVehicle picks a model by chassis and
 * sees that it carries the slogan: the danfo places its own, the other two get it added last.
 * Parts that keep a name, such as the flames, the conductor's arm and the steering wheel, go in
 * through attach. Module-level materials and geometries are handed to every model that uses them.
 */
import { ExtrudeGeometry, type Material, MeshStandardMaterial, Shape, TorusGeometry } from 'three';
import type { Chassis } from '../rules/run.ts';
import { boardFor, lettering } from './lettering.ts';
import {
  bodyGolden,
  bodyMidnight,
  bodyNeonRed,
  bodyYellow,
  chromeMetal,
  flameInner,
  flameOuter,
  glassDark,
  glowCyan,
  trimDark,
} from './materials.ts';
import { Model, type Placement } from './model.ts';

/**
 * These are the keys of SKINS, whose Record type makes a new name fail to compile until it has
 * materials there.
 */
export type VehicleSkin = 'classic_yellow' | 'midnight_cyber' | 'agbero_neon_red' | 'golden_future';

interface SkinMaterials {
  body: Material;
  trim: Material;
}

/**
 * Created once and passed to each model that uses it, so changing its colour for one vehicle could
 * recolour others.
 */
const cyanTrim = new MeshStandardMaterial({ color: '#06b6d4', roughness: 0.2, metalness: 0.9 });
const turbineYellow = new MeshStandardMaterial({ color: '#f5b700', roughness: 0.3, metalness: 0.4 });

const SKINS: Record<VehicleSkin, SkinMaterials> = {
  classic_yellow: { body: bodyYellow, trim: trimDark },
  midnight_cyber: { body: bodyMidnight, trim: cyanTrim },
  agbero_neon_red: { body: bodyNeonRed, trim: trimDark },
  golden_future: { body: bodyGolden, trim: trimDark },
};

const QUARTER = Math.PI / 2;
const SKIN = '#5b3020';
/**
 * Has radius 1 and lies in the xy-plane, so the x and y of `size` set the radius in the model, as
 * 0.23 does for the steering wheel. To lie flat it needs a quarter turn about x.
 */
const RING = new TorusGeometry(1, 0.12, 6, 14);

/** Extrudes a side view, given as points (z, y), to a body of the given width along x. */
function bodyShell(width: number, outline: [z: number, y: number][]): ExtrudeGeometry {
  // The bevel is taken out of the body, not added to it: the depth is shorter by one bevel at each
  // end, and the negative offset cancels what bevelSize adds. The given points and width are
  // therefore the true outer limits.
  const bevel = 0.07;
  const shape = new Shape();
  // The shape is drawn in x and y, then turned so that its x becomes z.
  for (const [index, [z, y]] of outline.entries()) index === 0 ? shape.moveTo(-z, y) : shape.lineTo(-z, y);
  const geometry = new ExtrudeGeometry(shape, {
    depth: width - 2 * bevel,
    bevelThickness: bevel,
    bevelSize: bevel,
    bevelOffset: -bevel,
    bevelSegments: 2,
  });
  // Centres the body before turning it. For width 1.92 the depth is 1.78, the solid spans -0.07 to
  // 1.85, and the shift of -0.89 brings it to -0.96 to 0.96. The quarter turn then maps x to -z,
  // which undoes the minus sign given to the points.
  return geometry.translate(0, 0, bevel - width / 2).rotateY(QUARTER) as ExtrudeGeometry;
}

/**
 * Details are placed against its back at z -2.2 and its sides at x -0.96 and 0.96. They stand
 * slightly outside, because surfaces in the same plane would flicker.
 */
const DANFO_SHELL = bodyShell(1.92, [
  [-2.2, 0.22],
  [2.12, 0.22],
  [2.2, 0.42],
  [2.16, 0.78],
  [1.62, 1.42],
  [1.42, 1.5],
  [-2.08, 1.5],
  [-2.2, 1.36],
]);

/** What the vehicles have in place of wheels. */
function buildHoverPod(radius = 0.38, length = 0.55): Model {
  return new Model()
    .tube(chromeMetal, radius, length, [0, 0, 0], { turn: [QUARTER, 0, 0], sides: 10, taper: 0.85 })
    .add(glowCyan, RING, { at: [0, -0.15, 0], turn: [QUARTER, 0, 0], size: [radius * 0.75, radius * 0.75, 0.5] })
    .tube(glowCyan, radius * 0.9, 0.02, [0, -0.18, 0], { sides: 12 });
}

/**
 * A flame of length 1.2 covers z 0 to -1.2, so scaling it along z moves the tip alone.
 */
function flame(material: Material, radius: number, length: number): Model {
  // Its base stays at the nozzle when it is stretched.
  return new Model().tube(material, radius, length, [0, 0, -length / 2], { turn: [-QUARTER, 0, 0], taper: 0 });
}

/**
 * Both flames start at z -1, just inside the nozzle, which ends at -1.03. The inner one is thinner
 * and shorter, so the outer one surrounds it.
 */
function buildThruster(): Model {
  return new Model()
    .tube(turbineYellow, 0.42, 1.6, [0, 0, 0], { turn: [QUARTER, 0, 0], sides: 12, taper: 0.9 })
    .add(chromeMetal, RING, { at: [0, 0, 0.8], size: [0.36, 0.36, 0.6] })
    .tube(trimDark, 0.33, 0.04, [0, 0, 0.81], { turn: [QUARTER, 0, 0], sides: 12 })
    .tube(chromeMetal, 0.36, 0.26, [0, 0, -0.9], { turn: [QUARTER, 0, 0], sides: 12, taper: 1.12 })
    .attach('thruster_flame_outer', flame(flameOuter, 0.35, 1.2), [0, 0, -1])
    .attach('thruster_flame_inner', flame(flameInner, 0.2, 0.9), [0, 0, -1]);
}

/** Hangs out of the danfo's door and calls for passengers. */
function buildConductor(): Model {
  // The arm starts at its own origin and points up, so turning the attached part swings it about
  // the shoulder. At -60 degrees the hand, 0.54 along the arm, ends up about 0.47 outward and 0.27
  // above the shoulder.
  const arm = new Model().tube(SKIN, 0.055, 0.52, [0, 0.26, 0], { sides: 6 }).ball(SKIN, 0.08, [0, 0.54, 0]);
  return new Model()
    .box('#1e3a8a', [0.26, 0.46, 0.22], [0, -0.12, 0])
    .box('#10b981', [0.36, 0.46, 0.25], [0, 0.32, 0])
    .ball(SKIN, 0.15, [0, 0.7, 0])
    .tube('#ef4444', 0.16, 0.1, [0, 0.82, 0], { sides: 8, taper: 0.85 })
    .box('#ef4444', [0.2, 0.03, 0.16], [0, 0.79, 0.18])
    .tube(SKIN, 0.05, 0.4, [-0.24, 0.42, 0], { turn: [0, 0, 0.9], sides: 6 })
    .attach('conductor_arm', arm, [0.18, 0.48, 0], [0, 0, -Math.PI / 3]);
}

/**
 * The tape is modelled as boxes slightly larger than the bale: 1.3 wide around 1.25, so that it
 * shows by 0.025 on either side.
 */
function addCargo(danfo: Model): void {
  // A bale in tarpaulin under crossed tape, and what else found room.
  danfo
    .box('#7c4a21', [1.25, 0.42, 1.3], [-0.06, 1.84, -0.95])
    .box('#93602f', [1.05, 0.12, 1.1], [-0.06, 2.09, -0.95])
    .box('#fde68a', [1.3, 0.46, 0.09], [-0.06, 1.86, -0.68])
    .box('#fde68a', [1.3, 0.46, 0.09], [-0.06, 1.86, -1.22])
    .box('#fde68a', [0.09, 0.47, 1.34], [-0.06, 1.86, -0.95])
    .tube('#0f766e', 0.15, 1.3, [-0.1, 1.78, 0.1], { turn: [0, 0, QUARTER], sides: 8 })
    .tube('#be123c', 0.13, 1.2, [-0.05, 1.76, 0.42], { turn: [0, 0, QUARTER], sides: 8 })
    .box('#facc15', [0.3, 0.4, 0.22], [0.5, 1.83, 0.78], [0, 0.3, 0])
    .tube('#1d4ed8', 0.2, 0.3, [-0.45, 1.77, 0.82], { sides: 9, taper: 0.85 });
}

function addDanfoDetails(danfo: Model, slogan: string): void {
  // One colour for each row of seats below. The cast at the lookup hides a missing entry from the
  // compiler, so a fourth row needs a fourth colour.
  const passengers = ['#b45309', '#7c3aed', '#0f766e'];
  for (const side of [-1, 1]) {
    for (const [index, z] of [-1.55, -0.75, 0.05].entries()) {
      // The window is 0.03 thick and centred at 0.955, so it reaches x 0.97, just past the shell's
      // 0.96.
      danfo.box(glassDark, [0.03, 0.44, 0.66], [side * 0.955, 1.14, z]).ball(SKIN, 0.13, [side * 0.8, 1.08, z]);
      danfo.box(passengers[index] as string, [0.2, 0.2, 0.34], [side * 0.8, 0.86, z]);
    }
    danfo
      .pane({ glow: '#ff2d2d' }, 0.2, 0.3, [side * 0.74, 0.62, -2.215], [0, Math.PI, 0])
      .pane({ glow: '#ffb020' }, 0.2, 0.1, [side * 0.74, 0.84, -2.215], [0, Math.PI, 0])
      .tube({ glow: '#fff3c4' }, 0.15, 0.05, [side * 0.68, 0.6, 2.2], { turn: [QUARTER, 0, 0], sides: 12 })
      .box(chromeMetal, [0.06, 0.06, 2.5], [side * 0.78, 1.62, -0.55]);
  }
  // The slogan faces backward and lies at z -2.235, behind the tail lights' plane at -2.215, so
  // that the two never share a surface.
  danfo
    .add(lettering(), boardFor(slogan), { at: [0, 0.4, -2.235], turn: [0, Math.PI, 0], size: [1.2, 0.2, 1] })
    .box(chromeMetal, [1.9, 0.1, 0.12], [0, 0.2, -2.24])
    .tube(trimDark, 0.012, 1.1, [0.82, 2, 1.1], { turn: [-0.25, 0, 0], sides: 4 });
}

/** The hover minibus. The player looks at its back for the whole race, so most of the detail is there. */
export function buildHoverDanfo(skin: VehicleSkin = 'classic_yellow', hasConductor = true, slogan = 'E GO PASS THEM'): Model {
  // The fallback catches a skin name that gets past the types at run time.
  const { body, trim } = SKINS[skin] ?? SKINS.classic_yellow;
  const danfo = new Model()
    .add(body, DANFO_SHELL)
    .box(trim, [1.95, 0.09, 4.3], [0, 0.72, -0.02])
    .box(trim, [1.95, 0.05, 4.34], [0, 0.58, -0.02])
    .pane(glassDark, 1.5, 0.42, [0, 1.14, -2.215], [0, Math.PI, 0])
    .pane(glassDark, 1.62, 0.72, [0, 1.13, 1.92], [-0.7, 0, 0])
    .box(trim, [1.7, 0.07, 0.08], [0, 1.66, -1.75])
    .box('#111113', [0.62, 0.17, 0.03], [0, 0.2, -2.31])
    .pane(glowCyan, 1.6, 3.6, [0, 0.12, 0], [QUARTER, 0, 0]);
  for (const side of [-1, 1]) {
    // The sign of the turn follows the side, so both fins lean outward at the top.
    danfo.box(chromeMetal, [0.06, 0.62, 0.9], [side * 0.98, 1.62, -1.72], [0, 0, side * -0.26]);
    danfo.place(buildHoverPod(0.32, 0.6), [side * 0.95, 0.1, 1.3]).place(buildHoverPod(0.32, 0.6), [side * 0.95, 0.1, -1.3]);
  }
  addDanfoDetails(danfo, slogan);
  addCargo(danfo);
  // The conductor stands at x 1, just outside the shell. Without one, the model has no part named
  // `conductor`, so code that animates it must allow for that.
  if (hasConductor) danfo.attach('conductor', buildConductor(), [1, 0.58, 0.1], [0, Math.PI / 12, 0]);
  // Both jets have the same name, and each holds its own pair of flames, so a lookup by name has
  // to expect two.
  return danfo.attach('thruster', buildThruster(), [1.18, 0.72, -1.25]).attach('thruster', buildThruster(), [-1.18, 0.72, -1.25]);
}

/** The hover tricycle. */
export function buildHoverKeke(): Model {
  const keke = new Model()
    .box(bodyYellow, [1.25, 0.48, 2.1], [0, 0.42, 0])
    .box(trimDark, [1.15, 0.86, 1.25], [0, 1.05, -0.25])
    .box(bodyYellow, [1.28, 0.1, 1.55], [0, 1.52, -0.15])
    .box(bodyYellow, [0.7, 0.42, 0.5], [0, 0.72, 0.85], [0.35, 0, 0])
    .pane(glassDark, 1.05, 0.62, [0, 1.12, 0.42], [-0.16, 0, 0])
    .pane({ glow: '#ff2d2d' }, 0.16, 0.12, [0.5, 0.5, -1.06], [0, Math.PI, 0])
    .pane({ glow: '#ff2d2d' }, 0.16, 0.12, [-0.5, 0.5, -1.06], [0, Math.PI, 0])
    .pane('#fef3c7', 1.06, 0.22, [0, 1.1, -0.885], [0, Math.PI, 0])
    .tube({ glow: '#fff3c4' }, 0.12, 0.05, [0, 0.62, 1.1], { turn: [QUARTER, 0, 0], sides: 10 })
    .tube(chromeMetal, 0.24, 0.3, [0, 0.4, -1.12], { turn: [QUARTER, 0, 0], sides: 10 })
    .place(buildHoverPod(0.26, 0.45), [0, 0.1, 0.85]);
  // The two rear pods complete a triangle with the single one placed at the front.
  for (const side of [-1, 1]) keke.place(buildHoverPod(0.26, 0.45), [side * 0.62, 0.1, -0.65]);
  // There is no inner flame here, unlike on the other vehicles.
  return keke.attach('thruster_flame_outer', flame(flameOuter, 0.2, 0.8), [0, 0.4, -1.26]);
}

function buildGetawaySpeeder(skin: VehicleSkin = 'classic_yellow'): Model {
  const { body } = SKINS[skin] ?? SKINS.classic_yellow;
  // The narrower cabin starts below the hull's deck, which leaves no gap between them: at z -1.25
  // the deck is at about 0.69 and the cabin begins at 0.6.
  const speeder = new Model()
    .add(
      body,
      bodyShell(1.7, [
        [-1.9, 0.3],
        [1.7, 0.22],
        [1.9, 0.34],
        [1.5, 0.52],
        [-1.8, 0.72],
        [-1.9, 0.6],
      ]),
    )
    .add(
      body,
      bodyShell(1.2, [
        [-1.25, 0.6],
        [0.8, 0.56],
        [0.15, 1],
        [-0.75, 1.02],
      ]),
    )
    .pane(glassDark, 1.02, 0.66, [0, 0.82, 0.55], [-0.96, 0, 0])
    .pane(glassDark, 0.95, 0.46, [0, 0.85, -1.02], [0.87, Math.PI, 0])
    .box(trimDark, [1.5, 0.16, 0.04], [0, 0.5, -1.91])
    .pane({ glow: '#ff2d2d' }, 1.4, 0.05, [0, 0.62, -1.915], [0, Math.PI, 0]);
  // The flames hang directly on the speeder, one pair behind each exhaust, without a `thruster`
  // part around them.
  for (const side of [-1, 1]) {
    speeder
      .box(chromeMetal, [0.05, 0.5, 0.7], [side * 0.78, 0.95, -1.5], [0.2, 0, side * -0.26])
      .tube(chromeMetal, 0.22, 0.34, [side * 0.35, 0.42, -1.98], { turn: [QUARTER, 0, 0], sides: 10, taper: 0.8 })
      .place(buildHoverPod(0.28, 0.5), [side * 0.85, 0.1, 1.2])
      .place(buildHoverPod(0.28, 0.5), [side * 0.85, 0.1, -1.2])
      .attach('thruster_flame_outer', flame(flameOuter, 0.17, 1), [side * 0.35, 0.42, -2.14])
      .attach('thruster_flame_inner', flame(flameInner, 0.1, 0.7), [side * 0.35, 0.42, -2.14]);
  }
  return speeder;
}

const TASSELS = ['#dc2626', '#facc15', '#16a34a'];

/** What the driver sees of the vehicle. The part named `wheel` turns. */
export function buildCockpit(): Model {
  const wheel = new Model()
    .add(trimDark, RING, { size: [0.23, 0.23, 0.2] })
    .box(trimDark, [0.42, 0.05, 0.03], [0, 0, 0])
    .tube(trimDark, 0.035, 0.03, [0, 0, -0.02], { turn: [QUARTER, 0, 0] });
  const cockpit = new Model()
    .box('#3b2a20', [2.6, 0.4, 0.7], [0, 0.6, 1.5])
    .box('#f5b700', [2.6, 0.05, 0.24], [0, 0.82, 1.74])
    .box('#27211c', [3, 1.6, 0.1], [0, 2.82, 1.35])
    .box('#dc2626', [0.2, 0.12, 0.16], [-0.62, 0.9, 1.5], [0, 0.3, 0])
    .ball('#fef3c7', 0.07, [0.56, 0.92, 1.5])
    .tube('#16a34a', 0.06, 0.14, [0.56, 0.88, 1.5], { sides: 6 });
  for (const side of [-1, 1]) cockpit.box('#27211c', [0.12, 1.7, 0.12], [side * 1.18, 1.5, 1.4], [0, 0, side * 0.1]);
  // Seventeen places, 0.13 apart, are centred on place 8. Skipping places 4 to 12 keeps the middle
  // of the view open and leaves four tassels on each side, from x 0.65 to 1.04. The half turn
  // makes the cones point down.
  for (let place = 0; place < 17; place += 1) {
    const color = TASSELS[place % TASSELS.length] as string;
    if (Math.abs(place - 8) > 4)
      cockpit.tube(color, 0.05, 0.14, [(place - 8) * 0.13, 1.96, 1.34], { turn: [Math.PI, 0, 0], sides: 4, taper: 0 });
  }
  // The wheel is built around its own origin, so it turns about its hub. The 0.5 tilts it on its
  // column.
  return cockpit.attach('wheel', wheel, [0, 0.86, 1.06], [0.5, 0, 0]);
}

export function buildPlayerVehicle(chassis: Chassis, slogan: string): Model {
  // Returns early because the danfo's details already include the slogan; the code below would add
  // a second one.
  if (chassis === 'hover_danfo') return buildHoverDanfo('classic_yellow', true, slogan);
  const isKeke = chassis === 'hover_keke';
  // Any chassis other than the danfo and the keke gets the speeder. The keke's slogan goes 0.015
  // behind its pale rear panel, which is at z -0.885.
  const placement: Placement = isKeke
    ? { at: [0, 1.1, -0.9], turn: [0, Math.PI, 0], size: [1, 0.15, 1] }
    : // Leaning on the rear deck, above the jets.
      { at: [0, 0.8, -1.72], turn: [0.6, Math.PI, 0], size: [1.2, 0.18, 1] };
  return (isKeke ? buildHoverKeke() : buildGetawaySpeeder('classic_yellow')).add(lettering(), boardFor(slogan), placement);
}
