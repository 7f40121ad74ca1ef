/*
 * The saved progress of the cadet game, with the values of a new player and a check for each
 * stored member. The rules read and replace it through `Visit.progress`.
 */
import { type Checks, isNumber, isPosition, isText, isTextList, type Position } from '../save/checks.ts';

/** The saved progress. */
export interface MilitaryState {
  cadetName: string;
  /** One of `RANKS`. */
  rank: string;
  stamina: number;
  trainingScore: number;
  /**
   * Null until a drill has been completed.
   */
  drillBestTimeSeconds: number | null;
  /** 0 to 100. */
  historyMastery: number;
  /** Ids in order of the first review, without repeats. */
  completedExhibits: readonly string[];
  /**
   * As x, height and z. A visit opens here.
   */
  playerPos: Position;
  /**
   * Absent until an order for the convoy has brought one.
   */
  scenarioOutcome?: string;
}

/** Lowest first. */
export const RANKS = ['Recruit', 'Cadet Corporal', 'Officer Cadet'];

export const MILITARY_DEFAULTS: MilitaryState = {
  cadetName: 'Ifeoma Danladi',
  rank: 'Recruit',
  stamina: 100,
  trainingScore: 0,
  drillBestTimeSeconds: null,
  historyMastery: 0,
  completedExhibits: [],
  playerPos: [0, 0, 0],
};

export const MILITARY_CHECKS: Checks<MilitaryState> = {
  cadetName: isText,
  rank: isText,
  stamina: isNumber,
  trainingScore: isNumber,
  // Null has to pass, being the value before the first completed drill.
  drillBestTimeSeconds: (value) => value === null || isNumber(value),
  historyMastery: isNumber,
  completedExhibits: isTextList,
  playerPos: isPosition,
  scenarioOutcome: isText,
};
