import { MeshBasicMaterial, MeshStandardMaterial, RingGeometry, TorusGeometry } from 'three';
import { trimDark } from './materials.ts';
import { Model } from './model.ts';

const QUARTER = Math.PI / 2;

// The emissive part keeps them bright in the shade of a building.
const gold = new MeshStandardMaterial({ color: '#f59e0b', metalness: 0.95, roughness: 0.15, emissive: '#f59e0b', emissiveIntensity: 0.55 });
const red = new MeshStandardMaterial({ color: '#ef4444', metalness: 0.5, roughness: 0.3, emissive: '#ef4444', emissiveIntensity: 0.3 });
const halo = new MeshBasicMaterial({ vertexColors: true, transparent: true, opacity: 0.8 });

const HORSESHOE = new TorusGeometry(0.4, 0.12, 6, 12, Math.PI);
const TYRE = new TorusGeometry(0.42, 0.16, 7, 14);
const RING = new RingGeometry(0.65, 0.85, 24).rotateX(-QUARTER);

/** Lies on the road under every pickup that is more than a coin, in its own colour. */
function ring(model: Model, color: string): Model {
  return model.add({ material: halo, color }, RING, { at: [0, 0.04, 0] });
}

export function buildCoin(): Model {
  const edge = { turn: [QUARTER, 0, 0] as [number, number, number], sides: 18 };
  return new Model()
    .tube(gold, 0.48, 0.12, [0, 0.65, 0], edge)
    .tube({ glow: '#fff3b0' }, 0.36, 0.13, [0, 0.65, 0], edge)
    .box({ glow: '#d97706' }, [0.07, 0.4, 0.15], [-0.11, 0.65, 0])
    .box({ glow: '#d97706' }, [0.07, 0.4, 0.15], [0.11, 0.65, 0])
    .box({ glow: '#d97706' }, [0.42, 0.05, 0.15], [0, 0.7, 0])
    .box({ glow: '#d97706' }, [0.42, 0.05, 0.15], [0, 0.6, 0]);
}

export function buildMagnet(): Model {
  const magnet = new Model().add(red, HORSESHOE, { at: [0, 0.7, 0] });
  for (const side of [-1, 1]) {
    magnet.box(red, [0.23, 0.2, 0.23], [side * 0.4, 0.61, 0]).box('#f8fafc', [0.25, 0.18, 0.25], [side * 0.4, 0.42, 0]);
  }
  return ring(magnet, '#c084fc');
}

export function buildFuelCan(): Model {
  const can = new Model()
    .box('#f59e0b', [0.48, 0.65, 0.32], [0, 0.6, 0])
    .box('#b45309', [0.42, 0.08, 0.34], [0, 0.6, 0], [0, 0, 0.9])
    .box('#b45309', [0.42, 0.08, 0.34], [0, 0.6, 0], [0, 0, -0.9])
    .box(trimDark, [0.26, 0.08, 0.12], [-0.07, 1, 0])
    .tube('#dc2626', 0.07, 0.18, [0.17, 0.99, 0], { sides: 6 });
  return ring(can, '#fbbf24');
}

/** The roadside tyre mender's sign: a tyre with a green cross. */
export function buildRepairPickup(): Model {
  const repair = new Model()
    .add(trimDark, TYRE, { at: [0, 0.75, 0] })
    .box({ glow: '#4ade80' }, [0.5, 0.16, 0.2], [0, 0.75, 0])
    .box({ glow: '#4ade80' }, [0.16, 0.5, 0.2], [0, 0.75, 0]);
  return ring(repair, '#4ade80');
}

export function buildPothole(radius = 1.3): Model {
  // The broken rim shows the red earth, which makes the hole stand out from the asphalt.
  const pothole = new Model()
    .tube('#a8512a', radius * 1.12, 0.03, [0, 0.015, 0], { sides: 11 })
    .tube('#0a0a0c', radius * 0.92, 0.03, [0.04, 0.03, 0.03], { sides: 9 });
  for (const [x, z, size] of [
    [1.15, 0.5, 0.2],
    [-1.1, 0.7, 0.26],
    [-0.9, -0.95, 0.18],
    [0.75, -1.15, 0.24],
  ] as const) {
    pothole.box('#78716c', [size, size * 0.7, size * 1.2], [x * radius * 0.85, size * 0.3, z * radius * 0.85], [0.2, x + z, 0.1]);
  }
  // The cone is visible from much further away than the hole.
  return pothole
    .box('#18181b', [0.5, 0.06, 0.5], [0, 0.06, radius * 0.2])
    .tube({ glow: '#ff6a1a' }, 0.2, 0.75, [0, 0.45, radius * 0.2], { taper: 0.2 })
    .tube({ glow: '#ffffff' }, 0.155, 0.16, [0, 0.5, radius * 0.2], { taper: 0.8 });
}
