/** Progress in the accusation game. */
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
  /**
   * Has no default, so it stays absent until the game sets it. The same holds for
   * `scenarioOutcome`.
   */
  resolutionStatus?: string;
}

/** Progress in the cadet game. */
export interface MilitaryState {
  cadetName: string;
  rank: string;
  stamina: number;
  trainingScore: number;
  /**
   * Null as long as no time has been recorded.
   */
  drillBestTimeSeconds: number | null;
  /** 0 to 100. */
  historyMastery: number;
  /** Ids in order of the first review, without repeats. */
  completedExhibits: readonly string[];
  playerPos: Position;
  scenarioOutcome?: string;
}

/** x, y and z. */
export type Position = readonly [number, number, number];

/**
 * Serves both as the state of a new game and as the source for each member that fails its check.
 * Copies made by spreading share the nested lists, so a change must replace a list instead of
 * adding to it.
 */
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

type Check = (value: unknown) => boolean;
/**
 * Optional members lose their `?` here, so leaving out the check for `resolutionStatus` is a
 * compile error.
 */
type Checks<State> = { [Name in keyof State]-?: Check };

const isText: Check = (value) => typeof value === 'string';
/**
 * JSON writes NaN and the infinities as null, which fails here and brings back the default.
 */
const isNumber: Check = (value) => Number.isFinite(value);
const isTextList: Check = (value) => Array.isArray(value) && value.every(isText);
/**
 * May use isObject before its declaration, because the body runs only when called, after the
 * module has loaded.
 */
const isTextMap: Check = (value) => isObject(value) && Object.values(value).every(isText);
const isPosition: Check = (value) => Array.isArray(value) && value.length === 3 && value.every(isNumber);
const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null && !Array.isArray(value);

const ACCUSATION_CHECKS: Checks<AccusationState> = {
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

const MILITARY_CHECKS: Checks<MilitaryState> = {
  cadetName: isText,
  rank: isText,
  stamina: isNumber,
  trainingScore: isNumber,
  // Null is a proper value here, so isNumber alone would not do.
  drillBestTimeSeconds: (value) => value === null || isNumber(value),
  historyMastery: isNumber,
  completedExhibits: isTextList,
  playerPos: isPosition,
  scenarioOutcome: isText,
};

/** Replaces missing and wrongly typed members by those of `defaults`. */
function complete<State extends object>(stored: unknown, defaults: State, checks: Checks<State>): State {
  // Lists, null and plain values count as no progress at all. The copy keeps callers from getting
  // the defaults object itself.
  if (!isObject(stored)) return { ...defaults };
  // A name without a check passes unexamined, so members unknown to the state survive loading.
  const isValid = ([name, value]: [string, unknown]) => !Object.hasOwn(checks, name) || checks[name as keyof State](value);
  // With a stored chapter of 2 and a reputation of 'high', the result has chapter 2 and the
  // default reputation 60.
  return { ...defaults, ...Object.fromEntries(Object.entries(stored).filter(isValid)) };
}

/**
 * Ties the defaults to their checks, so a caller cannot pair them wrongly.
 */
export const completeAccusation = (stored: unknown): AccusationState => complete(stored, ACCUSATION_DEFAULTS, ACCUSATION_CHECKS);
export const completeMilitary = (stored: unknown): MilitaryState => complete(stored, MILITARY_DEFAULTS, MILITARY_CHECKS);
