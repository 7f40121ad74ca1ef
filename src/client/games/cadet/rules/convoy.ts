/*
 * Holds the convoy scenario as data: the dispatch, and for each course its label, verdict and
 * effect on the saved progress. Each `apply` returns a new state and leaves the one it is given
 * untouched.
 */
import type { MilitaryState } from '../state.ts';

export interface Scenario {
  isOpen: boolean;
  /** The commandant's verdict, until it is confirmed. */
  outcome: string | null;
}

export const NEW_SCENARIO: Scenario = { isOpen: false, outcome: null };

export const DISPATCH = [
  '“Stand easy, cadet. 05:40, and the river has already beaten us once today. A humanitarian convoy with medical supplies has halted at the crossing: flash floods, and the main bridge is under water.',
  'Eleven trucks, thirty people, and insulin that does not like the sun. The column commander is on the radio and wants one clear instruction. Yours.”',
];

export interface Choice {
  course: string;
  outcome: string;
  /**
   * Only the ridge has one, so readers must expect it to be absent.
   */
  notice?: string;
  apply(state: MilitaryState): MilitaryState;
}

/**
 * The score never drops below zero: 30 points with -50 give 0, while 200 give 150.
 */
const award = (state: MilitaryState, points: number) => Math.max(0, state.trainingScore + points);

export const CHOICES = {
  ridge: {
    course: 'Send scouts ahead, and lead the convoy round the river by the rocky northern ridge.',
    outcome:
      '“Your scouts found the ridge dry. The convoy reached the clinic two hours early, without a loss. I do not hand out praise before breakfast, so listen closely: commended.”',
    notice: 'Promotion to Officer Cadet & Academy Commendation Awarded!',
    // The only course that changes the rank, which it sets directly, without the steps that
    // `gradeExam` goes through.
    apply: (state) => ({
      ...state,
      trainingScore: award(state, 200),
      rank: 'Officer Cadet',
      scenarioOutcome: 'Northern Ridge Commendation',
    }),
  },
  perimeter: {
    course: 'Hold a 360-degree defensive perimeter while the engineers bring a pontoon bridge.',
    outcome:
      '“Disciplined and measured. They watched every side, drank my engineers’ tea, and crossed at noon. All aid delivered safely. Slower than I like, safer than I feared.”',
    apply: (state) => ({ ...state, trainingScore: award(state, 120), scenarioOutcome: 'Defensive Perimeter Protocol' }),
  },
  cross: {
    course: 'Cross now, heavy vehicles first, before the water rises any further.',
    outcome:
      '“You took a risk, and the river took a truck. The rear fuel carrier is stranded mid-stream with its crew on the roof. They will be home for supper. That was luck, cadet, not command.”',
    // Costs points but leaves `scenarioOutcome` as it was, so an outcome recorded earlier
    // survives.
    apply: (state) => ({ ...state, trainingScore: award(state, -50) }),
  },
} satisfies Record<string, Choice>;

/**
 * `satisfies` checks every entry against `Choice` without widening the keys, so this stays the
 * union of the three names and a new course joins it by itself.
 */
export type Course = keyof typeof CHOICES;
