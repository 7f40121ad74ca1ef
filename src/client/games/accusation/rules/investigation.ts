/*
 * Decides what the player can do at a spot, what the desk, the rebuttal and the hearing change,
 * and where to go next. An action takes the saved state and returns an outcome with only the parts
 * that change, and the caller applies it. Positions lead to actions through promptAt, while
 * objectiveOf derives the goal from the state alone.
 */
import type { AccusationState } from '../state.ts';
import { type Action, collect, shift } from './actions.ts';
import { DESK, STORY_NPCS } from './cast.ts';
import { talkTo } from './conversations.ts';
import { has, isReadyForHearing, isVindicated, NEEDED_FOR_REBUTTAL } from './evidence.ts';
import type { Spot } from './walk.ts';

/**
 * Both desk items are collected together, so ev_ride stands for the pair. The check keeps a second
 * search from adding the reputation and calm again.
 */
const inspectDesk: Action = (state) =>
  has(state, 'ev_ride')
    ? { notice: { text: 'Ride Telemetry already collected and verified.', kind: 'gold' } }
    : {
        state: shift(collect(state, 'ev_ride', 'ev_escrow'), { reputation: 15, stress: -10 }),
        notice: { text: 'Acquired: Ride Telemetry & Escrow Bank Audit!', kind: 'success' },
      };

export const postRebuttal: Action = (state) =>
  state.evidenceCollected.length >= NEEDED_FOR_REBUTTAL
    ? {
        state: shift(state, { socialSentiment: 15 }),
        notice: { text: 'Drafted and published fact-based rebuttal statement!', kind: 'success' },
      }
    : { notice: { text: 'Gather at least 2 pieces of verified evidence before posting a public rebuttal.', kind: 'gold' } };

/**
 * Moves the hearing on without touching the saved state, which changes only with the verdict.
 */
export const tenderEvidence: Action = () => ({ hearingStage: 1 });

/**
 * Sets fixed final values instead of shifting them, so every path ends with the same scores. The
 * spread keeps the collected evidence.
 */
export const receiveVerdict: Action = (state) => ({
  state: { ...state, resolutionStatus: 'vindicated', reputation: 98, stress: 5, socialSentiment: 94, chapter: 2 },
  hearingStage: 2,
  notice: { text: 'Hearing Complete: Full Public Vindication & Retraction Order Issued!', kind: 'success' },
});

/** The action offered where the player stands. */
export interface InteractionPrompt {
  label: string;
  action: Action;
}

const TALKING_DISTANCE = 2.5;

/**
 * Built once on loading, which keeps the identity of each prompt stable. Where reaches overlap,
 * the first entry wins, so people come before the desk.
 */
const PROMPTS: readonly (InteractionPrompt & Spot & { reach: number })[] = [
  ...STORY_NPCS.map((npc) => ({ label: `Talk to ${npc.name}`, action: talkTo(npc), x: npc.x, z: npc.z, reach: TALKING_DISTANCE })),
  { label: 'Inspect Desk Telemetry', action: inspectDesk, ...DESK, reach: 2.8 },
];

/** Always the same object for the same action. */
export const promptAt = ({ x, z }: Spot): InteractionPrompt | undefined =>
  PROMPTS.find((prompt) => Math.hypot(prompt.x - x, prompt.z - z) < prompt.reach);

export interface Objective {
  text: string;
  /** Where to go next. */
  target?: Spot;
}

export function objectiveOf(state: AccusationState): Objective {
  // Relies on the order of the cast: the barista first, the counsel third.
  const [barista, , counsel] = STORY_NPCS;
  // Must come before the hearing check, because the evidence still counts three or more after the
  // verdict.
  if (isVindicated(state)) return { text: 'Chapter 1 Cleared: Full Public Vindication granted! Chapter 2 is not out yet.' };
  if (isReadyForHearing(state))
    return { text: 'Take your evidence to Barrister Ojo at the legal chambers and start the formal hearing.', target: counsel };
  return {
    text: 'Gather 3 pieces of evidence: ask Sunny, the barista at the café, and search the desk at your apartment.',
    target: has(state, 'ev_cctv') ? DESK : barista,
  };
}
