import {
  ACESFilmicToneMapping,
  type Light,
  type Material,
  Mesh,
  type Object3D,
  type PerspectiveCamera,
  type Scene,
  Texture,
  WebGLRenderer,
} from 'three';

/** What a game shows. It lives outside React, which would freeze or copy its objects. */
export interface GameWorld {
  scene: Scene;
  camera: PerspectiveCamera;
  /** Defaults to 1. */
  exposure?: number;
  /** Runs before every frame. Keep clocks here instead of in timers: then they stop while the page is hidden. */
  update(seconds: number): void;
}

/** A stalled frame advances the game by no more than this. */
const LONGEST_STEP_SECONDS = 0.1;
const HIGHEST_PIXEL_RATIO = 2;

function disposeMaterial(material: Material): void {
  for (const value of Object.values(material)) if (value instanceof Texture) value.dispose();
  material.dispose();
}

/** Frees the GPU memory of everything in the scene. Shared geometries and materials are uploaded again when they are next used. */
export function disposeScene(scene: Scene): void {
  scene.traverse((object: Object3D & { isLight?: boolean }) => {
    if (object.isLight) (object as Light).dispose();
    if (!(object instanceof Mesh)) return;
    object.geometry.dispose();
    for (const material of [object.material].flat()) disposeMaterial(material);
    // Only instanced and skinned meshes hold buffers of their own.
    (object as Mesh & { dispose?(): void }).dispose?.();
  });
  if (scene.background instanceof Texture) scene.background.dispose();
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
  // Without tone mapping, the exposure has no effect.
  renderer.toneMapping = ACESFilmicToneMapping;
  renderer.domElement.className = 'absolute inset-0 block size-full touch-none';
  container.append(renderer.domElement);

  let world: GameWorld | null = null;
  let previousFrameAt = 0;

  function resize(): void {
    const { clientWidth: width, clientHeight: height } = container;
    if (!width || !height) return;
    renderer.setSize(width, height, false);
    if (!world) return;
    world.camera.aspect = width / height;
    world.camera.updateProjectionMatrix();
  }

  const observer = new ResizeObserver(resize);
  observer.observe(container);

  // The browser calls this only while the page is visible.
  renderer.setAnimationLoop((now) => {
    const seconds = Math.min((now - previousFrameAt) / 1000, LONGEST_STEP_SECONDS);
    previousFrameAt = now;
    if (!world) return;
    world.update(seconds);
    renderer.render(world.scene, world.camera);
  });

  function clear(): void {
    if (world) disposeScene(world.scene);
    world = null;
  }

  return {
    show(next) {
      clear();
      world = next;
      renderer.toneMappingExposure = next.exposure ?? 1;
      resize();
    },
    clear,
    close() {
      clear();
      observer.disconnect();
      renderer.setAnimationLoop(null);
      renderer.dispose();
      // Browsers allow about 16 contexts a page, and free them late.
      renderer.forceContextLoss();
      renderer.domElement.remove();
    },
  };
}
