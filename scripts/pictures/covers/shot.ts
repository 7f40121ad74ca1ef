/*
 * Defines the data that a scene builder hands to the renderer, with the small helpers and colours
 * the builders share.
 */
import type { Object3D } from 'three';

export type Place = readonly [x: number, y: number, z: number];

export interface Shot {
  models: readonly Object3D[];
  /** From the zenith to the horizon. */
  sky: readonly string[];
  /**
   * Distances from the camera at which the fog starts and becomes complete.
   */
  fog: readonly [near: number, far: number];
  sun: { from: Place; color: string; strength: number };
  /** The light from above and from below. */
  ambient: readonly [string, string, number];
  lamps?: readonly { at: Place; color: string; strength: number }[];
  camera: { at: Place; to: Place; angle: number };
}

export const INK = '#17121d';
export const range = (count: number) => Array.from({ length: count }, (_, index) => index);

/**
 * Changes the given model and returns the same object, so calls can be nested in lists. Leaving
 * out `turn` resets the y rotation to 0.
 */
export function at(model: Object3D, x: number, y: number, z: number, turn = 0): Object3D {
  model.position.set(x, y, z);
  model.rotation.y = turn;
  return model;
}

export const SKINS = ['#7a4a32', '#9a6242', '#87543a'];
