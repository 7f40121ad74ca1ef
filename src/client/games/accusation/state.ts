import { type Checks, isNumber, isPosition, isText, isTextList, isTextMap, type Position } from '../save/checks.ts';

/** Including those that are not out yet. */
export const CHAPTERS = 3;
/** The last one that is out. Its verdict saves the next chapter's number. */
export const LAST_CHAPTER = 1;

/** The saved progress. */
export interface AccusationState {
  characterName: string;
  /** 0 to 100. */
  reputation: number;
  stress: number;
  cash: number;
  day: number;
  timeOfDay: string;
  /** Ids in order of collection, without repeats. */
  evidenceCollected: readonly string[];
  /** By character id. */
  witnessStatements: Readonly<Record<string, 'friendly' | 'neutral'>>;
  /** 0 to 100. */
  socialSentiment: number;
  chapter: number;
  playerPos: Position;
  resolutionStatus?: string;
}

export const ACCUSATION_DEFAULTS: AccusationState = {
  characterName: 'Tola Adebanwo',
  reputation: 60,
  stress: 25,
  cash: 18500,
  day: 1,
  timeOfDay: 'Morning',
  evidenceCollected: [],
  witnessStatements: {},
  socialSentiment: 28,
  chapter: 1,
  playerPos: [0, 0, 0],
};

export const ACCUSATION_CHECKS: Checks<AccusationState> = {
  characterName: isText,
  reputation: isNumber,
  stress: isNumber,
  cash: isNumber,
  day: isNumber,
  timeOfDay: isText,
  evidenceCollected: isTextList,
  witnessStatements: isTextMap,
  socialSentiment: isNumber,
  chapter: isNumber,
  playerPos: isPosition,
  resolutionStatus: isText,
};
