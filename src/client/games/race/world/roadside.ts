/*
 * Builds the things that stand beside or span the road, each as a new Model with y = 0 on the
 * ground. Parts are merged by material as they are added, so a finished piece can be placed into a
 * larger model at little cost in draw calls. Writing goes through addBoard(), which pairs the
 * shared lettering material with the square for one text. Signs meant for the traffic face -z,
 * which takes a half turn, as a board faces +z by itself.
 */
import { ROAD_WIDTH } from '../rules/run.ts';
import { boardFor, lettering } from './lettering.ts';
import { glassDark, glowCyan } from './materials.ts';
import { Model, type Triple } from './model.ts';

const HALF = Math.PI;
const QUARTER = Math.PI / 2;
/** Width of a text's board for each metre of its height. */
const BOARD_RATIO = 512 / 72;

/** A board with the text on one side, `height` metres high. Faces +z unless turned. */
export function addBoard(model: Model, text: string, height: number, at: Triple, turn: Triple = [0, 0, 0]): Model {
  // The width follows from the height, so letters keep their proportions: 0.36 high gives 2.56
  // wide, which just fits the 2.6 plate of a street sign.
  return model.add(lettering(), boardFor(text), { at, turn, size: [height * BOARD_RATIO, height, 1] });
}

export function buildStreetSign(street = 'ABUJA STR', avenue = '4TH AVE'): Model {
  const sign = new Model()
    .tube('#64748b', 0.07, 4.8, [0, 2.4, 0], { sides: 6 })
    .box('#065f46', [2.6, 0.42, 0.06], [0, 4.4, 0])
    .box('#065f46', [0.06, 0.42, 2.4], [0, 4.05, 0]);
  // The plate's surface is at 0.03 and the board at 0.035; in the same plane the two would
  // flicker. A board shows from one side only, so the avenue, which is seen from both, gets two.
  addBoard(sign, street, 0.36, [0, 4.4, -0.035], [0, HALF, 0]);
  addBoard(sign, avenue, 0.33, [0.035, 4.05, 0], [0, QUARTER, 0]);
  return addBoard(sign, avenue, 0.33, [-0.035, 4.05, 0], [0, -QUARTER, 0]);
}

export function buildFoodStall(): Model {
  const stall = new Model()
    .box('#78350f', [2.4, 0.75, 1.4], [0, 0.375, 0])
    .box('#a16207', [2.5, 0.06, 1.5], [0, 0.78, 0])
    .tube('#57534e', 0.05, 3, [0, 1.6, 0], { sides: 5 })
    .tube('#dc2626', 1.8, 0.75, [0, 3.1, 0], { sides: 10, taper: 0 })
    .tube('#fef3c7', 1.84, 0.12, [0, 2.7, 0], { sides: 10 });
  // Two heaps, each with two rows of three. Fruit 4 is in row 1, column 1, which puts the orange
  // one at x = -0.69 and z = -0.02.
  for (let fruit = 0; fruit < 6; fruit += 1) {
    const row = Math.floor(fruit / 3);
    stall
      .ball('#f97316', 0.14, [-0.95 + (fruit % 3) * 0.26, 0.93, -0.3 + row * 0.28])
      .ball('#dc2626', 0.14, [0.1 + (fruit % 3) * 0.26, 0.93, -0.3 + row * 0.28]);
  }
  for (let bottle = 0; bottle < 4; bottle += 1) {
    // The quarter turn lays the bottles down; at 0.88 with a radius of 0.07 they rest on the table
    // top at 0.81.
    stall.tube('#16a34a', 0.07, 0.4, [-0.7 + bottle * 0.34, 0.88, 0.45], { turn: [QUARTER, 0, 0], sides: 6 });
  }
  return stall;
}

export function buildPowerPole(): Model {
  // Distance to the second pole, which belongs to this same model at +x. The place of the first
  // pole therefore has to leave room for the second across the road.
  const span = 24.7;
  const pole = new Model()
    .tube('#71717a', 0.14, 9, [0, 4.5, 0], { sides: 6, taper: 0.7 })
    .box('#71717a', [1.8, 0.12, 0.14], [0, 8.4, 0])
    .tube('#52525b', 0.26, 0.7, [0.42, 7.5, 0], { sides: 8 })
    .tube('#71717a', 0.12, 8.7, [span, 4.35, 0], { sides: 6, taper: 0.7 });
  // The cable sags on its way to the pole across the road.
  for (let part = 0.5; part < 10; part += 1) {
    const x = (part * span) / 10;
    // The height is a parabola that meets both poles at 8.5 and drops to about 7.3 halfway. The
    // turn is its slope, 0.008 * (2x - span), used directly as an angle because it stays below
    // 0.18. The extra 0.03 of length closes the joints between the ten pieces.
    pole.box('#27272a', [span / 10 + 0.03, 0.035, 0.035], [x, 8.5 - 0.008 * x * (span - x), 0], [0, 0, 0.008 * (2 * x - span)]);
  }
  for (const side of [-0.8, 0.8]) pole.tube('#7f1d1d', 0.05, 0.22, [side, 8.55, 0], { sides: 5 });
  return pole;
}

