import { beforeEach, describe, expect, test } from 'vitest';
import { LocalD1Database } from './localD1.ts';

describe('the SQL binding', () => {
  let db: LocalD1Database;
  beforeEach(async () => {
    db = new LocalD1Database();
    await db.exec('CREATE TABLE purse (owner TEXT PRIMARY KEY, kobo INTEGER CHECK (kobo >= 0)); CREATE TABLE log (text TEXT);');
    await db.prepare('INSERT INTO purse VALUES (?, ?), (?, ?)').bind('ada', 500, 'obi', 0).run();
  });

  test('a batch with a failing statement leaves nothing behind', async () => {
    const batch = db.batch([
      db.prepare('UPDATE purse SET kobo = kobo + ? WHERE owner = ?').bind(900, 'obi'),
      db.prepare('UPDATE purse SET kobo = kobo - ? WHERE owner = ?').bind(900, 'ada'),
    ]);
    await expect(batch).rejects.toThrow('CHECK constraint failed');
    expect((await db.prepare('SELECT kobo FROM purse ORDER BY owner').all()).results.map((row) => row.kobo)).toEqual([500, 0]);
  });

  test('a statement of a batch sees what the one before it changed', async () => {
    const log = (text: string) => db.prepare('INSERT INTO log SELECT ? WHERE changes() = 1').bind(text);
    const results = await db.batch([
      db.prepare('UPDATE purse SET kobo = 0 WHERE owner = ?').bind('nobody'),
      log('nobody'),
      db.prepare('UPDATE purse SET kobo = 0 WHERE owner = ?').bind('ada'),
      log('ada'),
      db.prepare('SELECT text FROM log'),
    ]);
    expect(results.map((result) => result.meta.changes)).toEqual([0, 0, 1, 1, 0]);
    expect(results[4]?.results.map((row) => row.text)).toEqual(['ada']);
  });

  test('whole numbers stay whole, and what cannot be bound is refused at use', async () => {
    const read = (value: unknown) =>
      db
        .prepare("SELECT 'a' || ? AS text")
        .bind(value as number)
        .first();
    expect(await read(5)).toMatchObject({ text: 'a5' });
    expect(await read(true)).toMatchObject({ text: 'a1' });
    expect(await read(0.5)).toMatchObject({ text: 'a0.5' });
    await expect(read(undefined)).rejects.toThrow('cannot be bound');
  });

  test.each([
    ['more than 100 values', () => db.prepare(`SELECT ${Array(101).fill('?').join(',')}`).bind(...Array(101).fill(1))],
    ['a statement above 100 KB', () => db.prepare(`SELECT '${'x'.repeat(100_001)}'`)],
    ['a long pattern', () => db.prepare('SELECT owner LIKE ? FROM purse').bind('a'.repeat(51))],
    ['broken SQL', () => db.prepare('SELEKT')],
  ])('refuses %s at the first use, not before', async (_, prepare) => {
    const statement = prepare();
    await expect(statement.all()).rejects.toThrow();
  });
});
