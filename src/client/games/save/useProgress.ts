import { useState } from 'react';
import { currentUserId } from '#/services/accountScope.ts';
import { createStore, useStore } from '#/services/lib/index.ts';
import { type GameSaveRecord, GameSaveStore, type StoryGame } from './GameSaveStore.ts';

export interface Progress<State> {
  /** The latest state, for code outside React such as the frame loop. */
  get(): State;
  /** Works out the new state from the current one and saves it. */
  change(next: (state: State) => State): void;
}

function openProgress<Game extends StoryGame>(game: Game) {
  // Kept, so that an account switch cannot save this progress for the next user.
  const userId = currentUserId();
  const store = createStore({ state: GameSaveStore.load(userId)[game] });
  const save = (state: GameSaveRecord[Game]) =>
    game === 'accusation'
      ? GameSaveStore.saveAccusation(state as GameSaveRecord['accusation'], userId)
      : GameSaveStore.saveMilitary(state as GameSaveRecord['military'], userId);
  const progress: Progress<GameSaveRecord[Game]> = {
    get: () => store.get().state,
    change(next) {
      const state = next(store.get().state);
      store.set({ state });
      save(state);
    },
  };
  return { store, progress };
}

/** A story game's progress for the signed-in user: the state to render, and the means to change it. */
export function useProgress<Game extends StoryGame>(game: Game): [GameSaveRecord[Game], Progress<GameSaveRecord[Game]>] {
  const [{ store, progress }] = useState(() => openProgress(game));
  return [useStore(store, ({ state }) => state), progress];
}
