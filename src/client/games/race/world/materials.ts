import { DoubleSide, MeshBasicMaterial, MeshStandardMaterial } from 'three';

const metal = (color: string, roughness: number, metalness: number) => new MeshStandardMaterial({ color, roughness, metalness });
// Writing no depth, so that the inner flame shows through the outer one.
const light = (color: string, opacity: number) => new MeshBasicMaterial({ color, transparent: true, opacity, depthWrite: false });

// Shared by all models, so that the whole street needs few shaders and draw calls.

export const bodyYellow = metal('#f5b700', 0.35, 0.25);
export const bodyMidnight = metal('#141417', 0.2, 0.9);
export const bodyNeonRed = metal('#991b1b', 0.5, 0.35);
export const bodyGolden = metal('#f59e0b', 0.15, 0.95);
export const trimDark = new MeshStandardMaterial({ color: '#111113', roughness: 0.7 });
export const chromeMetal = metal('#d4d4d8', 0.2, 0.9);
export const glassDark = new MeshStandardMaterial({ color: '#0a0c10', roughness: 0.1, metalness: 0.9, transparent: true, opacity: 0.85 });
export const glowCyan = light('#38bdf8', 0.85);
export const flameOuter = light('#f97316', 0.9);
export const flameInner = light('#fef08a', 0.95);

export const road = new MeshStandardMaterial({ color: '#27272a', roughness: 0.8, metalness: 0.1 });
/** Takes its colour from the vertices. */
export const matte = new MeshStandardMaterial({ vertexColors: true, roughness: 0.85, flatShading: true });
/** Unlit, with the colour of the vertices: lamps, lit windows and road markings. */
export const glowing = new MeshBasicMaterial({ vertexColors: true, side: DoubleSide });
