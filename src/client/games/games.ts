import { type OnDemand, onDemand } from '#/client/kit/index.ts';
import { ACCUSATION_CHECKS, ACCUSATION_DEFAULTS, type AccusationState, CHAPTERS, LAST_CHAPTER } from './accusation/state.ts';
import { MILITARY_CHECKS, MILITARY_DEFAULTS, type MilitaryState, RANKS } from './cadet/state.ts';
import type { Checks } from './save/checks.ts';
import type { StoryProps } from './story/StoryFrame.tsx';

/** What each story game saves. A game's id is also the name of its part in the stored record. */
export interface StoryStates {
  accusation: AccusationState;
  military: MilitaryState;
}

export type StoryId = keyof StoryStates;

interface StoryGame<State extends object> {
  /** In notices about its progress. */
  name: string;
  /** URL of the picture on its card. */
  cover: string;
  /** How many chapters or ranks there are. */
  steps: number;
  /** Where a reset leads, in its notice. */
  beginning: string;
  card(state: State): StoryCardTexts;
  /** The progress of a new player. */
  defaults: State;
  /** Members that change by merely looking around. If nothing else has changed, a reset offers no "Undo". */
  notProgress?: readonly (keyof State)[];
  /** Stored members that fail their check are replaced by the defaults. */
  checks: Checks<State>;
  Screen: OnDemand<StoryProps<State>>;
}

interface StoryCardTexts {
  title: string;
  subtitle: string;
  premise: string;
  badge: string;
  /** How many of the game's steps the player has reached. */
  step: number;
  startLabel: string;
}

/** In the order of the hub. The hub and the save store follow from these rows. */
export const STORY_GAMES: { [Id in StoryId]: StoryGame<StoryStates[Id]> } = {
  accusation: {
    name: 'Accusation',
    cover: '/games/accusation.jpg',
    steps: CHAPTERS,
    beginning: 'Chapter 1',
    card: ({ chapter }) => ({
      title: 'THE ACCUSATION',
      subtitle: 'Investigation & Social Survival',
      badge: `Ch. ${chapter}/${CHAPTERS}`,
      step: chapter,
      ...(chapter > LAST_CHAPTER
        ? {
            premise: 'The tribunal has cleared your name. Chapter 2 is not out yet.',
            startLabel: 'Revisit the Street',
          }
        : {
            premise:
              'The internet says you ran off with the escrow money. Question your colleagues, gather the evidence and clear your name.',
            startLabel: 'Resume Investigation',
          }),
    }),
    defaults: ACCUSATION_DEFAULTS,
    notProgress: ['playerPos'],
    checks: ACCUSATION_CHECKS,
    Screen: onDemand(() => import('./accusation/AccusationGame.tsx')),
  },
  military: {
    name: 'Military',
    cover: '/games/cadet.jpg',
    steps: RANKS.length,
    beginning: 'Chapter 1',
    card: ({ rank }) => ({
      title: 'MILITARY CADET SIM',
      subtitle: 'Tactical Training Academy',
      premise:
        'Obstacle drills against the clock, tactical decisions under pressure, and a leadership ceremony worth polishing your boots for.',
      badge: rank,
      step: RANKS.indexOf(rank) + 1,
      startLabel: 'Enter Academy',
    }),
    defaults: MILITARY_DEFAULTS,
    notProgress: ['playerPos'],
    checks: MILITARY_CHECKS,
    Screen: onDemand(() => import('./cadet/MilitaryAcademyGame.tsx')),
  },
};

export const STORY_IDS = Object.keys(STORY_GAMES) as StoryId[];

/** The race has a card of its own, `RaceCard`, and keeps no progress. */
export const GAMES = {
  lagos_extraction: { Screen: onDemand(() => import('./race/LagosExtractionGame.tsx')) },
  ...STORY_GAMES,
};

export type GameId = keyof typeof GAMES;