const CAR_COLOURS = ['#15803d', '#1e3a8a', '#475569', '#b45309'];

export function buildParkedCar(colour: number): Model {
  // Expects a whole number from 0 up; after four the colours start again.
  const paint = CAR_COLOURS[colour % CAR_COLOURS.length] as string;
  const car = new Model()
    .box(paint, [1.6, 0.5, 3.6], [0, 0.55, 0])
    .box(paint, [1.4, 0.1, 1.7], [0, 1.28, -0.1])
    .box(glassDark, [1.36, 0.46, 1.8], [0, 1.02, -0.1]);
  for (const side of [-1, 1]) {
    // The quarter turn about z points the axle along x.
    for (const end of [-1, 1]) car.tube('#18181b', 0.3, 0.2, [side * 0.74, 0.3, end * 1.15], { turn: [0, 0, QUARTER], sides: 10 });
    car.box({ glow: '#ef4444' }, [0.3, 0.12, 0.04], [side * 0.55, 0.62, -1.81]);
  }
  return car;
}

export function buildPalm(lean = 0.08): Model {
  const palm = new Model();
  // Where the bending trunk ends. The sections move sideways with the square of their number, up
  // to lean * 19.8 for the last, so a change to that curve has to be matched here or the crown
  // comes off the trunk.
  const top: Triple = [lean * 26, 6.4, 0];
  for (let part = 0; part < 4; part += 1) {
    palm.tube('#8a6240', 0.24 - part * 0.025, 1.75, [lean * part * part * 2.2, 0.8 + part * 1.55, 0], {
      sides: 6,
      taper: 0.8,
      turn: [0, 0, -lean * part * 1.4],
    });
  }
  // Each leaf is modelled along +z, with an inner half that rises and an outer half that droops,
  // then turned about the trunk in steps of 45 degrees.
  for (let leaf = 0; leaf < 8; leaf += 1) {
    const frond = new Model()
      .box(leaf % 2 ? '#3f7d20' : '#2f6b1c', [0.42, 0.06, 1.5], [0, 0.14, 0.7], [-0.1, 0, 0])
      .box(leaf % 2 ? '#4d8f28' : '#3a7a22', [0.3, 0.05, 1.4], [0, -0.18, 1.95], [0.55, 0, 0]);
    palm.place(frond, top, [0, (leaf / 8) * Math.PI * 2, 0]);
  }
  return palm.ball('#92400e', 0.2, [top[0] + 0.2, 6.2, 0.1]).ball('#92400e', 0.2, [top[0] - 0.15, 6.2, -0.15]);
}

/** An umbrella over a phone-card or snack seller's table. */
export function buildUmbrella(color: string): Model {
  return new Model()
    .tube('#e7e5e4', 0.04, 2.5, [0, 1.25, 0], { sides: 5 })
    .tube(color, 1.35, 0.55, [0, 2.55, 0], { sides: 8, taper: 0 })
    .box('#a16207', [1.3, 0.08, 0.8], [0, 0.75, 0])
    .box('#fef3c7', [0.5, 0.3, 0.4], [-0.25, 0.95, 0])
    .box(color, [0.4, 0.22, 0.4], [0.35, 0.9, 0]);
}

/** A hoarding on two legs that faces the traffic. */
export function buildBillboard(text: string, color: string): Model {
  // The layers step towards -z: frame, coloured panel, then decoration and text at -0.19. The text
  // fills 6.49 to 7.41, below the decoration.
  const board = new Model()
    .box('#52525b', [0.22, 7, 0.22], [-2.4, 3.5, 0])
    .box('#52525b', [0.22, 7, 0.22], [2.4, 3.5, 0])
    .box('#27272a', [7.4, 3.5, 0.25], [0, 7.6, 0])
    .box(color, [7, 3.1, 0.06], [0, 7.6, -0.14])
    .tube('#fde68a', 0.62, 0.05, [2.4, 8.4, -0.19], { turn: [QUARTER, 0, 0], sides: 16 })
    .box('#fef3c7', [2.6, 0.18, 0.05], [-1.8, 8.6, -0.19])
    .box('#fef3c7', [3.4, 0.18, 0.05], [-1.4, 8.2, -0.19]);
  return addBoard(board, text, 0.92, [0, 6.95, -0.19], [0, HALF, 0]);
}

