/*
 * Holds the catalogue of evidence texts and the questions that the rules ask of a saved game.
 * Progress is kept as ids in state.evidenceCollected, and the checks read that list without
 * looking anything up in the catalogue.
 */
import type { AccusationState } from '../state.ts';

export interface EvidenceItem {
  id: string;
  title: string;
  source: string;
  description: string;
  reliability: string;
}

/**
 * Every key repeats the id of its item, so a new entry needs the same id in both places.
 */
export const EVIDENCE_CATALOG: Readonly<Record<string, EvidenceItem>> = {
  ev_cctv: {
    id: 'ev_cctv',
    title: 'Café Timestamp & CCTV Log',
    source: 'Sunny Ekpo, at the Buka Brew café',
    description: 'A receipt and a camera log put you on the corner stool from 8:15 PM to 9:30 PM that night, nursing one flat white.',
    reliability: 'Crucial',
  },
  ev_ride: {
    id: 'ev_ride',
    title: 'Verified Ride Share Telemetry',
    source: 'Phone Digital History',
    description: 'The GPS log of your ride has you home at 9:48 PM, an arrival for which the accuser’s timeline has no room.',
    reliability: 'High',
  },
  ev_escrow: {
    id: 'ev_escrow',
    title: 'Official Escrow Bank Audit',
    source: 'Barrister Ojo and the financial ledger',
    description: 'A signed bank statement shows every naira of the Sound Yard fund exactly where it was: in escrow, untouched.',
    reliability: 'Verified',
  },
  ev_deposition: {
    id: 'ev_deposition',
    title: 'Signed Statement of Ronke Alade',
    source: 'Ronke Alade, your colleague and media strategist',
    description: 'She swears that you were on a video call with her at the time alleged, and that the lighting was terrible.',
    reliability: 'High',
  },
};

/** What the tribunal wants to see before it sits. */
const NEEDED_FOR_HEARING = 3;
/**
 * One less than the hearing needs, so the two finds from the desk are enough for a rebuttal.
 */
export const NEEDED_FOR_REBUTTAL = 2;

export const has = (state: AccusationState, evidence: string): boolean => state.evidenceCollected.includes(evidence);
/**
 * Counts ids without asking which they are, so it relies on the list having no repeats.
 */
export const isReadyForHearing = (state: AccusationState): boolean => state.evidenceCollected.length >= NEEDED_FOR_HEARING;
export const isVindicated = (state: AccusationState): boolean => state.resolutionStatus === 'vindicated';
