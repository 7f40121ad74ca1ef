import { DynamicDrawUsage, Group, InstancedBufferAttribute, InstancedMesh, type Matrix4, Mesh } from 'three';
import { copyOf } from './copyOf.ts';
import { Model } from './model.ts';

/** Draws many copies of one model, with one draw call per material. */
export class Instances extends Group {
  readonly #matrices: InstancedBufferAttribute;
  readonly #meshes: InstancedMesh[] = [];
  #count = 0;

  /** `key` names the model. Its moving parts come to rest. */
  constructor(key: string, build: () => Model, capacity: number) {
    super();
    this.#matrices = new InstancedBufferAttribute(new Float32Array(capacity * 16), 16).setUsage(DynamicDrawUsage);
    for (const part of copyOf(`instances of ${key}`, () => new Model().place(build(), [0, 0, 0])).children) {
      if (!(part instanceof Mesh)) continue;
      const mesh = new InstancedMesh(part.geometry, part.material, 0);
      mesh.instanceMatrix = this.#matrices;
      // Its bounds would have to follow the copies on every frame.
      mesh.frustumCulled = false;
      mesh.castShadow = !part.material.transparent;
      this.#meshes.push(mesh);
    }
    this.add(...this.#meshes);
  }

  clearCopies(): void {
    this.#count = 0;
  }

  addCopy(matrix: Matrix4): void {
    if (this.#count >= this.#matrices.count) return;
    matrix.toArray(this.#matrices.array, this.#count * 16);
    this.#count += 1;
  }

  /** Call it after the last copy of a frame. */
  commit(): void {
    this.#matrices.needsUpdate = true;
    for (const mesh of this.#meshes) mesh.count = this.#count;
  }
}
