/*
 * Holds the state of one opening of the race and the actions that the screens call on it. The
 * screens read the store, while the frame loop reads `input` and `run` directly, so holding a
 * control triggers no store update. Actions that concern the radio or muting change `gameAudio`
 * first and then copy its answer into the store, which keeps the display in step with what is
 * heard.
 */
import { createStore, type Store } from '#/services/lib/index.ts';
import { startHop } from '../rules/advance.ts';
import { type Chassis, newRun, type RaceInput, type RaceRun } from '../rules/run.ts';
import { gameAudio } from '../sound/GameAudioEngine.ts';

export type Phase = 'menu' | 'playing' | 'paused' | 'victory' | 'game_over';
export type CameraMode = 'chase' | 'cockpit' | 'drone';

const NEXT_CAMERA: Record<CameraMode, CameraMode> = { chase: 'cockpit', cockpit: 'drone', drone: 'chase' };

/** What the screens show. */
export interface RaceState {
  phase: Phase;
  cameraMode: CameraMode;
  chassis: Chassis;
  slogan: string;
  /** In km/h. */
  speed: number;
  fuel: number;
  health: number;
  distance: number;
  coins: number;
  magnetSeconds: number;
  /** Potholes and vehicles struck in this run. */
  hits: number;
  stationName: string;
  isRadioBannerShown: boolean;
  isMuted: boolean;
}

/** One opening of the race. `run` and `input` change on every frame and stay outside the store. */
export interface RaceSession {
  store: Store<RaceState>;
  input: RaceInput;
  run: RaceRun;
}

/**
 * Rounds the run's values for display and turns metres per second into km/h: a top speed of 38
 * shows as 137.
 */
export const hudValues = ({ physics, stats }: RaceRun) => ({
  speed: Math.round(physics.speed * 3.6),
  fuel: Math.round(stats.fuel),
  health: Math.round(stats.health),
  distance: Math.round(stats.distanceCovered),
  coins: stats.cashCollected,
  magnetSeconds: Math.round(stats.magnetActiveTime),
});

export function openSession(): RaceSession {
  // This run has no street. It supplies the first HUD values, and `createRaceWorld` replaces it
  // with its own.
  const run = newRun('hover_danfo');
  return {
    run,
    input: { throttle: false, brake: false, steerLeft: false, steerRight: false, handbrake: false },
    store: createStore<RaceState>({
      phase: 'menu',
      cameraMode: 'chase',
      chassis: 'hover_danfo',
      slogan: 'E GO PASS THEM',
      ...hudValues(run),
      hits: 0,
      stationName: gameAudio.getRadioStationName(),
      isRadioBannerShown: false,
      isMuted: gameAudio.isMuted,
    }),
  };
}

/**
 * Clears the flags in place, because `createRaceWorld` keeps a reference to this same object. A
 * new object would leave the vehicle on the old controls.
 */
export function releaseControls({ input }: RaceSession): void {
  for (const control of Object.keys(input) as (keyof RaceInput)[]) input[control] = false;
}

/**
 * `phase` is the value from before any change, so resuming ends at the second check and does not
 * pause again. In the menu or after an outcome nothing happens.
 */
export function togglePause({ store }: RaceSession): void {
  const { phase } = store.get();
  if (phase === 'paused') store.set({ phase: 'playing' });
  if (phase !== 'playing') return;
  store.set({ phase: 'paused' });
  gameAudio.stopEngine();
}

/**
 * The hits are reset here because `hudValues` does not contain them. The run itself stays as it
 * is.
 */
export const launch = ({ store }: RaceSession) => store.set({ phase: 'playing', hits: 0 });
export const backToMenu = ({ store }: RaceSession) => store.set({ phase: 'menu' });
export const nextCamera = ({ store }: RaceSession) => store.set(({ cameraMode }) => ({ cameraMode: NEXT_CAMERA[cameraMode] }));

export function nextStation({ store }: RaceSession): void {
  gameAudio.cycleRadioStation();
  store.set({ stationName: gameAudio.getRadioStationName(), isRadioBannerShown: true });
}

export function toggleMute({ store }: RaceSession): void {
  gameAudio.setMuted(!gameAudio.isMuted);
  store.set({ isMuted: gameAudio.isMuted });
}

/**
 * `startHop` refuses while the vehicle is in the air, so the sound plays only for a real take-off.
 */
export function hop({ run }: RaceSession): void {
  if (startHop(run)) gameAudio.playHopWhoosh();
}
