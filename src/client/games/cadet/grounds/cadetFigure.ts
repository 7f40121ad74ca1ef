import { GreaterDepth, Mesh, MeshBasicMaterial } from 'three';
import { buildFigure } from '../../story/figures.ts';
import { box, column } from '../../story/shapes.ts';
import type { Cadet } from '../rules/visit.ts';
import { HURDLES } from './props.ts';
import { solidMesh } from './shapes.ts';

/** How far before and behind a hurdle the cadet is in the air. */
const LEAP = 1.3;

/** Hurdles are jumped without a button. */
function leapHeight({ x, z }: Cadet): number {
  if (Math.abs(x - HURDLES.x) > HURDLES.width / 2) return 0;
  const gap = Math.min(...HURDLES.z.map((at) => Math.abs(z - at)));
  return gap < LEAP ? (1 - (gap / LEAP) ** 2) * (HURDLES.height + 0.35) : 0;
}

/** The player, who stays visible as an outline behind buildings and trees. */
export function buildCadet() {
  const bedroll = column('#8a8355', 0.14, 0.7, 0, 1.15, -0.42, 1, 7);
  bedroll.rotation.z = Math.PI / 2;
  const { group: figure, feet } = buildFigure({ clothes: '#ef8a35', trousers: '#5c6a3a', skin: '#85532f', cap: '#5b6c3c' }, [
    // A backpack, a belt and a cap badge.
    box('#6b7d47', 0.62, 0.62, 0.3, 0, 0.82, -0.42),
    bedroll,
    box('#3f4d2a', 0.94, 0.13, 0.94, 0, 0.62, 0),
    box('#f4efe2', 0.16, 0.16, 0.06, 0, 1.8, 0.34),
  ]);

  const outline = new Mesh(
    solidMesh([figure]).geometry,
    new MeshBasicMaterial({ color: '#d9741c', depthFunc: GreaterDepth, depthWrite: false, fog: false, toneMapped: false }),
  );
  // Before the figure itself, which would otherwise hide parts of its own outline.
  outline.renderOrder = 1;
  figure.traverse((part) => {
    part.renderOrder = 2;
  });
  outline.position.y = 0.08;
  figure.add(outline);

  let stride = 0;
  return {
    figure,
    show(cadet: Cadet, seconds: number) {
      stride = cadet.isWalking ? stride + seconds * 14 : 0;
      const swing = Math.sin(stride) * 0.25;
      const [left, right] = feet;
      left.position.z = swing;
      right.position.z = -swing;
      figure.position.set(cadet.x, leapHeight(cadet) + Math.abs(swing) * 0.25 + 0.05, cadet.z);
      figure.rotation.y = cadet.facing;
      const lean = cadet.isWalking ? (cadet.sprintSeconds > 0 ? 0.3 : 0.1) : 0;
      figure.rotation.x += (lean - figure.rotation.x) * Math.min(1, seconds * 10);
    },
  };
}
