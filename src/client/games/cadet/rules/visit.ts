import { type MoveVector, STILL } from '../../story/moveVector.ts';
import type { MilitaryState } from '../state.ts';
import { CHOICES, type Choice, type Course, NEW_SCENARIO, type Scenario } from './convoy.ts';
import {
  completeDrill,
  DRILL_CHECKPOINTS,
  type Drill,
  distance,
  drillClock,
  isTargetReached,
  NO_DRILL,
  type Spot,
  targetOf,
} from './drill.ts';
import { answerQuestion, EXAM_QUESTIONS, type Exam, endFeedback, gradeExam, NEW_EXAM } from './exam.ts';
import { completeExhibit, EXHIBIT_CATALOG, type ExhibitItem } from './exhibits.ts';
import { COMMANDANT, INSTRUCTOR, STATIONS } from './places.ts';

interface Notice {
  text: string;
  kind: 'success' | 'gold';
}

export interface Cadet extends Spot {
  /** The angle about the vertical axis. */
  facing: number;
  isWalking: boolean;
  /** What is left of the current burst. */
  sprintSeconds: number;
}

/** One visit to the academy, from opening the game to leaving it. Only `progress` is saved. */
export interface Visit {
  progress: MilitaryState;
  cadet: Cadet;
  drill: Drill;
  exam: Exam;
  scenario: Scenario;
  /** The one being shown. */
  exhibit: ExhibitItem | null;
  /** Not shown yet. */
  notices: readonly Notice[];
}

export type Action = (visit: Visit) => Visit;

interface InteractionPrompt {
  label: string;
  action: Action;
}

const WALKING_SPEED = 8;
const SPRINT_FACTOR = 1.5;
/** Longer than the delay before a held key repeats, so that holding it sprints on. */
const SPRINT_SECONDS = 0.9;
/** The grounds end here, on both axes. */
const EDGE = 28;
/** Joystick movements below this are ignored. */
const DEAD_ZONE = 0.05;

export function openVisit(progress: MilitaryState): Visit {
  const [x, , z] = progress.playerPos;
  return {
    progress,
    cadet: { x, z, facing: 0, isWalking: false, sprintSeconds: 0 },
    drill: NO_DRILL,
    exam: NEW_EXAM,
    scenario: NEW_SCENARIO,
    exhibit: null,
    notices: [],
  };
}

const say = (visit: Visit, text: string, kind: Notice['kind'] = 'success'): Visit => ({
  ...visit,
  notices: [...visit.notices, { text, kind }],
});

const startDrill: Action = (visit) =>
  say({ ...visit, drill: { ...NO_DRILL, isRunning: true } }, 'Obstacle Agility Drill Initiated! Sprint to Checkpoint Alpha.', 'gold');

export const toggleDrill: Action = (visit) =>
  visit.drill.isRunning ? { ...visit, drill: { ...visit.drill, isRunning: false } } : startDrill(visit);

const sprint: Action = (visit) => ({ ...visit, cadet: { ...visit.cadet, sprintSeconds: SPRINT_SECONDS } });

function clearCheckpoint(visit: Visit): Visit {
  const { drill, progress } = visit;
  const next = DRILL_CHECKPOINTS[drill.target + 1];
  if (next) {
    const text = `Cleared ${targetOf(drill).label}! Next: ${next.label}`;
    return say({ ...visit, drill: { ...drill, target: drill.target + 1 } }, text);
  }
  const seconds = drillClock(drill);
  return say(
    { ...visit, drill: { ...drill, isRunning: false }, progress: completeDrill(progress, seconds) },
    `Drill Completed in ${seconds}s! +150 Training Points awarded.`,
  );
}

function reviewExhibit(visit: Visit, id: string): Visit {
  const exhibit = EXHIBIT_CATALOG.get(id);
  if (!exhibit) return visit;
  return say({ ...visit, exhibit, progress: completeExhibit(visit.progress, id) }, `Reviewed Exhibit: ${exhibit.title}`);
}

function finishFeedback(visit: Visit): Visit {
  const exam = endFeedback(visit.exam);
  if (!exam.isFinished) return { ...visit, exam };
  return say(
    { ...visit, exam, progress: gradeExam(visit.progress, exam.score) },
    `Knowledge Exam Finished: ${exam.score}/${EXAM_QUESTIONS.length} Score`,
  );
}

/** An attempt that was closed right after its last answer is graded first. */
const openExam: Action = (visit) => ({
  ...(visit.exam.feedback ? finishFeedback(visit) : visit),
  exam: { ...NEW_EXAM, isOpen: true },
});

