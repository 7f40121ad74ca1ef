/*
 * Tests the rules of the investigation by playing them as a player would, with no scene or panels.
 * The harness holds the state, the visit and the notices, and passes each action's outcome on to
 * them. Tests walk to a spot, pick choices by label, and then compare the accumulated state, so
 * most expected numbers are sums over several actions.
 */
import { expect, test } from 'vitest';
import { ACCUSATION_DEFAULTS } from '../state.ts';
import { type Action, NEW_VISIT, visitAfter } from './actions.ts';
import { objectiveOf, postRebuttal, promptAt, receiveVerdict, tenderEvidence } from './investigation.ts';

/** Plays the game without its scene and its panels. */
function play(saved: Partial<typeof ACCUSATION_DEFAULTS> = {}) {
  // Spreads the defaults into a new object for each game, so no test sees the progress of another.
  const game = { state: { ...ACCUSATION_DEFAULTS, ...saved }, visit: NEW_VISIT, notices: [] as string[], run, go, choose, choices };
  function run(action: Action) {
    const outcome = action(game.state);
    // An outcome without a state keeps the very same object, which the identity check in the desk
    // test relies on.
    game.state = outcome.state ?? game.state;
    game.visit = visitAfter(game.visit, outcome);
    if (outcome.notice) game.notices.push(outcome.notice.text);
  }
  function go(x: number, z: number) {
    const prompt = promptAt({ x, z });
    if (!prompt) throw new Error(`Nothing to do at ${x}, ${z}.`);
    run(prompt.action);
  }
  function choices() {
    // Gathers the options of the whole log, so those of earlier replies can still be chosen.
    // Without a conversation the list is empty.
    return game.visit.conversation?.log.flatMap(({ options }) => options) ?? [];
  }
  function choose(label: RegExp) {
    // Takes the latest match, because a label can occur again further down the log.
    const chosen = choices().findLast((option) => label.test(option.label));
    if (!chosen) throw new Error(`No choice ${label} in ${choices().map((option) => option.label)}.`);
    run(chosen.action);
  }
  return game;
}

const BARISTA = [-9, -8] as const;
const DESK = [-11, -11.5] as const;
const COUNSEL = [10, 8] as const;

test('the investigation can be played to the verdict', () => {
  const game = play();
  game.go(...DESK);
  expect(game.state.evidenceCollected).toEqual(['ev_ride', 'ev_escrow']);
  game.run(postRebuttal);
  // The default of 28 plus 15 for the rebuttal.
  expect(game.state.socialSentiment).toBe(43);

  game.go(...COUNSEL);
  expect(game.visit.conversation?.log[0]?.text).toContain('2 pieces of evidence');
  game.choose(/more do you need/);
  game.choose(/plate/);
  expect(game.visit.panel).toBeNull();

  game.go(...BARISTA);
  game.choose(/CCTV/);
  game.choose(/Take the evidence/);
  // The desk brings reputation from 60 to 75 and stress from 25 to 15. The conversations account
  // for the other 10 and 8.
  expect(game.state).toMatchObject({ reputation: 85, stress: 7, witnessStatements: { barista: 'friendly' } });
  // Two finds from the desk and one from the café make three, so the goal moves on to the hearing.
  expect(objectiveOf(game.state).target).toMatchObject({ id: 'counsel' });

  game.go(...COUNSEL);
  game.choose(/hearing/);
  expect(game.visit).toMatchObject({ panel: 'hearing', hearingStage: 0 });
  game.run(tenderEvidence);
  game.run(receiveVerdict);
  expect(game.visit).toMatchObject({ panel: 'hearing', hearingStage: 2 });
  expect(game.state).toMatchObject({ chapter: 2, reputation: 98, stress: 5, socialSentiment: 94, resolutionStatus: 'vindicated' });
  expect(objectiveOf(game.state)).toEqual({ text: 'Chapter 1 Cleared: Full Public Vindication granted! Chapter 2 is not out yet.' });
  expect(game.notices).toEqual([
    'Acquired: Ride Telemetry & Escrow Bank Audit!',
    'Drafted and published fact-based rebuttal statement!',
    'Acquired: Café Timestamp & CCTV Log',
    'Hearing Complete: Full Public Vindication & Retraction Order Issued!',
  ]);
});

test('the other path past the barista costs calm instead of winning a friend', () => {
  const game = play();
  game.go(...BARISTA);
  game.choose(/clear my name/);
  game.choose(/Apologise/);
  game.go(...DESK);
  // The desk alone would leave stress at 25 - 10 = 15, so this path adds 5.
  expect(game.state).toMatchObject({ stress: 20, witnessStatements: { barista: 'neutral' } });
  expect(game.state.evidenceCollected).toEqual(['ev_cctv', 'ev_ride', 'ev_escrow']);
});

test('a repeated choice repeats its effects within the limits, and lists its evidence once', () => {
  const game = play();
  game.go(8, -9);
  game.choose(/deposition/);
  game.choose(/deposition/);
  // Both picks count: 64 is 36 above the default of 28, while the id is listed once.
  expect(game.state).toMatchObject({ evidenceCollected: ['ev_deposition'], socialSentiment: 64 });
  expect(game.visit.conversation?.log).toHaveLength(3);

  game.go(-8, 9);
  // Enough repeats to push both values against their upper limit of 100.
  for (let times = 0; times < 8; times += 1) game.choose(/CCTV/);
  expect(game.state).toMatchObject({ reputation: 100, socialSentiment: 100 });
});

test('an inspected desk and an early rebuttal only raise a notice', () => {
  // One piece is enough to mark the desk as searched, and one too few for the rebuttal.
  const game = play({ evidenceCollected: ['ev_ride'] });
  const before = game.state;
  game.go(...DESK);
  game.run(postRebuttal);
  // Compares identity, not content: a refused action must not even copy the state.
  expect(game.state).toBe(before);
  expect(game.notices).toEqual([
    'Ride Telemetry already collected and verified.',
    'Gather at least 2 pieces of verified evidence before posting a public rebuttal.',
  ]);
});

test.each([
  [-10, -9.5, 'Talk to Sunny Ekpo'],
  [-11.5, -12, 'Inspect Desk Telemetry'],
  [0, 0, undefined],
])('at %d, %d the player is offered %s', (x, z, label) => expect(promptAt({ x, z })?.label).toBe(label));
