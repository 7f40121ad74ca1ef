// Runs in the browser, bundled by `games.ts`.
import {
  ACESFilmicToneMapping,
  CanvasTexture,
  DirectionalLight,
  Fog,
  HemisphereLight,
  PerspectiveCamera,
  PointLight,
  Scene,
  SRGBColorSpace,
  WebGLRenderer,
} from 'three';
import type { Cover } from '../games.ts';
import { chase, hawkers } from './race.ts';
import { at, type Shot } from './shot.ts';
import { accused, parade, portrait } from './stories.ts';

/**
 * Spreads the colours evenly from top to bottom: three colours get stops at 0, 0.5 and 1. It needs
 * at least two, because a single colour would divide 0 by 0 and addColorStop rejects NaN.
 */
function sky(colors: readonly string[]): CanvasTexture {
  const canvas = document.createElement('canvas');
  canvas.width = 4;
  canvas.height = 512;
  const pen = canvas.getContext('2d') as CanvasRenderingContext2D;
  const gradient = pen.createLinearGradient(0, 0, 0, 512);
  for (const [index, color] of colors.entries()) gradient.addColorStop(index / (colors.length - 1), color);
  pen.fillStyle = gradient;
  pen.fillRect(0, 0, 4, 512);
  const texture = new CanvasTexture(canvas);
  texture.colorSpace = SRGBColorSpace;
  return texture;
}

/**
 * Holds functions rather than finished shots, so only the chosen cover is built. The Record type
 * makes the compiler demand an entry for each Cover.
 */
const SHOTS: Record<Cover, () => Shot> = {
  'hover-minibus': chase,
  'street-hawkers': hawkers,
  accusation: accused,
  cadet: parade,
  barista: () => portrait('barista'),
  strategist: () => portrait('strategist'),
  counsel: () => portrait('counsel'),
  associate: () => portrait('associate'),
};

/** Fills the page with the picture. */
export function draw(cover: Cover, width: number, height: number): void {
  const { models, sky: colors, fog, sun, ambient, lamps = [], camera: view } = SHOTS[cover]();
  const scene = new Scene();
  scene.background = sky(colors);
  // The fog takes the lowest sky colour, so distant models fade into the horizon.
  scene.fog = new Fog(colors.at(-1) as string, ...fog);

  const light = new DirectionalLight(sun.color, sun.strength);
  // Doubling keeps the direction, as the light aims at the origin, and moves the shadow camera
  // back from the models.
  light.position.set(...sun.from).multiplyScalar(2);
  light.castShadow = true;
  light.shadow.mapSize.set(4096, 4096);
  light.shadow.normalBias = 0.03;
  // Models outside this box of 32 by 32 units cast no shadow. A larger box would spread the 4096
  // texels thinner, now 128 per unit.
  Object.assign(light.shadow.camera, { left: -16, right: 16, top: 16, bottom: -16, near: 1, far: 90 });
  const points = lamps.map(({ at: place, color, strength }) => at(new PointLight(color, strength, 14), ...place));
  scene.add(...models, light, new HemisphereLight(...ambient), ...points);

  const camera = new PerspectiveCamera(view.angle, width / height, 0.1, 200);
  camera.position.set(...view.at);
  camera.lookAt(...view.to);
  // Keeps the pixels after the frame has been shown, so the canvas can still be read later.
  const renderer = new WebGLRenderer({ antialias: true, preserveDrawingBuffer: true });
  renderer.shadowMap.enabled = true;
  renderer.toneMapping = ACESFilmicToneMapping;
  renderer.toneMappingExposure = 1.15;
  renderer.setPixelRatio(2);
  renderer.setSize(width, height);
  document.body.append(renderer.domElement);
  renderer.render(scene, camera);
}
