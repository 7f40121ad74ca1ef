/*
 * Checks the pure functions of the comment tree, from nesting and editing to sorting, the creator
 * badge and default fields. For the structural tests, thread() builds a new tree from a flat list
 * on each call, and shape() reduces a tree to nested ids so that one expectation covers all of it.
 * The other tests use tables of cases or small lists of their own.
 */
import { expect, test } from 'vitest';
import { comment } from '../testing/comments.ts';
import {
  authorsOf,
  commentAgeMinutes,
  editComment,
  isByPostCreator,
  mergeComments,
  pathToComment,
  removeComment,
  type SortMode,
  sortComments,
  threadComments,
  toPostComment,
} from './commentTree.ts';

type Tree = (string | [string, Tree])[];
/**
 * A comment without replies becomes its id, and one with replies a pair such as ['a', ['a1']].
 */
const shape = (list: ReturnType<typeof threadComments>): Tree =>
  list.map(({ id, replies }) => (replies.length > 0 ? [id, shape(replies)] : id));

/**
 * Covers three levels (a, a1, a1x), a parent that is not in the list, and a blank author id.
 */
const thread = () =>
  threadComments([
    comment('a', { authorId: 'ada' }),
    comment('a1', { authorId: 'obi', parentId: 'a' }),
    comment('lost', { authorId: ' ', parentId: 'gone' }),
    comment('a1x', { authorId: 'ada', parentId: 'a1' }),
    comment('a2', { authorId: 'eze', parentId: 'a' }),
    comment('b', { authorId: 'eze' }),
  ]);

test('nests replies at any depth, and keeps orphans at the top level', () => {
  expect(shape(thread())).toEqual([['a', [['a1', ['a1x']], 'a2']], 'lost', 'b']);
  expect(pathToComment(thread(), 'a1x').map(({ id }) => id)).toEqual(['a', 'a1', 'a1x']);
  expect(pathToComment(thread(), 'none')).toEqual([]);
  // Depth first the authors are ada, obi, ada, eze, a blank one and eze. Duplicates and the blank
  // are dropped before the limit applies, so a limit of 2 gives two distinct authors.
  expect(authorsOf(thread(), 2)).toEqual(['ada', 'obi']);
  expect(authorsOf(thread(), 50)).toEqual(['ada', 'obi', 'eze']);
});

test('editing or removing a comment leaves the others untouched', () => {
  const list = thread();
  const next = editComment(list, 'a1x', (found) => ({ ...found, isEdited: true }));
  expect(pathToComment(next, 'a1x').at(-1)?.isEdited).toBe(true);
  // toBe compares identity: only the edited comment and its ancestors a1 and a are copied, so
  // "lost" and a2 remain the same objects.
  expect(next[2]).toBe(list[2]);
  expect(next[0]?.replies[1]).toBe(list[0]?.replies[1]);
  // An unknown id returns the very same array, without calling the change function.
  expect(editComment(list, 'none', () => comment('x'))).toBe(list);
  expect(shape(removeComment(list, 'a1'))).toEqual([['a', ['a2']], 'lost', 'b']);
});

test('merging replaces records by id and sorts them chronologically', () => {
  const at = (id: string, createdAt: number, likesCount = 0) => comment(id, { createdAt, likesCount });
  // The newer copy of "a" wins with its 5 likes, "b" and "c" tie on time and fall back to their
  // ids, and "mine" is kept although only the known list has it.
  const merged = mergeComments([at('a', 1), at('mine', 900)], [at('c', 3), at('b', 3), at('a', 1, 5)]);
  expect(merged.map(({ id, likesCount }) => `${id}${likesCount}`)).toEqual(['a5', 'b0', 'c0', 'mine0']);
});

// "2mo" must match the month unit before the minute unit: 2 × 43,200 = 86,400. Calendar dates and
// empty text get the fallback age of 999,999.
test.each([
  ['just now', 0],
  ['5 sec', 0],
  ['45m ago', 45],
  ['10 mins', 10],
  ['2h ago', 120],
  ['3d ago', 4320],
  ['1wk', 10_080],
  ['2mo ago', 86_400],
  ['1 year', 525_600],
  ['9 May 2026', 999_999],
  ['', 999_999],
])('"%s" is %i minutes ago', (text, minutes) => {
  expect(commentAgeMinutes(text)).toBe(minutes);
});

test.each<[SortMode, string]>([
  ['most_recent', 'pin young loved old newer older'],
  ['most_liked', 'pin loved newer older young old'],
  ['oldest', 'pin older newer old loved young'],
])('sorted by %s', (mode, order) => {
  const aged = (id: string, timestamp: string, likesCount: number, createdAt = 1) => comment(id, { timestamp, likesCount, createdAt });
  // "older" and "newer" have calendar dates and 3 likes each, so they tie on age and likes and
  // createdAt decides. The pinned comment leads in each mode despite its age and lack of likes.
  const list = [
    aged('older', '1/1/2026', 3, 100),
    aged('old', '3d ago', 0),
    aged('young', '45m ago', 1),
    aged('newer', '1/2/2026', 3, 200),
    aged('loved', '2h ago', 9),
    { ...aged('pin', '5d ago', 0), isPinned: true },
  ];
  expect(
    sortComments(list, mode)
      .map(({ id }) => id)
      .join(' '),
  ).toBe(order);
});

// An author id settles the matter alone. Without one, whole names are compared, ignoring case and
// outer spaces.
test.each([
  ['the account of the creator', { authorId: 'usr_1', creatorName: 'Somebody' }, true],
  ["another account with the creator's name", { authorId: 'usr_2', creatorName: 'Amara' }, false],
  ["no account and the creator's name", { creatorName: ' AMARA ' }, true],
  ['no account and a longer name', { creatorName: 'Amara Fan' }, false],
])('the creator badge: %s', (_, fields, expected) => {
  expect(isByPostCreator(comment('a', fields), { id: 'usr_1', name: 'Amara' })).toBe(expected);
  expect(isByPostCreator(comment('a', fields), undefined)).toBe(false);
});

test('fills in defaults for fields that the server omits', () => {
  // The audio URL alone makes this a voice reply, and the username stands in for the missing
  // creator name.
  expect(toPostComment({ id: 'cmt_1', username: 'ada', audioUrl: '/a.webm' }, 'post_1')).toMatchObject({
    postId: 'post_1',
    authorId: '',
    creatorName: 'ada',
    timestamp: 'just now',
    isVoiceReply: true,
    likesCount: 0,
    replies: [],
  });
  expect(toPostComment({}, 'post_1').creatorName).toBe('Kelumi Creator');
});
