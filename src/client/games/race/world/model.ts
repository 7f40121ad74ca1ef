import {
  BoxGeometry,
  BufferAttribute,
  BufferGeometry,
  Color,
  ConeGeometry,
  CylinderGeometry,
  Euler,
  Group,
  type Material,
  Matrix3,
  Matrix4,
  Mesh,
  PlaneGeometry,
  Quaternion,
  SphereGeometry,
  Vector3,
} from 'three';
import { glowing, matte } from './materials.ts';

export type Triple = [x: number, y: number, z: number];

/** A colour stands for the material that all plain parts share. `glow` ignores the light. */
export type Paint = Material | string | { glow: string } | { material: Material; color: string };

export interface Placement {
  at?: Triple;
  /** Rotation in radians. */
  turn?: Triple;
  size?: Triple;
}

interface Part {
  positions: number[];
  normals: number[];
  colors: number[];
  uvs: number[];
  indices: number[];
}

interface MovingPart extends Placement {
  name: string;
  model: Model;
}

const ORIGIN: Triple = [0, 0, 0];
const BOX = new BoxGeometry();
const PANE = new PlaneGeometry();
const BALL = new SphereGeometry(1, 8, 6);
const tubes = new Map<string, BufferGeometry>();

/** `taper` is the radius of the far end (+y) as a fraction of that of the near end. */
function tube(sides: number, taper: number): BufferGeometry {
  const key = `${sides}/${taper}`;
  const known = tubes.get(key);
  if (known) return known;
  const made = taper === 0 ? new ConeGeometry(1, 1, sides) : new CylinderGeometry(taper, 1, 1, sides);
  tubes.set(key, made);
  return made;
}

const color = new Color();
const point = new Vector3();
const scale = new Vector3();
const rotation = new Quaternion();
const euler = new Euler();

function matrixOf({ at = [0, 0, 0], turn = [0, 0, 0], size = [1, 1, 1] }: Placement): Matrix4 {
  return new Matrix4().compose(point.set(...at), rotation.setFromEuler(euler.set(...turn)), scale.set(...size));
}

function resolve(paint: Paint): { material: Material; color: string } {
  if (typeof paint === 'string') return { material: matte, color: paint };
  if ('glow' in paint) return { material: glowing, color: paint.glow };
  return 'material' in paint ? paint : { material: paint, color: '#fff' };
}

type Shape = Omit<Part, 'colors'>;

/** Every model is made of the same few shapes. */
const shapes = new WeakMap<BufferGeometry, Shape>();

function shapeOf(geometry: BufferGeometry): Shape {
  const known = shapes.get(geometry);
  if (known) return known;
  const { position, normal, uv } = geometry.attributes;
  const shape = {
    positions: Array.from(position?.array ?? []),
    normals: Array.from(normal?.array ?? []),
    uvs: Array.from(uv?.array ?? []),
    indices: geometry.index ? Array.from(geometry.index.array) : Array.from({ length: position?.count ?? 0 }, (_, vertex) => vertex),
  };
  shapes.set(geometry, shape);
  return shape;
}

function geometryOf(material: Material, part: Part): BufferGeometry {
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new BufferAttribute(new Float32Array(part.positions), 3));
  geometry.setAttribute('normal', new BufferAttribute(new Float32Array(part.normals), 3));
  if ('vertexColors' in material && material.vertexColors) {
    geometry.setAttribute('color', new BufferAttribute(new Float32Array(part.colors), 3));
  }
  if ('map' in material && material.map) geometry.setAttribute('uv', new BufferAttribute(new Float32Array(part.uvs), 2));
  geometry.setIndex(part.indices);
  return geometry;
}

/** A low-poly model whose parts are merged as they are added, so that it takes one draw call per material. */
export class Model {
  readonly #parts = new Map<Material, Part>();
  readonly #moving: MovingPart[] = [];

  add(paint: Paint, geometry: BufferGeometry, placement: Placement = {}): this {
    const { material, color: name } = resolve(paint);
    color.set(name);
    const shape = shapeOf(geometry);
    const colors = Array<number>(shape.positions.length);
    for (let index = 0; index < colors.length; index += 3) color.toArray(colors, index);
    this.#append(material, matrixOf(placement), { ...shape, colors });
    return this;
  }

  /** Width, height and length; `at` is the centre. */
  box(paint: Paint, size: Triple, at: Triple, turn?: Triple): this {
    return this.add(paint, BOX, { at, size, turn });
  }

  /** Faces +z. */
  pane(paint: Paint, width: number, height: number, at: Triple, turn?: Triple): this {
    return this.add(paint, PANE, { at, size: [width, height, 1], turn });
  }

  ball(paint: Paint, radius: number | Triple, at: Triple): this {
    return this.add(paint, BALL, { at, size: typeof radius === 'number' ? [radius, radius, radius] : radius });
  }

  /** Stands along y. */
  tube(paint: Paint, radius: number, height: number, at: Triple, { turn, sides = 8, taper = 1 }: TubeShape = {}): this {
    return this.add(paint, tube(sides, taper), { at, size: [radius, height, radius], turn });
  }

  /** Merges another model into this one. Its moving parts come to rest. */
  place(model: Model, at: Triple, turn?: Triple, size?: Triple): this {
    this.#merge(model, matrixOf({ at, turn, size }));
    return this;
  }

  /** A part that stays an object of its own, found by its name. */
  attach(name: string, model: Model, at: Triple, turn?: Triple): this {
    this.#moving.push({ name, model, at, turn });
    return this;
  }

  /** One mesh per material, and a group for each moving part. */
  toGroup(): Group {
    const group = new Group();
    for (const [material, part] of this.#parts) group.add(new Mesh(geometryOf(material, part), material));
    for (const { name, model, at = ORIGIN, turn = ORIGIN } of this.#moving) {
      const part = model.toGroup();
      part.name = name;
      part.position.set(...at);
      part.rotation.set(...turn);
      group.add(part);
    }
    return group;
  }

  #merge(model: Model, matrix: Matrix4): void {
    for (const [material, part] of model.#parts) this.#append(material, matrix, part);
    for (const { model: child, ...placement } of model.#moving) this.#merge(child, matrix.clone().multiply(matrixOf(placement)));
  }

  #append(material: Material, matrix: Matrix4, part: Part): void {
    let target = this.#parts.get(material);
    if (!target) {
      target = { positions: [], normals: [], colors: [], uvs: [], indices: [] };
      this.#parts.set(material, target);
    }
    const first = target.positions.length / 3;
    const normalMatrix = new Matrix3().getNormalMatrix(matrix);
    for (let index = 0; index < part.positions.length; index += 3) {
      point.fromArray(part.positions, index).applyMatrix4(matrix).toArray(target.positions, target.positions.length);
      point.fromArray(part.normals, index).applyMatrix3(normalMatrix).normalize().toArray(target.normals, target.normals.length);
    }
    // Not spread into `push`: a large model would exceed the number of arguments that a call may have.
    for (const value of part.colors) target.colors.push(value);
    for (const value of part.uvs) target.uvs.push(value);
    for (const index of part.indices) target.indices.push(first + index);
  }
}

interface TubeShape {
  turn?: Triple;
  sides?: number;
  taper?: number;
}
