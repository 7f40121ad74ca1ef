/*
 * Turns key events into changes of the race session. Keys in HELD set a flag in session.input for
 * as long as they are down, while keys in PRESSED run one action per press. The two tables share
 * no key, and HELD is looked up first.
 */
import type { RefObject } from 'react';
import { useGameKeys } from '../stage/useGameKeys.ts';
import { hop, nextCamera, nextStation, type RaceSession, releaseControls, togglePause } from './play/session.ts';
import type { RaceInput } from './rules/run.ts';
import { gameAudio } from './sound/GameAudioEngine.ts';

const HELD: Record<string, keyof RaceInput> = {
  arrowup: 'throttle',
  w: 'throttle',
  arrowdown: 'brake',
  s: 'brake',
  arrowleft: 'steerLeft',
  a: 'steerLeft',
  arrowright: 'steerRight',
  d: 'steerRight',
  ' ': 'handbrake',
  shift: 'handbrake',
};

const PRESSED: Record<string, (session: RaceSession) => void> = {
  h: () => gameAudio.playLagosHorn(),
  j: hop,
  e: hop,
  m: nextStation,
  c: nextCamera,
  p: togglePause,
};

export function useRaceKeys(game: RefObject<HTMLElement | null>, session: RaceSession): void {
  useGameKeys({
    game,
    onPress(key, event) {
      const control = HELD[key];
      // Elsewhere, Space presses the focused button and the arrows scroll. A drift held beyond the end of the run must not.
      if (control && (session.store.get().phase === 'playing' || (event.repeat && key === ' '))) event.preventDefault();
      // Otherwise a key kept down would hop or change the station over and over.
      if (event.repeat) return;
      if (control) session.input[control] = true;
      else PRESSED[key]?.(session);
    },
    onRelease(key) {
      const control = HELD[key];
      if (control) session.input[control] = false;
    },
    // Clears the held controls together, for when no single onRelease will arrive.
    onReleaseAll: () => releaseControls(session),
  });
}
