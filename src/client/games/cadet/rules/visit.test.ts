/*
 * Plays visits through the functions of `visit.ts` as a player would: open one at a spot, press
 * the main button, let time pass. No real clock runs, so the drill clock and the exam feedback
 * move on only by the frames fed to `advance`. The functions return a new visit instead of
 * changing theirs, which lets a test branch from an earlier visit and compare the outcomes.
 */
import { expect, test } from 'vitest';
import { STILL } from '../../story/moveVector.ts';
import { MILITARY_DEFAULTS, type MilitaryState } from '../state.ts';
import type { Course } from './convoy.ts';
import { drillClock, type Spot, targetOf } from './drill.ts';
import { EXAM_QUESTIONS } from './exam.ts';
import { COMMANDANT, INSTRUCTOR, STATIONS } from './places.ts';
import {
  advance,
  answerExam,
  closePanel,
  commandConvoy,
  confirmReport,
  goalOf,
  openVisit,
  promptOf,
  toggleDrill,
  type Visit,
} from './visit.ts';

/**
 * In seconds. `advance` is meant for short steps, so longer times are split into frames of this
 * length.
 */
const FRAME = 1 / 60;

/**
 * The spot wins over a `playerPos` in the given progress. Places count by distance, so the spot
 * also decides what `act` will do.
 */
const at = ({ x, z }: Spot, progress: Partial<MilitaryState> = {}): Visit =>
  openVisit({ ...MILITARY_DEFAULTS, ...progress, playerPos: [x, 0, z] });
/**
 * Presses the main button. The effect depends on the visit: a panel within reach of a place,
 * otherwise a sprint or the start of a drill.
 */
const act = (visit: Visit): Visit => promptOf(visit).action(visit);
const texts = ({ notices }: Visit): string[] => notices.map(({ text }) => text);

/**
 * Lets time pass without joystick input, so the cadet stays put while the clocks run.
 */
function wait(visit: Visit, seconds: number): Visit {
  let next = visit;
  for (let frame = 0; frame < seconds / FRAME; frame++) next = advance(next, STILL, FRAME);
  return next;
}

/** Runs from checkpoint to checkpoint until the drill ends. */
function runDrill(start: Visit): Visit {
  // The start must already have its drill running, or the loop ends at once.
  let visit = start;
  // The limit of 60 seconds of play, 3600 frames, makes a drill that cannot finish fail the test
  // instead of hanging it.
  for (let frame = 0; visit.drill.isRunning && frame < 60 / FRAME; frame++) {
    const { x, z } = targetOf(visit.drill);
    // Dividing by the distance gives a vector of length 1, hence the full walking speed. The
    // vector's `y` moves the cadet along `z`.
    const length = Math.hypot(x - visit.cadet.x, z - visit.cadet.z);
    visit = advance(visit, { x: (x - visit.cadet.x) / length, y: (z - visit.cadet.z) / length }, FRAME);
  }
  return visit;
}

test('a drill leads past the four checkpoints, and a slower one keeps the best time', () => {
  // No place is within reach here, so the main button starts the drill.
  const first = runDrill(act(at({ x: -8, z: -8 })));
  // The same clock supplies the time in the notice and the best time, so the comparisons below are
  // exact.
  const seconds = drillClock(first.drill);
  expect(texts(first)).toEqual([
    'Obstacle Agility Drill Initiated! Sprint to Checkpoint Alpha.',
    'Cleared Checkpoint Alpha! Next: Checkpoint Bravo (Low Hurdle)',
    'Cleared Checkpoint Bravo (Low Hurdle)! Next: Checkpoint Charlie (Sprint Zone)',
    'Cleared Checkpoint Charlie (Sprint Zone)! Next: Checkpoint Delta (Finish Gate)',
    `Drill Completed in ${seconds}s! +150 Training Points awarded.`,
  ]);
  expect(first.progress).toMatchObject({ trainingScore: 150, drillBestTimeSeconds: seconds });

  // The first drill has ended, so the toggle starts a new one. The five seconds of standing count
  // and make it the slower run.
  const second = runDrill(wait(toggleDrill(first), 5));
  expect(drillClock(second.drill)).toBeGreaterThan(seconds);
  // Points are awarded for both runs, 150 + 150, while the best time stays that of the first.
  expect(second.progress).toMatchObject({ trainingScore: 300, drillBestTimeSeconds: seconds });
});

