import { BufferAttribute, type BufferGeometry, Color, Group, Mesh, MeshBasicMaterial, MeshLambertMaterial, type Object3D } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';

/** The mesh's geometry at its place in the model, with its colour in the vertices. */
function coloured({ geometry, material, matrixWorld }: Mesh): BufferGeometry {
  const copy = geometry.index ? geometry.toNonIndexed() : geometry.clone();
  copy.deleteAttribute('uv');
  copy.applyMatrix4(matrixWorld);
  // A part that was merged before keeps its colours.
  if (copy.hasAttribute('color')) return copy;
  const count = copy.getAttribute('position').count;
  const { r, g, b } = 'color' in material && material.color instanceof Color ? material.color : new Color();
  copy.setAttribute(
    'color',
    new BufferAttribute(
      new Float32Array(count * 3).map((_, index) => [r, g, b][index % 3] ?? 0),
      3,
    ),
  );
  return copy;
}

/** Merges a model of many `matte` and `glow` shapes into at most two meshes, so that a whole building costs two draw calls. */
export function merge(parts: readonly Object3D[]): Group {
  const model = new Group().add(...parts);
  model.updateMatrixWorld(true);
  const lit: BufferGeometry[] = [];
  const glowing: BufferGeometry[] = [];
  model.traverse((part) => {
    if (part instanceof Mesh) (part.material instanceof MeshBasicMaterial ? glowing : lit).push(coloured(part));
  });
  const merged = new Group();
  if (lit.length > 0) {
    const mesh = new Mesh(mergeGeometries(lit), new MeshLambertMaterial({ vertexColors: true, flatShading: true }));
    mesh.castShadow = true;
    mesh.receiveShadow = true;
    merged.add(mesh);
  }
  if (glowing.length > 0) merged.add(new Mesh(mergeGeometries(glowing), new MeshBasicMaterial({ vertexColors: true })));
  return merged;
}
