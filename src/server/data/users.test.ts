/*
 * Exercises search, profile edits and user creation through one database that the tests share.
 * Rows from one test stay visible to the next, so each test picks its own handles and ids. Direct
 * `change` calls set up states such as a suspension, a block or a NULL column before the method
 * under test runs.
 */
import { describe, expect, test } from 'vitest';
import { createTestApp } from '../../worker/testing/api.ts';

const { db, person } = createTestApp();

describe('user data', () => {
  test('search returns active users with no block in either direction, exact handle first', async () => {
    const [me, exact] = [await person('searcher'), await person('ama', { display_name: 'Zawadi' })];
    await person('amara', { display_name: 'Bola' });
    await person('kofi', { display_name: 'Drama Queen' });
    const gone = await person('ama_gone');
    const blocker = await person('ama_blocker');
    const blocked = await person('ama_blocked');
    await db.change(`UPDATE users SET status = 'suspended' WHERE id = ?`, gone.id);
    const block = 'INSERT INTO user_blocks (blocker_id, blocked_id, created_at) VALUES (?, ?, 0)';
    await db.change(block, blocker.id, me.id);
    await db.change(block, me.id, blocked.id);

    const find = async (text: string, as = me.id) => (await db.searchUsers(text, as)).map((user) => user.username);
    // The query is trimmed, loses its `@` and ignores case. `kofi` matches only through "Drama
    // Queen", so it ranks after both handles.
    expect(await find(' @AMA')).toEqual(['ama', 'amara', 'kofi']);
    expect(await find('ama', exact.id)).not.toContain('ama');
    expect(await find(' @ ')).toEqual([]);
    // Forty emoji are 80 UTF-16 units and 160 UTF-8 bytes; such long text must give an empty list,
    // not an error.
    expect(await find('😀'.repeat(40))).toEqual([]);
  });

  test('changing the display name re-derives first and last name, and empty values fall back to defaults', async () => {
    const { id } = await person('names', { display_name: ' Ngozi  Ada Obi ', email: 'Names@Mail.test', email_verified: 1 });
    expect(await db.findUserById(id)).toMatchObject({ first_name: 'Ngozi', email: 'names@mail.test', email_verified: 1 });
    // The next update omits `theme_preset`, so its default can only come from the `COALESCE`
    // branch.
    await db.change('UPDATE users SET theme_preset = NULL WHERE id = ?', id);
    expect(await db.updateUserProfile(id, { display_name: 'Ngozi Ada  Obi', bio: '', mood: '' })).toMatchObject({
      first_name: 'Ngozi',
      last_name: 'Ada Obi',
      bio: '',
      mood: null,
      theme_preset: 'default',
    });
    // An explicit first name wins because profile fields are applied after the split name.
    expect(await db.updateUserProfile(id, { display_name: 'Ngozi', first_name: 'Zizi' })).toMatchObject({
      first_name: 'Zizi',
      last_name: null,
    });
    await expect(db.updateUserProfile('usr_none', { bio: 'x' })).rejects.toThrow('Authenticated user record not found in D1.');
  });

  test('creating a user is atomic', async () => {
    // Runs last in the batch, so a missing user afterwards proves that the earlier insert was
    // rolled back.
    const broken = db.db.prepare('INSERT INTO wallets (user_id) VALUES (NULL)');
    await expect(db.createUser({ id: 'usr_half', username: 'half', display_name: 'Half' }, [broken])).rejects.toThrow();
    expect(await db.findUserById('usr_half')).toBeNull();
  });
});
