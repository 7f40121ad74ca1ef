/*
 * Checks the two pure helpers of the poll, without rendering it.
 */
import { expect, test } from 'vitest';
import { pollShares, readPollResult } from './PostPoll.tsx';

// Each row holds the votes, the rounded percentages and the leaders. Three equal votes give 33
// each, so the sum may be 99.
test.each([
  [
    [1, 1, 1],
    [33, 33, 33],
    [true, true, true],
  ],
  [
    [2, 1],
    [67, 33],
    [true, false],
  ],
  [
    [0, 0],
    [0, 0],
    [false, false],
  ],
])('percentages and leaders for votes %o', (votes, percents, leaders) => {
  const shares = pollShares(votes);
  expect(shares.map(({ percent }) => percent)).toEqual(percents);
  expect(shares.map(({ isLeader }) => isLeader)).toEqual(leaders);
});

test("a result is padded or cut to the poll's options", () => {
  // The -1 becomes 0, and the fourth count is cut off.
  expect(readPollResult({ votes: [3, -1, 2, 9], selectedOption: 0 }, 3)).toEqual({ votes: [3, 0, 2], selected: 0 });
  expect(readPollResult({ votes: [3] }, 2)).toEqual({ votes: [3, 0], selected: null });
  expect(readPollResult({}, 2)).toEqual({ votes: [0, 0], selected: null });
});
