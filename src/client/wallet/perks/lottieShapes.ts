// Builders for the small subset of the Lottie format that the perk animations use.

type Vector = number[];

const FRAMES = 60;
const CENTRE = [100, 100];

export const ORANGE = [1, 0.416, 0, 1];
export const AMBER = [1, 0.682, 0, 1];
export const WHITE = [1, 1, 1, 1];
export const SLATE = [0.32, 0.32, 0.36, 1];
export const NEAR_BLACK = [0.086, 0.086, 0.098, 1];

const still = (k: unknown) => ({ a: 0, k });

/** The player throws on keyframes without easing handles. */
const EASINGS = {
  smooth: { i: { x: 0.4, y: 1 }, o: { x: 0.6, y: 0 } },
  linear: { i: { x: 1, y: 1 }, o: { x: 0, y: 0 } },
};

/** Keyframes that spread the values evenly over one cycle. */
export const cycle = (values: (number | Vector)[], easing: keyof typeof EASINGS = 'smooth') => ({
  a: 1,
  k: values.map((value, index) => ({ t: (index * FRAMES) / (values.length - 1), s: [value].flat(), ...EASINGS[easing] })),
});

/** A cycle of uniform scales, in percent. */
export const pulse = (...percents: number[]) => cycle(percents.map((percent) => [percent, percent]));

export const ellipse = (size: number, centre = [0, 0]) => ({ ty: 'el', p: still(centre), s: still([size, size]) });

export const rectangle = (width: number, height: number, radius: number, centre = [0, 0]) => ({
  ty: 'rc',
  p: still(centre),
  s: still([width, height]),
  r: still(radius),
});

/** `i` and `o` are the tangents into and out of each vertex. */
export function path(v: Vector[], isClosed: boolean, i = v.map(() => [0, 0]), o = i) {
  return { ty: 'sh', ks: still({ i, o, v, c: isClosed }) };
}

export const fill = (colour: Vector, opacity = 100) => ({ ty: 'fl', c: still(colour), o: still(opacity) });

export const stroke = (colour: Vector, width: number, opacity = 100) => ({
  ty: 'st',
  c: still(colour),
  o: still(opacity),
  w: still(width),
  lc: 2,
  lj: 2,
});

const NEUTRAL = { o: still(100), r: still(0), p: still([0, 0]), a: still([0, 0]), s: still([100, 100]) };

interface Motion {
  /** A fixed position. Defaults to the centre of the canvas. */
  at?: Vector;
  position?: object;
  scale?: object;
  rotation?: object;
  opacity?: object;
}

export function layer(nm: string, shapes: object[], { at = CENTRE, position, scale, rotation, opacity }: Motion) {
  const ks = { ...NEUTRAL, p: position ?? still(at), s: scale ?? NEUTRAL.s, r: rotation ?? NEUTRAL.r, o: opacity ?? NEUTRAL.o };
  // The player skips a layer that has no in point, out point and start time.
  return { ddd: 0, ty: 4, nm, sr: 1, ip: 0, op: FRAMES, st: 0, ks, shapes: [{ ty: 'gr', it: [...shapes, { ty: 'tr', ...NEUTRAL }] }] };
}

/** A two-second animation on a canvas of 200 by 200. Layers are listed top-most first. */
export function animation(nm: string, layers: object[]) {
  const numbered = layers.map((entry, index) => ({ ...entry, ind: index + 1 }));
  return { v: '5.7.4', fr: 30, ip: 0, op: FRAMES, w: 200, h: 200, nm, ddd: 0, assets: [], layers: numbered };
}
