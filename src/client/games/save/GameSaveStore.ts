import { createStore, type Store } from '#/services/lib/index.ts';
import { STORY_GAMES, STORY_IDS, type StoryId, type StoryStates } from '../games.ts';
import { complete } from './checks.ts';

export interface GameSaveRecord extends StoryStates {
  version: 1;
  /** Epoch milliseconds. */
  lastPlayed: number;
}

const getKey = (userId?: string): string => `kelumi_games_save_v1_${userId?.trim() || 'guest_player'}`;

function readStored(userId?: string): Partial<GameSaveRecord> {
  try {
    const text = window.localStorage.getItem(getKey(userId));
    if (text) {
      const stored = JSON.parse(text);
      if (stored.version === 1) return stored;
    }
  } catch (error) {
    console.warn('Failed to read game save from storage:', error);
  }
  return {};
}

function load(userId?: string): GameSaveRecord {
  const stored = readStored(userId);
  const stateOf = <Id extends StoryId>(id: Id) => complete(stored[id], STORY_GAMES[id].defaults, STORY_GAMES[id].checks);
  const states = Object.fromEntries(STORY_IDS.map((id) => [id, stateOf(id)])) as unknown as StoryStates;
  return { version: 1, lastPlayed: Date.now(), ...stored, ...states };
}

/** Reads the stored record first, so that the other games' parts stay as they are. */
function save(change: Partial<StoryStates>, userId: string | undefined, failure: string): GameSaveRecord {
  const record = { ...load(userId), ...change, lastPlayed: Date.now() };
  try {
    window.localStorage.setItem(getKey(userId), JSON.stringify(record));
  } catch (error) {
    console.warn(failure, error);
  }
  return record;
}

/** The story games' progress, kept on this device in one record per user. Without an id, it belongs to a guest. */
export const GameSaveStore = {
  getKey,
  load,
  saveGame: <Id extends StoryId>(game: Id, state: StoryStates[Id], userId?: string): void =>
    void save({ [game]: state }, userId, `Failed to persist ${STORY_GAMES[game].name} save:`),
  /** Returns the new record, also if it could not be stored. */
  resetGame: (game: StoryId, userId?: string): GameSaveRecord =>
    save({ [game]: { ...STORY_GAMES[game].defaults } }, userId, 'Failed to reset game save:'),
};

/** A game's progress, saved on every change. */
export function openProgress<Id extends StoryId>(game: Id, userId: string): Store<StoryStates[Id]> {
  const saved: StoryStates = load(userId);
  const progress = createStore(saved[game]);
  progress.subscribe((state) => GameSaveStore.saveGame(game, state, userId));
  return progress;
}
