/*
 * Creates benchmark databases of a chosen size, with rows that SQLite generates from counted
 * numbers. Ids and random choices are computed from those numbers, so separate statements can
 * refer to the same person without a lookup. The filling happens once per size, under a temporary
 * name, and later calls just open the finished file. Times are relative to the moment of filling,
 * while the other generated values repeat from run to run.
 */
import { existsSync, mkdirSync, renameSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { LocalD1Database } from '../src/server/localD1.ts';
import { applyMigrations } from '../src/server/migrations.ts';

/** The person whose requests are timed. What is theirs alone has the same size in every database. */
export const READER = 'reader';
/**
 * The friend numbers repeat after one less than this, 299, so number 299 gives the same person as
 * number 0. That is why 299 conversations are made, one for each friend.
 */
const FRIENDS = 300;
const READER_EVENTS = 2000;
/**
 * These messages go to the first conversation. Those beyond them are dealt out in turn to the
 * other 298.
 */
const CHAT_LENGTH = 1000;

/** The id of the record with this number, in no order, as random ids are. */
const id = (kind: string, number: string) => `printf('${kind}_%08x%024x', (${number}) * 2654435761 % 4294967296, ${number})`;
/** Between 0 and 1, evenly spread and the same on every run. */
const spread = (number: string, salt: number) => `(((${number}) * 2654435761 + ${salt}) % 4294967296 / 4294967296.0)`;
/**
 * Yields the numbers from 0 to count - 1 as n(i). The first row comes from VALUES, without a
 * check, so even a count of 0 gives one row.
 */
const counting = (count: number) => `WITH RECURSIVE n(i) AS (VALUES (0) UNION ALL SELECT i + 1 FROM n WHERE i < ${count - 1})`;

/**
 * The order of the statements matters: wallets select from users, likes and events join posts by
 * row number, and messages join conversations the same way. The joins expect those row numbers to
 * start at 1, in the order of insertion.
 */
function fillStatements(posts: number): string[] {
  // A million posts give 100,000 users, and anything up to 10,000 posts gives 1,000.
  const users = Math.max(1000, posts / 10);
  const now = Date.now();
  // Number 0 is a minute old and each further number is 30 seconds older, so number 2 is two
  // minutes old. Low numbers are the newest rows.
  const earlier = (number: string) => `${now - 60_000} - (${number}) * 30000`;
  const reader = id('usr', '0');
  // Spreads the friends over all users. With 1,000 users the step is 3, so number 5 becomes user 5
  // * 3 + 1 = 16, and the highest is 298 * 3 + 1 = 895. The added 1 avoids user 0, the reader.
  const friend = (number: string) => id('usr', `(${number}) % ${FRIENDS - 1} * ${Math.floor(users / FRIENDS)} + 1`);
  // Picks from user 1 to the last one, so the reader is never drawn and gets no likes or views by
  // chance.
  const anybody = (number: string, salt: number) => id('usr', `1 + CAST(${users - 1} * ${spread(number, salt)} AS INTEGER)`);
  /** Few people are in everybody's mouth, most in nobody's. */
  const star = (number: string, salt: number) => id('usr', `1 + CAST(${users - 1} * pow(${spread(number, salt)}, 2) AS INTEGER)`);
  // Drawn pairs can repeat, and OR IGNORE skips a row that breaks a uniqueness rule instead of
  // ending the statement. The large insert starts at i = 20, because i / 20 is 0 below that, which
  // is the reader.
  const follow = 'INSERT OR IGNORE INTO follows (follower_id, following_id, created_at)';
  const event = 'INSERT INTO behavior_events (id, user_id, event_type, entity_id, creator_id, category, value, created_at)';

  return [
    `${counting(users)} INSERT INTO users (id, username, display_name, bio, location, created_at, updated_at)
     SELECT ${id('usr', 'i')}, iif(i = 0, '${READER}', 'person' || i), 'Person ' || i, 'Makes things', 'Lagos', ${now}, ${now} FROM n`,
    `INSERT OR IGNORE INTO wallets (user_id, balance_kobo, created_at, updated_at) SELECT id, 1000000000, ${now}, ${now} FROM users`,
    `${counting(posts)} INSERT INTO posts (id, author_id, post_type, media_type, caption, media_urls_json, category_primary, categories_json,
       likes_count, comments_count, views_count, created_at, updated_at)
     SELECT iif(i % 10 < 3, ${id('reel', 'i')}, ${id('post', 'i')}), ${star('i', 7)},
       iif(i % 10 < 3, 'reel', 'feed'), iif(i % 10 < 3, 'video', 'image'),
       'What a day at the market! ' || i, '["/api/posts/media/users/somebody/' || i || '/picture.jpg"]',
       CASE i % 7 WHEN 0 THEN 'Science' WHEN 1 THEN 'Military' WHEN 2 THEN 'NCB' ELSE 'General' END, '["General"]',
       2, i % 11, i % 2000, ${earlier('i')}, ${now} FROM n`,
    `${counting(posts * 2)} INSERT OR IGNORE INTO post_likes (post_id, user_id, created_at)
     SELECT p.id, ${anybody('i', 5)}, ${earlier('i')} FROM n CROSS JOIN posts p ON p.rowid = i / 2 + 1`,
    `${counting(users * 20)} ${follow} SELECT ${id('usr', 'i / 20')}, ${star('i', 99)}, ${earlier('i')} FROM n WHERE i >= 20`,
    `${counting(FRIENDS)} ${follow} SELECT ${reader}, ${friend('i')}, ${now} FROM n UNION SELECT ${friend('i')}, ${reader}, ${now} FROM n`,
    `${counting(posts / 5)} ${event} SELECT ${id('beh', 'i')}, ${anybody('i', 3)}, 'feed_view', p.id, p.author_id, 'Science', 0.2, ${earlier('i')}
     FROM n CROSS JOIN posts p ON p.rowid = i + 1`,
    `${counting(READER_EVENTS)} ${event}
     SELECT ${id('own', 'i')}, ${reader}, 'like', NULL, ${friend('i')}, 'Science', 0.9, ${earlier('i')} FROM n`,
    `INSERT INTO user_interest_profiles (user_id, dimension, score, confidence, updated_at) VALUES (${reader}, 'science', 9, 1, ${now})`,
    `${counting(FRIENDS - 1)} INSERT INTO conversations (id, participant_one_id, participant_two_id, last_message_text, last_message_at, created_at)
     SELECT ${id('conv', 'i')}, min(${reader}, ${friend('i')}), max(${reader}, ${friend('i')}), 'See you', ${now}, ${now} FROM n`,
    `${counting(CHAT_LENGTH + posts)} INSERT INTO direct_messages
       (id, conversation_id, sender_id, recipient_id, message_text, is_read, created_at, updated_at)
     SELECT ${id('msg', 'i')}, c.id, c.participant_one_id, c.participant_two_id, 'How was your day, my friend?', 1, ${earlier('i')}, ${now}
     FROM n CROSS JOIN conversations c ON c.rowid = iif(i < ${CHAT_LENGTH}, 1, 2 + i % ${FRIENDS - 2})`,
  ];
}

/** Opens the database with this many posts. The first time it is filled, which takes two minutes for a million. */
export function openFilled(folder: string, posts: number): LocalD1Database {
  mkdirSync(folder, { recursive: true });
  // The size is the only key: a file that exists is not filled again, even if the statements above
  // have changed since.
  const path = join(folder, `posts-${posts}.sqlite`);
  if (!existsSync(path)) {
    const unfinished = `${path}.unfinished`;
    // An interrupted run can leave this file behind, and filling it a second time would collide
    // with its rows.
    rmSync(unfinished, { force: true });
    const database = new LocalD1Database(unfinished);
    // A half-filled file is thrown away, so nothing needs to survive a power cut.
    database.engine.exec('PRAGMA journal_mode = OFF; PRAGMA synchronous = OFF; PRAGMA cache_size = -1000000');
    applyMigrations(database);
    for (const sql of fillStatements(posts)) database.engine.exec(sql);
    database.close();
    // Only a complete, closed file gets the final name, so its existence proves that the filling
    // finished.
    renameSync(unfinished, path);
  }
  // A new connection, so the settings that sped up the filling do not apply to it.
  return new LocalD1Database(path);
}
