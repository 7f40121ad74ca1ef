import {
  BoxGeometry,
  type BufferGeometry,
  ConeGeometry,
  CylinderGeometry,
  IcosahedronGeometry,
  type Material,
  Mesh,
  MeshBasicMaterial,
  MeshLambertMaterial,
} from 'three';

const CUBE = new BoxGeometry();
const ROUND = new IcosahedronGeometry(1, 1);
const CONE = new ConeGeometry(1, 1, 7);
const columns = new Map<string, BufferGeometry>();

function cached<Made>(make: (color: string) => Made): (color: string) => Made {
  const known = new Map<string, Made>();
  return (color) => {
    const made = known.get(color) ?? make(color);
    known.set(color, made);
    return made;
  };
}

/** One material per colour, so that everything in the same colour shares it. */
export const matte = cached((color) => new MeshLambertMaterial({ color, flatShading: true }));
/** Ignores the light: for lamps, lit windows and screens. */
export const glow = cached((color) => new MeshBasicMaterial({ color }));

/** A colour stands for a matte material. */
export type Paint = string | Material;

function place(geometry: BufferGeometry, paint: Paint, x: number, y: number, z: number): Mesh {
  const mesh = new Mesh(geometry, typeof paint === 'string' ? matte(paint) : paint);
  mesh.position.set(x, y, z);
  mesh.castShadow = true;
  return mesh;
}

/** A block that stands on `y`. */
export function box(paint: Paint, width: number, height: number, depth: number, x: number, y: number, z: number, turn = 0): Mesh {
  const mesh = place(CUBE, paint, x, y + height / 2, z);
  mesh.scale.set(width, height, depth);
  mesh.rotation.y = turn;
  return mesh;
}

/** A column that stands on `y`. `narrowing` is the top's radius as a fraction of the bottom's. */
export function column(paint: Paint, radius: number, height: number, x: number, y: number, z: number, narrowing = 1, sides = 8): Mesh {
  const key = `${narrowing} ${sides}`;
  const geometry = columns.get(key) ?? new CylinderGeometry(narrowing, 1, 1, sides);
  columns.set(key, geometry);
  const mesh = place(geometry, paint, x, y + height / 2, z);
  mesh.scale.set(radius, height, radius);
  return mesh;
}

/** A cone that stands on `y`. */
export function cone(paint: Paint, radius: number, height: number, x: number, y: number, z: number): Mesh {
  const mesh = place(CONE, paint, x, y + height / 2, z);
  mesh.scale.set(radius, height, radius);
  return mesh;
}

/** A ball, or an ellipsoid, around its centre. */
export function ball(paint: Paint, radius: number, x: number, y: number, z: number, flattening = 1): Mesh {
  const mesh = place(ROUND, paint, x, y, z);
  mesh.scale.set(radius, radius * flattening, radius);
  return mesh;
}
