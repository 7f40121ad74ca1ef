import type { PressPoint } from './press.ts';

const MAX_ZOOM = 3.5;
const DOUBLE_TAP_ZOOM = 2.2;
/** A zoom below this snaps back to 1 on release. */
const SNAP_ZOOM = 1.08;

/** How a picture is enlarged and moved, in pixels. All points are relative to its centre. */
export interface ZoomView extends PressPoint {
  zoom: number;
}

export const UNZOOMED: ZoomView = { zoom: 1, x: 0, y: 0 };

/** Where the fingers are: the point between them and their distance, which is 1 for a single finger. */
export interface Grip extends PressPoint {
  spread: number;
}

export function gripOf([one, two]: PressPoint[]): Grip {
  if (!one) return { x: 0, y: 0, spread: 1 };
  if (!two) return { ...one, spread: 1 };
  return { x: (one.x + two.x) / 2, y: (one.y + two.y) / 2, spread: Math.max(1, Math.hypot(one.x - two.x, one.y - two.y)) };
}

interface Size {
  width: number;
  height: number;
}

/** What is enlarged: the picture's size without zoom, and the frame that it fits in. */
export interface Stage {
  picture: Size;
  frame: Size;
  /** Lets a panorama grow until it fills the frame, and a double tap do that at once. */
  fills?: boolean;
}

const fillZoom = ({ picture, frame, fills }: Stage): number =>
  fills && picture.width && picture.height ? Math.max(frame.width / picture.width, frame.height / picture.height) : 1;

const within = (value: number, limit: number) => Math.min(limit, Math.max(-limit, value));

/** Keeps what was under the fingers under them, and the picture from leaving its frame. */
export function moveGrip({ zoom: before, x, y }: ZoomView, from: Grip, to: Grip, stage: Stage): ZoomView {
  const { picture, frame } = stage;
  const zoom = Math.min(Math.max(MAX_ZOOM, fillZoom(stage)), Math.max(1, (before * to.spread) / from.spread));
  if (zoom === 1) return UNZOOMED;
  const growth = zoom / before;
  return {
    zoom,
    x: within(to.x - (from.x - x) * growth, Math.max(0, (picture.width * zoom - frame.width) / 2)),
    y: within(to.y - (from.y - y) * growth, Math.max(0, (picture.height * zoom - frame.height) / 2)),
  };
}

/** Zooms out, or in at a point. */
export function toggleZoom(view: ZoomView, at: PressPoint, stage: Stage): ZoomView {
  const spread = Math.max(DOUBLE_TAP_ZOOM, fillZoom(stage));
  return view.zoom > 1 ? UNZOOMED : moveGrip(view, { ...at, spread: 1 }, { ...at, spread }, stage);
}

export const settle = (view: ZoomView): ZoomView => (view.zoom < SNAP_ZOOM ? UNZOOMED : view);