export const answerExam = (visit: Visit, option: number): Visit => ({ ...visit, exam: answerQuestion(visit.exam, option) });

const openScenario: Action = (visit) => ({ ...visit, scenario: { ...visit.scenario, isOpen: true } });

export function commandConvoy(visit: Visit, course: Course): Visit {
  if (visit.scenario.outcome) return visit;
  const { apply, outcome, notice }: Choice = CHOICES[course];
  const commanded = { ...visit, progress: apply(visit.progress), scenario: { ...visit.scenario, outcome } };
  return notice ? say(commanded, notice) : commanded;
}

export const confirmReport: Action = (visit) => ({ ...visit, scenario: NEW_SCENARIO });

/** An unconfirmed outcome stays, and so does the exam's pending step. */
export const closePanel: Action = (visit) => ({
  ...visit,
  exhibit: null,
  exam: { ...visit.exam, isOpen: false },
  scenario: { ...visit.scenario, isOpen: false },
});

export const isPanelOpen = ({ exhibit, exam, scenario }: Visit): boolean => exhibit !== null || exam.isOpen || scenario.isOpen;

/** Where several places are in reach, the first is offered. */
const PLACES: readonly (Spot & InteractionPrompt & { reach: number })[] = [
  { ...COMMANDANT, reach: 2.5, label: `${COMMANDANT.name} (Tactical Scenario)`, action: openScenario },
  { ...INSTRUCTOR, reach: 2.5, label: `${INSTRUCTOR.name} (Reviewed Knowledge Test)`, action: openExam },
  ...Object.entries(STATIONS).map(([id, station]) => ({
    ...station,
    reach: 2.8,
    action: (visit: Visit) => reviewExhibit(visit, id),
  })),
];

const SPRINT: InteractionPrompt = { label: 'Sprint', action: sprint };
const START_DRILL: InteractionPrompt = { label: 'Start Obstacle Drill', action: startDrill };

/** What the main button does here and now. */
export function promptOf({ cadet, drill }: Visit): InteractionPrompt {
  // The button is being tapped or held: it must not open a panel on the way, nor start the next drill at the finish.
  if (cadet.sprintSeconds > 0) return SPRINT;
  return PLACES.find((place) => distance(cadet, place) < place.reach) ?? (drill.isRunning ? SPRINT : START_DRILL);
}

/** The running drill's checkpoint, or else the first place that still has something to offer, in the order of the instructions. */
export function goalOf({ drill, progress }: Visit): Spot | null {
  if (drill.isRunning) return targetOf(drill);
  const exhibit = Object.entries(STATIONS).find(([id]) => !progress.completedExhibits.includes(id));
  if (exhibit) return exhibit[1];
  if (progress.rank !== 'Officer Cadet') return INSTRUCTOR;
  return progress.scenarioOutcome ? null : COMMANDANT;
}

const clampToGrounds = (value: number): number => Math.min(EDGE, Math.max(-EDGE, value));

function walk(cadet: Cadet, { x, y }: MoveVector, seconds: number): Cadet {
  const sprintSeconds = Math.max(0, cadet.sprintSeconds - seconds);
  if (Math.abs(x) <= DEAD_ZONE && Math.abs(y) <= DEAD_ZONE) return { ...cadet, sprintSeconds, isWalking: false };
  const step = seconds * WALKING_SPEED * (cadet.sprintSeconds > 0 ? SPRINT_FACTOR : 1);
  return {
    x: clampToGrounds(cadet.x + x * step),
    z: clampToGrounds(cadet.z + y * step),
    facing: Math.atan2(x, y),
    isWalking: true,
    sprintSeconds,
  };
}

/** Plays on for the given time, which is at most a few tenths of a second. The cadet stands still behind an open panel. */
export function advance(visit: Visit, vector: MoveVector, seconds: number): Visit {
  let next: Visit = { ...visit, cadet: walk(visit.cadet, isPanelOpen(visit) ? STILL : vector, seconds) };
  const { drill, exam } = next;
  if (drill.isRunning) next = { ...next, drill: { ...drill, elapsedSeconds: drill.elapsedSeconds + seconds } };
  if (isTargetReached(next.drill, next.cadet)) next = clearCheckpoint(next);
  if (exam.feedback) {
    const secondsLeft = exam.secondsLeft - seconds;
    next = secondsLeft > 0 ? { ...next, exam: { ...exam, secondsLeft } } : finishFeedback(next);
  }
  return next;
}