test('during a drill, the main button sprints for a moment, and aborting awards nothing', () => {
  // The cadet starts within reach of the first checkpoint and clears it without a step, so the
  // target is already 1.
  const running = wait(act(at({ x: -14, z: -10 })), 1);
  expect(running.drill).toMatchObject({ isRunning: true, target: 1 });
  const east = { x: 1, y: 0 };
  // In 0.1 seconds, walking covers 0.8 and sprinting 1.2.
  const walked = advance(running, east, 0.1);
  const sprinted = advance(act(running), east, 0.1);
  expect(sprinted.cadet.x).toBeGreaterThan(walked.cadet.x);
  // A sprint changes only the cadet. The drill's clock and target move on as they do for a walker.
  expect(sprinted.drill).toEqual(walked.drill);
  // The burst lasts 0.9 seconds, so after another second it is over and the step is back to 0.1 ×
  // 8 = 0.8.
  expect(advance(wait(sprinted, 1), east, 0.1).cadet.x - sprinted.cadet.x).toBeCloseTo(0.8);

  // The further second shows that the clock stands still after aborting.
  const aborted = wait(toggleDrill(sprinted), 1);
  expect(aborted.drill).toMatchObject({ isRunning: false, target: 1, elapsedSeconds: sprinted.drill.elapsedSeconds });
  // The very same object: neither starting nor aborting a drill touches the progress.
  expect(aborted.progress).toBe(running.progress);
});

/** Answers the current question; a wrong answer is the one after the right one. */
const answer = (visit: Visit, isRight: boolean): Visit =>
  answerExam(visit, ((EXAM_QUESTIONS[visit.exam.question]?.correctIdx ?? 0) + (isRight ? 0 : 1)) % 4);

test.each([
  ['Recruit', 4, 'Officer Cadet', 200],
  ['Recruit', 3, 'Cadet Corporal', 150],
  ['Recruit', 2, 'Recruit', 100],
  ['Cadet Corporal', 3, 'Cadet Corporal', 150],
])('the exam turns a %s with %d right answers into %s, with %d points', (rank, right, nextRank, points) => {
  // Standing at the instructor puts the exam on the main button.
  let visit = act(at(INSTRUCTOR, { rank }));
  for (const index of EXAM_QUESTIONS.keys()) {
    // The first `right` questions are answered correctly and the others wrongly.
    visit = answer(visit, index < right);
    // A second tap on an option does not count.
    expect(answer(visit, true)).toEqual(visit);
    // Outlasts the feedback, which leads to the next question or, after the last one, to the
    // grading.
    visit = wait(visit, 1.9);
  }
  expect(visit.exam).toMatchObject({ isFinished: true, score: right });
  // Each right answer brings 50 points. Two right answers leave the rank as it was.
  expect(visit.progress).toMatchObject({ rank: nextRank, trainingScore: points });
  expect(texts(visit)).toEqual([`Knowledge Exam Finished: ${right}/4 Score`]);
});

test('the step after an answer belongs to its attempt', () => {
  // Closed while the feedback is still showing, so the step to the next question is pending.
  const closed = closePanel(answer(act(at(INSTRUCTOR)), true));
  // Time goes on behind the closed panel, and the answer's step is still taken.
  expect(wait(closed, 1.9).exam).toMatchObject({ isOpen: false, question: 1, score: 1 });
  // Reopening starts a new attempt, which the pending step of the old one must not push on to
  // question 1.
  expect(wait(act(closed), 1.9).exam).toMatchObject({ isOpen: true, question: 0, score: 0 });

  // Each pass waits before it answers, so the loop ends with the feedback of the last answer still
  // pending.
  let last = act(at(INSTRUCTOR));
  for (const _ of EXAM_QUESTIONS) last = answer(wait(last, 1.9), true);
  // Opening the exam again grades the finished attempt first. Without that, the new attempt would
  // replace it and its rank and points would be lost.
  const reopened = wait(act(closePanel(last)), 1.9);
  expect(reopened.exam).toMatchObject({ isOpen: true, question: 0, isFinished: false });
  expect(reopened.progress).toMatchObject({ rank: 'Officer Cadet', trainingScore: 200 });
});

