import {
  AdditiveBlending,
  BufferAttribute,
  type BufferGeometry,
  CircleGeometry,
  Color,
  type Group,
  Mesh,
  MeshBasicMaterial,
  RingGeometry,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { merge } from '../../story/merge.ts';
import { cone, glow } from '../../story/shapes.ts';

const DARK = new Color(0, 0, 0);

/** Colours every vertex by `isBright`, fading to nothing at the others. */
function fade(geometry: BufferGeometry, color: Color, isBright: (index: number) => boolean): BufferGeometry {
  const { count } = geometry.getAttribute('position');
  const colors = Array.from({ length: count }, (_, index) => (isBright(index) ? color : DARK).toArray()).flat();
  return geometry.setAttribute('color', new BufferAttribute(new Float32Array(colors), 3));
}

const light = () => new MeshBasicMaterial({ vertexColors: true, blending: AdditiveBlending, depthWrite: false, fog: false });

/** Pools of light on the ground, which cost nothing like real lamps. */
export function buildLightPools(spots: readonly { x: number; z: number; radius: number; color: string }[]): Mesh {
  const pools = spots.map(({ x, z, radius, color }) =>
    fade(new CircleGeometry(radius, 20), new Color(color).multiplyScalar(0.5), (index) => index === 0)
      .rotateX(-Math.PI / 2)
      .translate(x, 0.09, z),
  );
  return new Mesh(mergeGeometries(pools), light());
}

/** A ring on the ground and an arrowhead above it, which mark a place from afar. */
export function buildBeacon(color: string): Group {
  const ring = new Mesh(new RingGeometry(1, 1.2, 28).rotateX(-Math.PI / 2), glow(color));
  ring.position.y = 0.1;
  const arrowhead = cone(glow(color), 0.34, 0.62, 0, 3.45, 0);
  arrowhead.rotation.x = Math.PI;
  return merge([ring, arrowhead]);
}
