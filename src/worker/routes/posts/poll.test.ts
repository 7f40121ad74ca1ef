/*
 * Tests voting on and reading polls through the API, including the rule that a user's first vote
 * stands. Both tests share one app and the author `ada`, but insert posts of their own.
 */
import { expect, test } from 'vitest';
import { createTestApp } from '../../testing/api.ts';
import { insertPost } from '../../testing/posts.ts';

const { api, person, db } = createTestApp();
const ada = await person('ada');
const poll_json = JSON.stringify({ question: 'Jollof?', options: ['Ghana', 'Nigeria'] });
/**
 * `columns` is spread last, so a test can replace the poll or the status.
 */
const withPoll = (columns = {}) => insertPost(db, ada.id, { poll_json, ...columns });

test('only the first vote of each user counts, even with concurrent votes', async () => {
  const id = await withPoll();
  const vote = async (voter: object, optionIndex: unknown) =>
    (await api(`POST /api/posts/${id}/poll`, { ...voter, body: { optionIndex } })).data.selectedOption;
  const voters = await Promise.all(Array.from({ length: 50 }, (_, index) => person(`voter${index}`)));
  // Each voter sends two different choices at once, one as text and one as a number. Either may
  // win, but both answers must name the winner.
  const choices = await Promise.all(voters.map((voter) => Promise.all([vote(voter, '1'), vote(voter, 0)])));
  expect(choices.filter(([first, second]) => first !== second)).toEqual([]);

  const chosen = (option: number) => choices.filter(([choice]) => choice === option).length;
  expect((await api(`GET /api/posts/${id}/poll`)).data).toEqual({
    question: 'Jollof?',
    options: ['Ghana', 'Nigeria'],
    votes: [chosen(0), chosen(1)],
    selectedOption: null,
    totalVotes: 50,
  });
});

test('rejects invalid options, invalid polls and deleted posts', async () => {
  const id = await withPoll();
  // `Number` would turn `''` and `null` into 0, and `true` and `[1]` into 1, all valid options
  // here.
  for (const optionIndex of [2, -1, 1.5, '', null, true, [1], undefined])
    expect((await api(`POST /api/posts/${id}/poll`, { ...ada, body: { optionIndex } })).error?.code, String(optionIndex)).toBe(
      'INVALID_POLL_OPTION',
    );
  expect((await api(`GET /api/posts/${id}/poll`, ada)).data).toMatchObject({ votes: [0, 0], selectedOption: null, totalVotes: 0 });

  const unreadable = await withPoll({ poll_json: '{"question":"One?","options":["only"]}' });
  // The poll is invalid too, so the 401 shows that the session is checked first.
  expect((await api(`POST /api/posts/${unreadable}/poll`)).status).toBe(401);
  expect((await api(`GET /api/posts/${unreadable}/poll`)).error?.code).toBe('POLL_NOT_FOUND');
  expect((await api(`GET /api/posts/${await withPoll({ status: 'deleted' })}/poll`)).error?.code).toBe('NOT_FOUND');
});
