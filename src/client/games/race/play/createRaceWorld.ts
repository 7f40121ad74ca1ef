/*
 * Ties one run of the race to its scene, camera, sounds and the store that the screens read. While
 * the phase is 'playing', an update first advances the rules, then turns the returned events into
 * sounds, sparks and camera shake, and publishes the new HUD values. Scene and camera come last in
 * any phase, so they show the run as the rules have just left it.
 */
import type { GameWorld } from '../../stage/stage.ts';
import { advanceRun, type RaceEvent } from '../rules/advance.ts';
import { newRun } from '../rules/run.ts';
import { layOutStart } from '../rules/street.ts';
import { gameAudio } from '../sound/GameAudioEngine.ts';
import { RaceScene } from '../world/RaceScene.ts';
import { RaceCamera } from './RaceCamera.ts';
import { hudValues, type RaceSession } from './session.ts';

/**
 * Typed as a full Record, so a new kind of event does not compile until it has a sound here and
 * sparks below.
 */
const SOUNDS: Record<RaceEvent, () => void> = {
  landed: () => gameAudio.playPotholeImpact(),
  pothole: () => gameAudio.playPotholeImpact(),
  crash: () => gameAudio.playCrashImpact(),
  coin: () => gameAudio.playCoinDing(),
  fuel: () => gameAudio.playFuelPickup(),
  magnet: () => gameAudio.playMagnetHum(),
  vulcanizer: () => gameAudio.playVulcanizerRepair(),
};

const SPARKS: Record<RaceEvent, [color: string, count: number]> = {
  landed: ['#a8a29e', 6],
  pothole: ['#b45309', 16],
  crash: ['#f97316', 26],
  coin: ['#fbbf24', 7],
  fuel: ['#fb923c', 12],
  magnet: ['#c084fc', 14],
  vulcanizer: ['#4ade80', 14],
};

/** Otherwise they would fly in the driver's face. */
const SPARKS_AHEAD_IN_COCKPIT = 9;
/**
 * A landing shares the pothole's sound but is no hit: it neither counts nor shakes the camera.
 */
const HITS: RaceEvent[] = ['pothole', 'crash'];

/** Starts a new run and the street for it. */
export function createRaceWorld(session: RaceSession): GameWorld {
  const { store, input } = session;
  const { chassis, slogan } = store.get();
  const run = newRun(chassis);
  layOutStart(run, Math.random);
  // `hop` reads `session.run`, so it must be the same object that `play` advances.
  session.run = run;
  const scene = new RaceScene(run, slogan);
  const camera = new RaceCamera();
  gameAudio.init();
  // The previous world has stopped it.
  gameAudio.startRadioPlayback();

  function play(seconds: number): void {
    const events = advanceRun(run, input, seconds, Math.random);
    const { x, y, physics, stats } = run;
    gameAudio.updateEngine(physics.speed / physics.maxSpeed, Number(input.throttle), physics.isDrifting);
    const ahead = stats.distanceCovered + (store.get().cameraMode === 'cockpit' ? SPARKS_AHEAD_IN_COCKPIT : 2);
    for (const event of events) {
      SOUNDS[event]();
      scene.effects.burst(...SPARKS[event], x, y + 0.6, ahead, physics.speed);
    }
    if (physics.isDrifting) scene.effects.burst('#38bdf8', 1, x, 0.2, stats.distanceCovered - 1.5, physics.speed * 0.7);
    // Two hits in one frame add 2 to the count but start only one shake.
    const hits = events.filter((event) => HITS.includes(event)).length;
    if (hits > 0) camera.shake();
    // The run keeps no count of hits, so it is added up in the store. An outcome becomes the
    // phase, and the next update then skips `play`.
    store.set((state) => ({ ...hudValues(run), hits: state.hits + hits, phase: run.outcome ?? state.phase }));
    if (run.outcome) gameAudio.stopAll();
  }

  return {
    scene,
    camera,
    exposure: 1.3,
    update(seconds) {
      const { phase, cameraMode } = store.get();
      if (phase === 'playing') play(seconds);
      // Zero seconds freeze the motion during a pause, yet `follow` still cuts to a newly chosen
      // camera.
      const elapsed = phase === 'paused' ? 0 : seconds;
      scene.show(run, elapsed, Number(input.throttle && run.stats.fuel > 0), cameraMode === 'cockpit');
      camera.follow(run, cameraMode, elapsed);
    },
    dispose: () => gameAudio.stopAll(),
  };
}