test.each<[Course, Partial<MilitaryState>]>([
  ['ridge', { trainingScore: 230, rank: 'Officer Cadet', scenarioOutcome: 'Northern Ridge Commendation' }],
  ['perimeter', { trainingScore: 150, rank: 'Recruit', scenarioOutcome: 'Defensive Perimeter Protocol' }],
  ['cross', { trainingScore: 0, rank: 'Recruit', scenarioOutcome: 'earlier' }],
])('the "%s" order for the convoy leads to %j', (course, progress) => {
  // From 30 points, the ridge leads to 230 and the perimeter to 150. Crossing ends at 0 and leaves
  // the earlier outcome in the progress.
  const commanded = commandConvoy(act(at(COMMANDANT, { trainingScore: 30, scenarioOutcome: 'earlier' })), course);
  expect(commanded.progress).toMatchObject(progress);
  // While an outcome stands, a further order returns the same visit, so points cannot be collected
  // twice.
  expect(commandConvoy(commanded, 'ridge')).toBe(commanded);

  // The outcome waits until it is confirmed. Then the scenario can be answered again.
  const reopened = act(closePanel(commanded));
  expect(reopened.scenario).toEqual(commanded.scenario);
  expect(act(confirmReport(reopened)).scenario).toEqual({ isOpen: true, outcome: null });
});

test('each exhibit counts once, and all four are in reach', () => {
  // Only the progress is carried from stop to stop, as each review opens a new visit. The order of
  // the stops therefore matters.
  let { progress } = at(STATIONS.ex_apc);
  const review = (spot: Spot) => {
    const visit = act(at(spot, progress));
    expect(visit.exhibit).not.toBeNull();
    progress = visit.progress;
    return progress.historyMastery;
  };
  // The stop at z 12 is 2 away from both exhibits, within their reach of 2.8. It reviews the
  // vehicle a second time, so the mastery stays at 25.
  const { ex_apc, ex_signals, ex_regional_peacekeeping, ex_joint_mission } = STATIONS;
  // Between the vehicle and the mast, the vehicle is offered.
  expect([ex_apc, { x: 8, z: 12 }, ex_signals, ex_regional_peacekeeping, ex_joint_mission].map(review)).toEqual([25, 25, 50, 75, 100]);
  expect(progress.completedExhibits).toEqual(['ex_apc', 'ex_signals', 'ex_regional_peacekeeping', 'ex_joint_mission']);
});

const ALL_EXHIBITS = Object.keys(STATIONS);

// The rows follow the order of the goals: exhibits, exam, scenario, then nothing.
test.each<[Partial<MilitaryState>, Spot | null]>([
  [{}, STATIONS.ex_apc],
  [{ completedExhibits: ['ex_apc', 'ex_signals'] }, STATIONS.ex_regional_peacekeeping],
  [{ completedExhibits: ALL_EXHIBITS }, INSTRUCTOR],
  [{ completedExhibits: ALL_EXHIBITS, rank: 'Officer Cadet' }, COMMANDANT],
  [{ completedExhibits: ALL_EXHIBITS, rank: 'Officer Cadet', scenarioOutcome: 'Defensive Perimeter Protocol' }, null],
])('with the progress %j, the arrow leads to %j', (progress, goal) => {
  const visit = at({ x: 0, z: 0 }, progress);
  expect(goalOf(visit)).toBe(goal);
  // A running drill comes before every other goal, even when none is left.
  expect(goalOf(toggleDrill(visit))).toMatchObject({ label: 'Checkpoint Alpha' });
});
