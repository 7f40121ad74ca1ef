import { expect, test } from 'vitest';
import { post } from '../testing/posts.ts';
import { mergeCreator } from './profileUpdated.ts';

const { creator } = post('a', {});
const amara = { ...creator, id: 'usr_1', username: 'amara', name: 'Amara', bio: 'Songs' };

test.each([
  ['by id', { id: ' usr_1 ', name: 'Ada' }, { ...amara, name: 'Ada' }],
  ['by handle in any case', { username: 'AMARA', bio: '' }, { ...amara, username: 'AMARA', bio: '' }],
  ['by handle with "@", which is not stored', { username: '@Amara', name: 'Ada' }, { ...amara, username: 'Amara', name: 'Ada' }],
  ['another user', { id: 'usr_2', username: 'amara_too', name: 'Ada' }, amara],
  ['empty id and handle', { id: '', username: '', name: 'Ada' }, amara],
])('a profile update is matched: %s', (_, update, expected) => {
  expect(mergeCreator(amara, update)).toEqual(expected);
});
