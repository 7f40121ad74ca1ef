import {
  ACESFilmicToneMapping,
  type Material,
  type Object3D,
  type PerspectiveCamera,
  type Scene,
  Texture,
  type ToneMapping,
  WebGLRenderer,
} from 'three';

/** What a game shows. It lives outside React, which would freeze or copy its objects. */
export interface GameWorld {
  scene: Scene;
  camera: PerspectiveCamera;
  /** Defaults to 1. */
  exposure?: number;
  /** Defaults to a film-like curve. */
  toneMapping?: ToneMapping;
  /** Runs before every frame. Keep clocks here instead of in timers: then they stop while the page is hidden. */
  update(seconds: number): void;
  /** Runs when the world is replaced or the game closes. The stage frees the scene itself. */
  dispose?(): void;
}

/** A stalled frame advances the game by no more than this. */
const LONGEST_STEP_SECONDS = 0.1;
const HIGHEST_PIXEL_RATIO = 2;

type Resource = { dispose(): void };

/** Everything in the scene that holds GPU memory. */
function resourcesOf(scene: Scene): Set<Resource> {
  const found = new Set<Resource>();
  const addTexture = (value: unknown) => value instanceof Texture && found.add(value);
  scene.traverse((object: Object3D & { geometry?: Resource; material?: Material | Material[] }) => {
    // Lights hold a shadow map, and instanced meshes have buffers of their own.
    found.add(object);
    if (object.geometry) found.add(object.geometry);
    for (const material of [object.material ?? []].flat()) {
      found.add(material);
      for (const value of Object.values(material)) addTexture(value);
    }
  });
  addTexture(scene.background);
  addTexture(scene.environment);
  return found;
}

export interface Stage {
  /** Replaces the world and frees the previous one. */
  show(world: GameWorld): void;
  clear(): void;
  close(): void;
}

/** Fills `container` with a canvas and runs the frame loop. Throws on a device without WebGL. */
export function openStage(container: HTMLElement): Stage {
  const renderer = new WebGLRenderer({ antialias: true, stencil: false, powerPreference: 'high-performance' });
  renderer.setPixelRatio(Math.min(window.devicePixelRatio, HIGHEST_PIXEL_RATIO));
  renderer.shadowMap.enabled = true;
  renderer.domElement.className = 'absolute inset-0 block size-full touch-none';
  container.append(renderer.domElement);

  let world: GameWorld | null = null;
  let replaced: Scene[] = [];
  let previousFrameAt = 0;

  function resize(): void {
    const { clientWidth: width, clientHeight: height } = container;
    if (!width || !height) return;
    renderer.setSize(width, height, false);
    if (!world) return;
    world.camera.aspect = width / height;
    world.camera.updateProjectionMatrix();
  }

  /** Waits for a frame of the next world, which then keeps the models and the compiled shaders that both worlds use. */
  function freeReplaced(): void {
    const kept = world && resourcesOf(world.scene);
    for (const scene of replaced) for (const resource of resourcesOf(scene)) if (!kept?.has(resource)) resource.dispose();
    replaced = [];
  }

  function clear(): void {
    if (!world) return;
    world.dispose?.();
    replaced.push(world.scene);
    world = null;
  }

  const observer = new ResizeObserver(() => {
    resize();
    // Resizing empties the canvas, which would flash until the next frame.
    if (world) renderer.render(world.scene, world.camera);
  });
  observer.observe(container);

  // The browser calls this only while the page is visible.
  renderer.setAnimationLoop((now) => {
    const seconds = Math.min((now - previousFrameAt) / 1000, LONGEST_STEP_SECONDS);
    previousFrameAt = now;
    if (world) {
      world.update(seconds);
      renderer.render(world.scene, world.camera);
    }
    if (replaced.length > 0) freeReplaced();
  });

  return {
    show(next) {
      clear();
      world = next;
      renderer.toneMappingExposure = next.exposure ?? 1;
      // Without tone mapping, the exposure has no effect.
      renderer.toneMapping = next.toneMapping ?? ACESFilmicToneMapping;
      resize();
    },
    clear,
    close() {
      clear();
      observer.disconnect();
      renderer.setAnimationLoop(null);
      freeReplaced();
      renderer.dispose();
      // Browsers allow about 16 contexts a page, and free them late.
      renderer.forceContextLoss();
      renderer.domElement.remove();
    },
  };
}