const FLAGS = ['#f43f5e', '#facc15', '#22c55e', '#f8fafc', '#38bdf8', '#f97316'];

/** Party flags across the road. */
export function buildBunting(): Model {
  const bunting = new Model();
  const reach = ROAD_WIDTH / 2 + 3;
  // 6.6 above the middle of the road and 8.1 at the poles.
  const height = (x: number) => 6.6 + 1.5 * (x / reach) ** 2;
  for (const side of [-1, 1]) bunting.tube('#a8a29e', 0.07, 8.2, [side * reach, 4.1, 0], { sides: 5 });
  // The count is fixed at one flag per metre: 22 metres reach from pole to pole over a road 16
  // wide. Another width needs another count.
  for (let flag = 0; flag < 22; flag += 1) {
    const x = -reach + 0.5 + flag;
    // Angle of the cord, from the derivative of height(), 3x / reach². Each piece of cord is
    // tilted by it to meet the next.
    const slope = Math.atan((3 * x) / reach ** 2);
    bunting
      .box('#57534e', [1.02, 0.03, 0.03], [x, height(x), 0], [0, 0, slope])
      .tube({ glow: FLAGS[flag % FLAGS.length] as string }, 0.34, 0.66, [x, height(x) - 0.34, 0], {
        turn: [HALF, 0, 0],
        sides: 3,
        taper: 0,
      });
  }
  return bunting;
}

/** A footbridge with a banner, high enough for a hopping danfo. */
export function buildFootbridge(text: string): Model {
  const reach = ROAD_WIDTH / 2 + 2.6;
  const bridge = new Model()
    .box('#a8a29e', [reach * 2 + 2, 0.5, 2.6], [0, 7, 0])
    .box('#0f766e', [reach * 2 + 2, 0.9, 0.1], [0, 7.7, -1.25])
    .box('#0f766e', [reach * 2 + 2, 0.9, 0.1], [0, 7.7, 1.25])
    .box('#fef3c7', [9.6, 1.5, 0.08], [0, 7.4, -1.36]);
  for (const side of [-1, 1]) {
    bridge.box('#78716c', [1, 7, 1.6], [side * reach, 3.5, 0]).box('#facc15', [1.04, 0.5, 1.64], [side * reach, 1.2, 0]);
    for (let step = 0; step < 7; step += 1) {
      // The stairs climb towards the deck: step 0 is at height 0.9 and z = 8.65, step 6 at 6.6 and
      // z = 2.95.
      bridge.box('#a8a29e', [1.5, 0.25, 1.1], [side * (reach + 1), 0.9 + step * 0.95, 2 + (7 - step) * 0.95]);
    }
  }
  return addBoard(bridge, text, 1.2, [0, 7.4, -1.42], [0, HALF, 0]);
}

export function buildSanctuaryGantry(roadWidth = ROAD_WIDTH): Model {
  const gantry = new Model()
    .box('#111827', [roadWidth + 6, 1.4, 1.6], [0, 6, 0])
    .box({ glow: '#06b6d4' }, [roadWidth + 6, 0.1, 1.64], [0, 5.25, 0])
    .box({ glow: '#06b6d4' }, [roadWidth + 6, 0.1, 1.64], [0, 6.75, 0])
    .tube({ glow: '#06b6d4' }, 0.55, 0.5, [0, 7.2, 0], { sides: 10, taper: 0.6 });
  // The beams are 70 high around 41, so they start at 6, on top of the posts.
  for (const side of [-1, 1]) {
    gantry
      .box('#111827', [0.9, 6, 1.2], [side * (roadWidth / 2 + 1.8), 3, 0])
      .box({ glow: '#06b6d4' }, [0.12, 5, 0.08], [side * (roadWidth / 2 + 1.8), 2.9, -0.62])
      // A beam of light that shows from afar where the road ends.
      .tube(glowCyan, 1, 70, [side * (roadWidth / 2 + 1.8), 41, 0], { taper: 0.3 });
  }
  return addBoard(gantry, 'SANCTUARY', 1.2, [0, 6, -0.82], [0, HALF, 0]);
}
