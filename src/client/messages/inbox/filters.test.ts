/*
 * Checks a table of inbox side, filter id and search text against the names that should remain out
 * of three shared rows. Each case builds the filters of its side, picks one by id and applies it.
 */
import { expect, test } from 'vitest';
import type { ChatDialogue } from '#/services/chatDialogue.ts';
import type { DialogueSide } from '#/services/state/localDialogueLists.ts';
import { fakePage } from '#/services/testing/fakePage.ts';

// Has to run before the tested module loads. A static import would be evaluated first, hence the
// dynamic one below.
fakePage();
const { filterDialogues, filtersOf } = await import('./filters.ts');

const row = (name: string, more: Partial<ChatDialogue>): ChatDialogue => ({ id: name, name, avatar: '', ...more });
/**
 * Bayo is an unread request but rejected, so no expected list contains him.
 */
const ROWS = [
  row('Ada', { isRequest: true, roleBadge: 'Top Fan', unreadCount: 2 }),
  row('Bayo', { isRequest: true, rejected: true, unreadCount: 1 }),
  row('Shop', { isStore: true, activeNow: true, previewText: 'Your order has shipped' }),
];

test.each<[DialogueSide, string, string, string[]]>([
  ['creator', 'All', '', ['Ada', 'Shop']],
  ['creator', 'Primary', '', ['Ada']],
  ['creator', 'General', '', ['Shop']],
  ['creator', 'Requests', '', ['Ada']],
  ['creator', 'Unread', '', ['Ada']],
  ['creator', 'All', ' ORDER ', ['Shop']],
  ['viewer', 'Creators', '', ['Ada']],
  ['viewer', 'Stores', '', ['Shop']],
  ['viewer', 'Online', 'ada', []],
])('the %s inbox with the filter %s and the search "%s"', (side, id, search, names) => {
  const filter = filtersOf(side, ROWS).find((one) => one.id === id);
  expect(filterDialogues(ROWS, filter, search).map(({ name }) => name)).toEqual(names);
});
