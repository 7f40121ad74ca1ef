import { createStore, notify, type Store } from '#/services/lib/index.ts';
import { type MoveVector, STILL } from '../story/moveVector.ts';
import { type Action, advance, openVisit, promptOf, type Visit } from './rules/visit.ts';
import type { MilitaryState } from './state.ts';

/** A second tap within this time is part of a double tap. */
const DOUBLE_TAP_MS = 350;

/** A visit that is being played: saves its progress and shows its notices. */
export interface Academy {
  visit: Store<Visit>;
  /** For buttons. Ignores the rest of a double tap, which would press whatever has just appeared under the finger. */
  tap(action: Action): void;
  move(vector: MoveVector): void;
  /** Called before every frame. */
  advance(seconds: number): void;
  mainAction(): void;
}

export function openAcademy(progress: Store<MilitaryState>): Academy {
  const visit = createStore(openVisit(progress.get()));
  let vector = STILL;
  let tappedAt = Number.NEGATIVE_INFINITY;

  function run(action: Action): void {
    const current = visit.get();
    const next = action(current);
    if (next.progress !== current.progress) progress.set(next.progress);
    visit.set({ ...next, notices: [] });
    for (const { text, kind } of next.notices) notify(text, kind, { subject: 'academy' });
  }

  return {
    visit,
    tap(action) {
      if (performance.now() - tappedAt < DOUBLE_TAP_MS) return;
      tappedAt = performance.now();
      run(action);
    },
    move(next) {
      vector = next;
    },
    advance: (seconds) => run((current) => advance(current, vector, seconds)),
    mainAction() {
      // Never ignored itself, since sprinting takes fast taps.
      run((current) => promptOf(current).action(current));
      tappedAt = performance.now();
    },
  };
}
