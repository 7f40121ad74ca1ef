import type { Group } from 'three';
import type { Model } from './model.ts';

const originals = new Map<string, Group>();

/** Builds the model once for the life of the page. All copies, in all worlds, share its geometries. */
export function copyOf(key: string, build: () => Model): Group {
  const original = originals.get(key) ?? build().toGroup();
  originals.set(key, original);
  return original.clone();
}
