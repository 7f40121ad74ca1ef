import { BackSide, BufferAttribute, Color, Group, Mesh, MeshBasicMaterial, SphereGeometry } from 'three';
import { copyOf } from './copyOf.ts';
import { Model } from './model.ts';

export const HAZE = '#fcd34d';
export const BACKGROUND = '#fde68a';

/** Colours of the evening sky, from the horizon up. `height` is the sine of the elevation. */
const STOPS: [height: number, color: string][] = [
  [0, HAZE],
  [0.06, BACKGROUND],
  [0.17, '#fdc27a'],
  [0.32, '#f39a7b'],
  [0.52, '#b87a9b'],
  [1, '#5b5a9c'],
];

const RADIUS = 850;
/** Neither fog nor tone mapping may change the sky, or it would not match the fog at the horizon. */
const painted = new MeshBasicMaterial({ vertexColors: true, side: BackSide, fog: false, toneMapped: false, depthWrite: false });
const silhouette = new MeshBasicMaterial({ vertexColors: true, fog: false, toneMapped: false });

function dome(): SphereGeometry {
  const geometry = new SphereGeometry(RADIUS, 16, 48);
  const positions = geometry.attributes.position as BufferAttribute;
  const colors = new Float32Array(positions.count * 3);
  const color = new Color();
  const above = new Color();
  for (let vertex = 0; vertex < positions.count; vertex += 1) {
    const height = Math.max(0, positions.getY(vertex) / RADIUS);
    const next = Math.max(
      1,
      STOPS.findIndex(([stop]) => stop >= height),
    );
    const [low, lowColor] = STOPS[next - 1] as (typeof STOPS)[number];
    const [high, highColor] = STOPS[next] as (typeof STOPS)[number];
    color.set(lowColor).lerp(above.set(highColor), (height - low) / (high - low));
    color.toArray(colors, vertex * 3);
  }
  geometry.setAttribute('color', new BufferAttribute(colors, 3));
  return geometry;
}

/** The towers of the island across the lagoon, in the haze at the end of the road. */
function skyline(): Model {
  const city = new Model();
  const block = (color: string, width: number, height: number, x: number, z: number) =>
    city.box({ material: silhouette, color }, [width, height + 20, 4], [x, height / 2 - 10, z]);
  for (let index = 0; index < 44; index += 1) {
    const x = -760 + index * 35;
    block('#eeb552', 30 + ((index * 17) % 22), 34 + ((index * 37) % 74), x, 640);
    if (index % 2) block('#dd9a4c', 18 + ((index * 11) % 18), 18 + ((index * 53) % 52), x + 14, 630);
  }
  // A mast and a tower that everyone knows the way by.
  block('#dd9a4c', 26, 128, 74, 628);
  block('#dd9a4c', 3, 168, 74, 628);
  block('#dd9a4c', 22, 104, -150, 628);
  block('#dd9a4c', 40, 8, -150, 627);
  return city;
}

const air = dome();

/** The land behind the houses. */
const land = () => new Model().pane('#7c2d12', 2 * RADIUS, 2 * RADIUS, [0, -0.2, 0], [-Math.PI / 2, 0, 0]);

/** Keep it around the camera. */
export function buildSky(): Group {
  const backdrop = new Mesh(air, painted);
  backdrop.renderOrder = -2;
  const city = copyOf('skyline', skyline);
  city.traverse((part) => {
    part.renderOrder = -1;
    part.frustumCulled = false;
  });
  return new Group().add(backdrop, city, copyOf('land', land));
}
