/*
 * Checks that generated ids give way to a fallback name or a handle built from the name, and that
 * spaces and surplus @ signs are dropped.
 */
import { expect, test } from 'vitest';
import { creatorNames } from './creatorNames.ts';

test.each([
  [' Amara Okafor ', '@@amara', 'Amara Okafor', '@amara'],
  ['usr_8f3k2j9q', 'ada', 'Kelumi Creator', '@ada'],
  ['Amara Okafor', '', 'Amara Okafor', '@amaraokafor'],
  ['Amara Okafor', 'ID_1', 'Amara Okafor', '@amaraokafor'],
  ['', 'user_ab-12cd', 'Kelumi Creator', '@kelumicreator'],
])('never shows an id as a name: "%s", "%s"', (name, username, shownName, handle) => {
  expect(creatorNames({ id: 'id_1', name, username })).toEqual({ name: shownName, handle });
});
