import { AdditiveBlending, BufferAttribute, type BufferGeometry, Color, type Group, Mesh, MeshBasicMaterial, RingGeometry } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { merge } from '../../story/merge.ts';
import { cone, glow } from '../../story/shapes.ts';

/** A disc whose colour fades out towards its rim. */
function pool(radius: number, color: string): BufferGeometry {
  const disc = new RingGeometry(0, radius, 20, 5);
  const corners = disc.getAttribute('position');
  const colors = Array.from({ length: corners.count }, (_, index) => {
    const inwards = Math.max(0, 1 - Math.hypot(corners.getX(index), corners.getY(index)) / radius);
    return new Color(color).multiplyScalar(0.42 * inwards ** 2.2).toArray();
  });
  return disc.setAttribute('color', new BufferAttribute(new Float32Array(colors.flat()), 3));
}

/** Pools of light on the ground, which cost nothing like real lamps. */
export function buildLightPools(spots: readonly { x: number; z: number; radius: number; color: string }[]): Mesh {
  const pools = spots.map(({ x, z, radius, color }) =>
    pool(radius, color)
      .rotateX(-Math.PI / 2)
      .translate(x, 0.09, z),
  );
  const light = new MeshBasicMaterial({ vertexColors: true, blending: AdditiveBlending, depthWrite: false, fog: false });
  return new Mesh(mergeGeometries(pools), light);
}

/** A ring on the ground and an arrowhead above it, which mark a place from afar. */
export function buildBeacon(color: string): Group {
  const ring = new Mesh(new RingGeometry(1, 1.2, 28).rotateX(-Math.PI / 2), glow(color));
  ring.position.y = 0.1;
  const arrowhead = cone(glow(color), 0.34, 0.62, 0, 3.45, 0);
  arrowhead.rotation.x = Math.PI;
  return merge([ring, arrowhead]);
}
