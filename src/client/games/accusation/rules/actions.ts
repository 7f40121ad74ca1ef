import type { ToastKind } from '#/services/lib/index.ts';
import type { AccusationState } from '../state.ts';
import type { StoryNpc } from './cast.ts';

/** Whatever the player can do is an action: it works out its effects from the current progress and changes nothing itself. */
export type Action = (state: AccusationState) => Outcome;

export interface Outcome {
  /** The new progress, if it changed. */
  state?: AccusationState;
  notice?: { text: string; kind: ToastKind };
  /** Starts a new conversation. */
  conversation?: Conversation;
  /** Continues the conversation. */
  reply?: DialogueEntry;
  hearingStage?: HearingStage;
  /** Opens a panel in place of the open one. Null only closes it. */
  panel?: Panel | null;
}

export interface DialogueEntry {
  speaker: string;
  text: string;
  options: readonly DialogueOption[];
}

export interface DialogueOption {
  label: string;
  action: Action;
}

export interface Conversation {
  npc: StoryNpc;
  log: readonly DialogueEntry[];
}

export type Panel = 'dialogue' | 'phone' | 'dossier' | 'hearing';
/** 0: the question, 1: the evidence is examined, 2: the verdict. */
export type HearingStage = 0 | 1 | 2;

/** What lasts until the player leaves the game. */
export interface Visit {
  panel: Panel | null;
  /** The last one, also after its panel has closed. */
  conversation: Conversation | null;
  hearingStage: HearingStage;
}

export const NEW_VISIT: Visit = { panel: null, conversation: null, hearingStage: 0 };

export function visitAfter(visit: Visit, { conversation, reply, hearingStage, panel }: Outcome): Visit {
  const current = conversation ?? visit.conversation;
  return {
    panel: panel === undefined ? visit.panel : panel,
    conversation: current && reply ? { ...current, log: [...current.log, reply] } : current,
    hearingStage: hearingStage ?? visit.hearingStage,
  };
}

export const open =
  (panel: Panel): Action =>
  () => ({ panel });
export const close: Action = () => ({ panel: null });

interface Mood {
  reputation?: number;
  stress?: number;
  socialSentiment?: number;
}

/** Adds the given amounts. Reputation and sentiment stop at 100, and stress at 0. */
export const shift = (state: AccusationState, { reputation = 0, stress = 0, socialSentiment = 0 }: Mood): AccusationState => ({
  ...state,
  reputation: Math.min(100, state.reputation + reputation),
  stress: Math.max(0, state.stress + stress),
  socialSentiment: Math.min(100, state.socialSentiment + socialSentiment),
});

export const collect = (state: AccusationState, ...evidence: string[]): AccusationState => ({
  ...state,
  evidenceCollected: [...new Set([...state.evidenceCollected, ...evidence])],
});

export const testify = (state: AccusationState, witness: StoryNpc['id'], tone: 'friendly' | 'neutral'): AccusationState => ({
  ...state,
  witnessStatements: { ...state.witnessStatements, [witness]: tone },
});
