/*
 * Builds the perk animations as plain Lottie objects, once, when the module loads. Each document
 * is a list of layers, and each layer joins shapes with the motions made by `cycle` and `pulse`.
 * All motions share one cycle length, so values are spread over the same frames however many there
 * are. Where a motion's first and last values match, it can repeat without a visible jump.
 */
import {
  AMBER,
  animation,
  cycle,
  ellipse,
  fill,
  layer,
  NEAR_BLACK,
  ORANGE,
  path,
  pulse,
  rectangle,
  SLATE,
  stroke,
  WHITE,
} from './lottieShapes.ts';

/**
 * The ring grows from 72 to 152 units across (90 and 190 percent of 80) while it fades out. It is
 * fully transparent at the end, which hides the jump back to the small size.
 */
const ripple = (name: string, width: number, opacity: number) =>
  layer(name, [ellipse(80), stroke(AMBER, width, opacity)], { scale: pulse(90, 190), opacity: cycle([100, 0]) });

/**
 * Start and end are the same angle, for example 72 and 432, so the turn repeats seamlessly. Linear
 * easing keeps the speed constant, where the smooth default would slow down at every restart.
 */
const fullTurn = (from = 0) => cycle([from, from + 360], 'linear');

// biome-ignore format: one vertex per pair
const TICK = path([[-16, 1], [-5, 12], [17, -11]], false);
// biome-ignore format: vertices, in-tangents and out-tangents
const HEART = path(
  [[0, -14], [35, -9], [0, 28], [-35, -9]],
  true,
  [[-8, -20], [0, -22], [14, -8], [0, 17]],
  [[8, -20], [0, 17], [-14, -8], [0, -22]],
);

/**
 * The six checkmark scales fall on frames 0, 12, 24, 36, 48 and 60. It overshoots to 125 percent
 * at frame 12, and the repeated 100 holds it still from frame 24 to 48.
 */
export const badgeLottie = animation('Kelumi Verified Badge', [
  layer('Checkmark', [TICK, stroke(WHITE, 6)], { scale: pulse(0, 125, 100, 100, 100, 110) }),
  layer('Badge Body', [ellipse(76), stroke(AMBER, 3), fill(ORANGE)], { scale: pulse(100, 112, 100), rotation: cycle([0, 90]) }),
  ripple('Pulse Glow Ring', 2, 80),
]);

/** Colour, and the two heights in percent that the bar moves between. */
const VOICE_BARS: [number[], number, number][] = [
  [AMBER, 40, 100],
  [WHITE, 130, 55],
  [AMBER, 70, 170],
  [ORANGE, 200, 90],
  [AMBER, 85, 160],
  [WHITE, 140, 50],
  [AMBER, 35, 90],
];

/**
 * Bars stand 20 units apart from x 40 to 160, which centres the seven on the canvas. Five heights
 * give two swings per cycle, and the width stays at 100 percent.
 */
export const voiceLottie = animation(
  'Kelumi Voice Waveform',
  VOICE_BARS.map(([colour, from, to], index) =>
    layer(`Bar ${index + 1}`, [rectangle(8, 48, 4), fill(colour)], {
      at: [40 + index * 20, 100],
      scale: cycle([from, to, from, to, from].map((height) => [100, height])),
    }),
  ),
);

/**
 * The rectangle's centre is 30 above the layer's origin, half its height, so its foot rests on the
 * origin and scaling moves just the top. Peaks rise by 28 percent per bar: the last one moves
 * between 83.4 and 139 percent.
 */
export const analyticsLottie = animation('Kelumi Analytics Trajectory', [
  ...[SLATE, SLATE, AMBER, ORANGE].map((colour, index) =>
    layer(`Analytics Bar ${index}`, [rectangle(18, 60, 4, [0, -30]), fill(colour, 90)], {
      at: [55 + index * 30, 130],
      scale: cycle([0.6, 1, 0.6].map((share) => [100, share * (55 + index * 28)])),
    }),
  ),
  layer('Trend Marker', [ellipse(14), fill(ORANGE)], { position: cycle([64, 30, 64].map((y) => [145, y])), scale: pulse(85, 120, 85) }),
]);

/**
 * Each dot is drawn 38 units from its layer's origin, so rotating the layer carries it around the
 * centre. Starting angles 72 degrees apart space the five evenly. The scale also stretches that
 * distance, so the orbit widens as the dots grow.
 */
export const communityLottie = animation('Kelumi Community Suite', [
  ...[ORANGE, AMBER, ORANGE, AMBER, ORANGE].map((colour, index) =>
    layer(`Orbiter ${index}`, [ellipse(18, [38, 0]), fill(colour)], { rotation: fullTurn(index * 72), scale: pulse(100, 135, 100) }),
  ),
  layer('Center Community Shield', [ellipse(36), fill(WHITE)], { scale: pulse(100, 125, 100) }),
]);

export const reactionLottie = animation('Kelumi Custom Reaction', [
  layer('Heart Core', [HEART, fill(ORANGE)], { scale: pulse(100, 135, 100, 125, 100) }),
  ripple('Impact Ripple', 3, 90),
]);

/**
 * The bell is drawn 20 units below its layer's origin and therefore swings like a pendulum, by
 * smaller angles each time until it rests at 0. The dot is a layer of its own and does not swing
 * along.
 */
export const notificationLottie = animation('Kelumi Reaction Notification', [
  layer('Alert Dot', [ellipse(18), stroke(WHITE, 2), fill(ORANGE)], { at: [130, 70], scale: pulse(100, 140, 100) }),
  layer('Bell Body', [ellipse(56, [0, 20]), fill(AMBER)], { rotation: cycle([0, 40, -32, 22, -12, 5, 0]) }),
]);

export const brandingLottie = animation('Kelumi Brand Identity', [
  layer('Palette Frame', [rectangle(70, 70, 16), stroke(ORANGE, 5), fill(NEAR_BLACK, 90)], {
    rotation: cycle([0, 45, 0]),
    scale: pulse(100, 125, 100),
  }),
]);

export const tipsLottie = animation('Kelumi Reader Tips', [
  layer('Coin', [ellipse(46), stroke(ORANGE, 4), fill(AMBER)], {
    rotation: fullTurn(),
    position: cycle([65, 125, 65].map((y) => [100, y])),
    scale: pulse(110, 125, 110),
  }),
]);
