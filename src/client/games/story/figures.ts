import { BoxGeometry, type BufferGeometry, CylinderGeometry, Group, Mesh, MeshStandardMaterial, SphereGeometry } from 'three';

const HEAD = new SphereGeometry(0.3, 12, 10);
const TORSO = new CylinderGeometry(0.28, 0.44, 0.95, 8);
const ARM = new CylinderGeometry(0.09, 0.11, 0.72, 6);
const FOOT = new BoxGeometry(0.22, 0.5, 0.32);
const CAP = new CylinderGeometry(0.31, 0.33, 0.16, 12);

const materials = new Map<string, MeshStandardMaterial>();

/** One material per colour, so that every figure and prop in the same colour shares it. */
export function matte(color: string): MeshStandardMaterial {
  const known = materials.get(color);
  if (known) return known;
  const material = new MeshStandardMaterial({ color, roughness: 0.85, flatShading: true });
  materials.set(color, material);
  return material;
}

function part(geometry: BufferGeometry, color: string, x: number, y: number, z = 0): Mesh {
  const mesh = new Mesh(geometry, matte(color));
  mesh.position.set(x, y, z);
  mesh.castShadow = true;
  return mesh;
}

interface FigureColours {
  clothes: string;
  skin?: string;
  trousers?: string;
  cap?: string;
}

export interface Figure {
  group: Group;
  feet: [Mesh, Mesh];
}

/** A person, about 1.9 units tall, facing +z. */
export function buildFigure({ clothes, skin = '#6b4226', trousers = '#1f2937', cap }: FigureColours): Figure {
  const group = new Group();
  const feet: [Mesh, Mesh] = [part(FOOT, trousers, -0.17, 0.25), part(FOOT, trousers, 0.17, 0.25)];
  const arms = [-1, 1].map((side) => {
    const arm = part(ARM, clothes, side * 0.42, 1.02);
    arm.rotation.z = side * 0.22;
    return arm;
  });
  group.add(...feet, ...arms, part(TORSO, clothes, 0, 0.95), part(HEAD, skin, 0, 1.64));
  if (cap) group.add(part(CAP, cap, 0, 1.84));
  return { group, feet };
}
