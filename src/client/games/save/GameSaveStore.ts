import {
  ACCUSATION_DEFAULTS,
  type AccusationState,
  completeAccusation,
  completeMilitary,
  MILITARY_DEFAULTS,
  type MilitaryState,
} from './gameStates.ts';

export interface GameSaveRecord {
  version: 1;
  /** Epoch milliseconds. */
  lastPlayed: number;
  accusation: AccusationState;
  military: MilitaryState;
}

export type StoryGame = 'accusation' | 'military';

const DEFAULTS = { accusation: ACCUSATION_DEFAULTS, military: MILITARY_DEFAULTS };

const getKey = (userId?: string): string => `kelumi_games_save_v1_${userId?.trim() || 'guest_player'}`;

function load(userId?: string): GameSaveRecord {
  try {
    const text = window.localStorage.getItem(getKey(userId));
    if (text) {
      const stored = JSON.parse(text);
      if (stored.version === 1) {
        return { ...stored, accusation: completeAccusation(stored.accusation), military: completeMilitary(stored.military) };
      }
    }
  } catch (error) {
    console.warn('Failed to read game save from storage:', error);
  }
  return { version: 1, lastPlayed: Date.now(), accusation: { ...ACCUSATION_DEFAULTS }, military: { ...MILITARY_DEFAULTS } };
}

/** Reads the stored record first, so that the other game's part stays as it is. */
function save(change: Partial<GameSaveRecord>, userId: string | undefined, failure: string): GameSaveRecord {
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
  saveAccusation: (accusation: AccusationState, userId?: string): void =>
    void save({ accusation }, userId, 'Failed to persist Accusation save:'),
  saveMilitary: (military: MilitaryState, userId?: string): void => void save({ military }, userId, 'Failed to persist Military save:'),
  /** Returns the new record, also if it could not be stored. */
  resetGame: (game: StoryGame, userId?: string): GameSaveRecord =>
    save({ [game]: { ...DEFAULTS[game] } }, userId, 'Failed to reset game save:'),
};
