/*
 * Pins down how the local SQL binding behaves: atomic batches, change counts, durability,
 * statement reuse, bound values and size limits. Each test in the group starts with a new database
 * in which ada has 500 kobo and obi has 0, and some open a second, empty one of their own. The
 * last test uses a real file instead, because it needs two connections that compete for a lock.
 */
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Worker } from 'node:worker_threads';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { Connection } from './data/connection.ts';
import { LocalD1Database } from './localD1.ts';

describe('the SQL binding', () => {
  let db: LocalD1Database;
  beforeEach(async () => {
    db = new LocalD1Database();
    await db.exec('CREATE TABLE purse (owner TEXT PRIMARY KEY, kobo INTEGER CHECK (kobo >= 0)); CREATE TABLE log (text TEXT);');
    await db.prepare('INSERT INTO purse VALUES (?, ?), (?, ?)').bind('ada', 500, 'obi', 0).run();
  });

  test('rolls back a batch when a statement fails', async () => {
    // The credit to obi succeeds first. The debit would leave ada with -400, which the CHECK
    // forbids, so the credit must be undone too.
    const batch = db.batch([
      db.prepare('UPDATE purse SET kobo = kobo + ? WHERE owner = ?').bind(900, 'obi'),
      db.prepare('UPDATE purse SET kobo = kobo - ? WHERE owner = ?').bind(900, 'ada'),
    ]);
    await expect(batch).rejects.toThrow('CHECK constraint failed');
    expect((await db.prepare('SELECT kobo FROM purse ORDER BY owner').all()).results.map((row) => row.kobo)).toEqual([500, 0]);
  });

  test('a full database fails writes with a message for users, and reads still work', async () => {
    // SQLite does not set this limit below the current size, so the tables stay readable but the
    // database cannot grow. The 100,000 characters need new pages and fail.
    await db.exec('PRAGMA max_page_count = 1');
    const write = () => db.prepare('INSERT INTO log VALUES (?)').bind('x'.repeat(100_000));
    // Single statements and batches must both replace the SQLite error with the message for users
    // and keep the original as its cause.
    for (const failed of [() => write().run(), () => db.batch([write()])])
      await expect(failed()).rejects.toMatchObject({
        message: 'Kelumi has a storage problem right now. Please try again later.',
        cause: { message: 'database or disk is full' },
      });
    expect(await db.prepare('SELECT COUNT(*) AS n FROM log').first()).toEqual({ n: 0 });
  });

  test('changes() in a batch refers to the previous statement', async () => {
    // Logs only if the statement just before it changed exactly one row. This lets a batch make
    // one write depend on another without reading in between.
    const log = (text: string) => db.prepare('INSERT INTO log SELECT ? WHERE changes() = 1').bind(text);
    const results = await db.batch([
      db.prepare('UPDATE purse SET kobo = 0 WHERE owner = ?').bind('nobody'),
      log('nobody'),
      db.prepare('UPDATE purse SET kobo = 0 WHERE owner = ?').bind('ada'),
      log('ada'),
      db.prepare('SELECT text FROM log'),
    ]);
    // The update for nobody changes 0 rows, so its log entry is skipped and counts 0 as well. The
    // update for ada changes 1, and so does its entry.
    expect(results.map((result) => result.meta.changes)).toEqual([0, 0, 1, 1, 0]);
    expect(results[4]?.results.map((row) => row.text)).toEqual(['ada']);
  });

  test('only a batch that need not wait for the disk commits without a sync', async () => {
    // Reads the setting through a SELECT, so that it can run inside the batch and show the level
    // in force there.
    const level = () => db.prepare('SELECT synchronous AS level FROM pragma_synchronous');
    const [NORMAL, FULL] = [[{ results: [{ level: 1 }] }], [{ results: [{ level: 2 }] }]];
    expect(await db.batch([level()], { waitForDisk: false })).toMatchObject(NORMAL);
    expect(await db.batch([level()])).toMatchObject(FULL);
    // A failing batch must also restore the level, or later writes would commit without a sync.
    await expect(db.batch([db.prepare('SELEKT')], { waitForDisk: false })).rejects.toThrow();
    expect([await level().all()]).toMatchObject(FULL);
  });

  test('a statement is compiled once, whatever values it is run with', async () => {
    const db = new LocalD1Database();
    await db.exec("CREATE TABLE notes (topic TEXT, text TEXT); INSERT INTO notes VALUES ('a', 'why?'), ('b', 'why?')");
    // SQLite calls the authorizer while it compiles a statement, so a run without calls shows that
    // the compiled statement was reused. Returning 0 permits everything.
    const authorize = vi.fn(() => 0);
    db.engine.setAuthorizer(authorize);
    // Only two of the four question marks are parameters. The others stand in a quoted name and a
    // string, and the comment contains a lone apostrophe, which must not be taken for the start of
    // a string.
    const sql = `SELECT topic AS "which?" -- the note's topic
      FROM notes WHERE topic = ? AND text = 'why?' ORDER BY text LIMIT ?`;
    await db.prepare(sql).bind('a', 1).all();
    authorize.mockClear();
    expect(await db.prepare(sql).bind('b', 2).first()).toEqual({ 'which?': 'b' });
    expect(authorize).not.toHaveBeenCalled();
  });

  test('a cached SELECT * returns columns that were added later', async () => {
    const db = new LocalD1Database();
    await db.exec("CREATE TABLE notes (topic TEXT); INSERT INTO notes VALUES ('a')");
    // Puts the statement in the cache while the table still has one column.
    await db.prepare('SELECT * FROM notes').all();
    await db.exec('ALTER TABLE notes ADD COLUMN likes INTEGER DEFAULT 0');
    expect(await db.prepare('SELECT * FROM notes').first()).toEqual({ topic: 'a', likes: 0 });
  });

  test('meta.changes includes rows changed by triggers, and changes() in SQL does not', async () => {
    await db.exec('CREATE TRIGGER logged AFTER UPDATE ON purse BEGIN INSERT INTO log VALUES (new.owner); END');
    const update = "UPDATE purse SET kobo = 1 WHERE owner = 'ada'";
    const results = await db.batch([update, `${update} RETURNING kobo`, 'SELECT changes() AS n'].map((sql) => db.prepare(sql)));
    // Each update changes one purse and makes the trigger add one log row, hence 2. The second
    // update writes the same value, which SQLite still counts as a change.
    expect(results.map((result) => result.meta.changes)).toEqual([2, 2, 0]);
    expect(results[2]?.results[0]?.n).toBe(1);
    // The trigger's extra row must not keep `changeOne` from reporting success.
    expect(await new Connection(db).changeOne(update)).toBe(true);
  });

  test('binds whole numbers as integers, and rejects an unsupported value when the statement runs', async () => {
    const read = (value: unknown) =>
      db
        .prepare("SELECT 'a' || ? AS text")
        .bind(value as number)
        .first();
    // Bound as a floating-point number, 5 would read 'a5.0'.
    expect(await read(5)).toMatchObject({ text: 'a5' });
    expect(await read(true)).toMatchObject({ text: 'a1' });
    expect(await read(0.5)).toMatchObject({ text: 'a0.5' });
    // `bind` itself must not throw: `read` is not async, so the error would escape before
    // `rejects` could see it.
    await expect(read(undefined)).rejects.toThrow('cannot be bound');
  });

  // Arrays inside a template are joined with commas, which gives the 33 arguments and 101 columns.
  // The long pattern is a bound value, so its length only matters once LIKE runs on a row, and
  // `purse` has two.
  test.each([
    ['more than 100 values', () => db.prepare(`SELECT ${Array(101).fill('?').join(',')}`).bind(...Array(101).fill(1))],
    ['a statement above 100 KB', () => db.prepare(`SELECT '${'x'.repeat(100_001)}'`)],
    ['a long pattern', () => db.prepare('SELECT owner LIKE ? FROM purse').bind('a'.repeat(51))],
    ['six terms in a compound SELECT', () => db.prepare(Array(6).fill('SELECT 1').join(' UNION '))],
    ['an expression deeper than 100', () => db.prepare(`SELECT ${Array(101).fill(1).join(' + ')}`)],
    ['33 function arguments', () => db.prepare(`SELECT max(${Array(33).fill(1)})`)],
    ['101 columns', () => db.prepare(`SELECT ${Array(101).fill(1)}`)],
    ['a row above 2 MB', () => db.prepare('INSERT INTO log VALUES (?)').bind('x'.repeat(2_000_001))],
    ['broken SQL', () => db.prepare('SELEKT')],
  ])('rejects %s when the statement runs, not when it is prepared', async (_, prepare) => {
    // Called outside the expectation, so an error thrown while preparing fails the test.
    const statement = prepare();
    await expect(statement.all()).rejects.toThrow();
  });
});

test('a new file that another host is just preparing is opened once that is done', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'kelumi-lock-'));
  const path = join(folder, 'kelumi.db');
  // The other host is a thread of its own, because a timer on this thread could not fire while a
  // synchronous SQLite call waits for the lock. It holds the write lock for about 100 ms.
  const host = `const { parentPort } = require('node:worker_threads');
    const database = new (require('node:sqlite').DatabaseSync)(${JSON.stringify(path)}, { timeout: 5000 });
    database.exec('BEGIN IMMEDIATE; CREATE TABLE log (text)');
    parentPort.postMessage('locked');
    setTimeout(() => database.exec('COMMIT'), 100);`;
  // Waits until the lock is held, or the database below might be opened first.
  await once(new Worker(host, { eval: true }), 'message');
  const database = new LocalD1Database(path);
  // The count succeeds only if the table committed by the other host is visible.
  expect(await database.prepare('SELECT COUNT(*) AS n FROM log').first()).toEqual({ n: 0 });
  database.close();
  rmSync(folder, { recursive: true });
});
