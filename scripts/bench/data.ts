// The benchmark's databases. They are deterministic and skewed: a few users have most of the followers and posts.
import { cpSync, existsSync, mkdirSync, mkdtempSync, readdirSync, renameSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { LocalD1Database } from '../../src/server/localD1.ts';
import { applyMigrations } from '../../src/server/migrations.ts';
import { hashPassword } from '../../src/worker/passwords.ts';

/** Follows 300 users, who follow back. The reader's own data has the same size in every database. */
export const READER = 'reader';
/** Follows 5,000 users (all of them in the small database), a fifth of whom follow back. */
export const HEAVY_READER = 'heavy_reader';
/** Followed by every user. Wrote one post in 350, including all of the newest reels in `STAR_CATEGORY`. */
export const STAR = 'star';
/**
 * Posts with i % 7 = 2 get this category. Of the newest 700 posts, 30 are reels in it (3 in each
 * 70), and all 30 belong to the star.
 */
export const STAR_CATEGORY = 'NCB';
/**
 * Seeding stores its hash for the three users named above and NULL for the others. A cached file
 * keeps the old hash, so a new password also needs a new `SEED_VERSION`.
 */
export const PASSWORD = 'password of the benchmark';

/** The data is seeded at this migration. The host under test applies its own later ones, so any build can use the same files. */
const SEEDED_SCHEMA = '0025';
/** Raise this when the seed changes, so that cached files are not reused. */
const SEED_VERSION = 1;
const FRIENDS = 300;
const HEAVY_FOLLOWS = 5000;
const READER_EVENTS = 2000;
/**
 * The reader likes, bookmarks and comments on this many posts, from rowid 701. The reader's own
 * posts start at rowid 902, so above 201 the two would overlap.
 */
const READER_ITEMS = 200;
/**
 * The messages with i below this all go to conversation 1, the reader's chat with the first
 * friend. The others are spread over conversations 2 to 300.
 */
const CHAT_LENGTH = 1000;

/**
 * An apostrophe in a name would end the SQL string that `pick` puts the list in. The row number
 * makes usernames unique: row 3 becomes amara3, and row 29, Ọlá, becomes ola29.
 */
const FIRST_NAMES = `Abena Ada Adebayo Amara Ayo Bola Chidi Chioma Dayo Efua Emeka Fatou Femi Folake Halima Ibrahim Ifeoma Imani Jabari
  Kemi Kofi Kwame Lerato Makena Musa Nala Ngozi Nia Obi Ọlá Sade Sipho Tariq Temi Thabo Tunde Uche Wanjiru Yaw Yusuf Zainab Zuri`;
const LAST_NAMES = `Abubakar Achebe Adeyemi Afolabi Asante Balogun Banda Bello Boateng Diallo Dlamini Eze Hassan Kamau Keita Khumalo Lawal
  Mensah Moyo Mwangi Ndlovu Njoroge Nwosu Obasi Odhiambo Ogunleye Okafor Okeke Okonkwo Ọlátúnjí Osei Owusu Sesay Sow Toure Traore Zulu`;

// SQL expressions over a row number.
/** An id that sorts as unpredictably as a random one. */
const id = (kind: string, number: string) => `printf('${kind}_%08x%024x', (${number}) * 2654435761 % 4294967296, ${number})`;
/** A pseudo-random number between 0 and 1. */
const random = (number: string, salt: number) => `(((${number}) * 2654435761 + ${salt}) % 4294967296 / 4294967296.0)`;
/**
 * Takes one word by row number and starts over after the last: with five words, row 7 gives index
 * 7 % 5 = 2, the third word.
 */
const pick = (words: string, number: string) => {
  const list = words.split(/\s+/);
  return `('${JSON.stringify(list)}' ->> ((${number}) % ${list.length}))`;
};
/**
 * The start of a statement, with a table `n` whose column `i` runs from 0 to count - 1. Row 0 is
 * there before the condition is tested, so even a count of 0 gives one row.
 */
const range = (count: number) => `WITH RECURSIVE n(i) AS (VALUES (0) UNION ALL SELECT i + 1 FROM n WHERE i < ${count - 1})`;

/**
 * The statements must run in this order, on empty tables: later ones select the users, posts and
 * conversations of earlier ones, often by rowid, which is i + 1 for the row inserted as number i.
 */
function seedStatements(posts: number, passwordHash: string): string[] {
  const users = Math.max(1000, posts / 10);
  const now = Date.now();
  // Row 0 is a minute old and each further row 30 seconds older, so low numbers are the newest. A
  // million posts go back about 347 days.
  const earlier = (number: string) => `${now - 60_000} - (${number}) * 30000`;
  // Numbers 0 to 2 are reserved. The random pickers below start at 3, and the random follows at i
  // = 60, which is user 60 / 20 = 3, so these three follow just the users that separate statements
  // give them.
  const [reader, heavyReader, star] = ['0', '1', '2'].map((number) => id('usr', number));
  const friend = (number: string) => id('usr', `(${number}) % ${FRIENDS} * ${Math.floor(users / FRIENDS)} + 3`);
  const anyUser = (number: string, salt: number) => id('usr', `3 + CAST(${users - 3} * ${random(number, salt)} AS INTEGER)`);
  // Squaring favours low numbers: half of the picks fall in the first quarter of the users. With
  // 1,000 users, a random 0.5 gives 3 + 249 = 252, where `anyUser` gives 3 + 498 = 501.
  const popularUser = (number: string, salt: number) => id('usr', `3 + CAST(${users - 3} * pow(${random(number, salt)}, 2) AS INTEGER)`);
  const heavyFollows = Math.min(HEAVY_FOLLOWS, users - 4);
  const followedByHeavy = id('usr', `3 + i * ${Math.floor((users - 4) / heavyFollows)}`);
  const [firstName, lastName] = [pick(FIRST_NAMES, 'i'), pick(LAST_NAMES, 'i')];
  const interests = `json_array(${pick('Music Art Dance Food Sport', 'i')}, ${pick('Science Film Fashion', 'i')})`;
  // Random numbers can produce the same pair twice. OR IGNORE skips a repeat that breaks a
  // uniqueness rule instead of failing the whole statement, so fewer rows may be stored than the
  // range has.
  const follow = 'INSERT OR IGNORE INTO follows (follower_id, following_id, created_at)';
  const like = 'INSERT OR IGNORE INTO post_likes (post_id, user_id, created_at)';
  const event = 'INSERT INTO behavior_events (id, user_id, event_type, entity_id, creator_id, category, value, created_at)';
  const comment = 'INSERT INTO post_comments (id, post_id, author_id, body, created_at)';
  const notification = 'INSERT INTO notifications (id, recipient_id, actor_id, type, text, target_type, target_id, is_read, created_at)';
  const readerItems = `FROM posts WHERE rowid BETWEEN 701 AND ${700 + READER_ITEMS}`;

  // CROSS JOIN makes SQLite read `n` first and look up one post or conversation by rowid for each
  // number. The two likes for each post match the `likes_count` of 2 it is inserted with; post 5
  // gets many more, so its count is computed afterwards.
  return [
    `${range(users)} INSERT INTO users (id, username, display_name, password_hash, bio, location, interests, created_at, updated_at)
     SELECT ${id('usr', 'i')},
       CASE i WHEN 0 THEN '${READER}' WHEN 1 THEN '${HEAVY_READER}' WHEN 2 THEN '${STAR}'
         ELSE LOWER(replace(${firstName}, 'Ọlá', 'Ola')) || i END,
       ${firstName} || ' ' || ${lastName}, iif(i < 3, '${passwordHash}', NULL), 'Makes things', 'Lagos', ${interests}, ${earlier('i')}, ${now}
     FROM n`,
    `INSERT OR IGNORE INTO wallets (user_id, balance_kobo, created_at, updated_at) SELECT id, 1000000000, ${now}, ${now} FROM users`,
    `${range(posts)} INSERT INTO posts (id, author_id, post_type, media_type, caption, media_urls_json, category_primary, categories_json,
       likes_count, comments_count, views_count, created_at, updated_at)
     SELECT iif(i % 10 < 3, ${id('reel', 'i')}, ${id('post', 'i')}),
       CASE WHEN i % 350 = 5 OR (i < 700 AND i % 10 < 3 AND i % 7 = 2) THEN ${star}
         WHEN i BETWEEN 901 AND 960 THEN ${reader} ELSE ${popularUser('i', 7)} END,
       iif(i % 10 < 3, 'reel', 'feed'), iif(i % 10 < 3, 'video', 'image'),
       'What a day at the market! ' || i, '["/api/posts/media/users/usr_1/' || i || '/picture.jpg"]',
       CASE i % 7 WHEN 0 THEN 'Science' WHEN 1 THEN 'Military' WHEN 2 THEN '${STAR_CATEGORY}' ELSE 'General' END, '["General"]',
       2, i % 11, i % 2000, ${earlier('i')}, ${now} FROM n`,
    `${range(posts * 2)} ${like} SELECT p.id, ${anyUser('i', 5)}, ${earlier('i')} FROM n CROSS JOIN posts p ON p.rowid = i / 2 + 1`,
    // The star's newest post is on the first page of Home and is liked by a tenth of all users.
    `${range(users / 10)} ${like} SELECT ${id('post', '5')}, ${anyUser('i', 11)}, ${earlier('i')} FROM n`,
    `UPDATE posts SET likes_count = (SELECT COUNT(*) FROM post_likes WHERE post_id = posts.id) WHERE id = ${id('post', '5')}`,
    `${range(users / 10)} ${comment} SELECT ${id('cmt', 'i')}, ${id('post', '5')}, ${anyUser('i', 13)}, 'Lovely!', ${earlier('i')} FROM n`,

    `${range(users * 20)} ${follow} SELECT ${id('usr', 'i / 20')}, ${popularUser('i', 99)}, ${earlier('i')} FROM n WHERE i >= 60`,
    `${follow} SELECT id, ${star}, created_at FROM users WHERE id <> ${star}`,
    `${range(FRIENDS)} ${follow} SELECT ${reader}, ${friend('i')}, ${earlier('i')} FROM n
     UNION ALL SELECT ${friend('i')}, ${reader}, ${earlier('i')} FROM n`,
    `${range(heavyFollows)} ${follow} SELECT ${heavyReader}, ${followedByHeavy}, ${earlier('i')} FROM n
     UNION ALL SELECT ${followedByHeavy}, ${heavyReader}, ${earlier('i')} FROM n WHERE i % 5 = 0`,

    `${range(posts / 5)} ${event} SELECT ${id('beh', 'i')}, ${anyUser('i', 3)}, 'feed_view', p.id, p.author_id, 'Science', 0.2, ${earlier('i')}
     FROM n CROSS JOIN posts p ON p.rowid = i + 1`,
    `${range(READER_EVENTS)} ${event} SELECT ${id('own', 'i')}, ${reader}, 'like', NULL, ${friend('i')}, 'Science', 0.9, ${earlier('i')} FROM n`,
    `INSERT INTO user_interest_profiles (user_id, dimension, score, confidence, updated_at) VALUES (${reader}, 'science', 9, 1, ${now})`,

    `${like} SELECT id, ${reader}, created_at ${readerItems}`,
    `INSERT INTO post_bookmarks (post_id, user_id, created_at) SELECT id, ${reader}, created_at ${readerItems}`,
    `INSERT INTO user_saved_sounds (post_id, user_id, created_at) SELECT id, ${reader}, created_at ${readerItems} AND post_type = 'reel'`,
    `${comment} SELECT ${id('own', 'rowid')}, id, ${reader}, 'Well done!', created_at ${readerItems}`,
    `${range(READER_ITEMS + posts / 5)} ${notification}
     SELECT ${id('notif', 'i')}, iif(i < ${READER_ITEMS}, ${reader}, ${popularUser('i', 17)}), ${friend('i')}, 'like', 'Liked your post.', 'post',
       ${id('post', '5')}, i % 2, ${earlier('i')} FROM n`,

    `${range(FRIENDS)} INSERT INTO conversations (id, participant_one_id, participant_two_id, last_message_text, last_message_at, created_at)
     SELECT ${id('conv', 'i')}, min(${reader}, ${friend('i')}), max(${reader}, ${friend('i')}), 'See you', ${earlier('i')}, ${now} FROM n`,
    `${range(CHAT_LENGTH + posts)} INSERT INTO direct_messages
       (id, conversation_id, sender_id, recipient_id, message_text, is_read, created_at, updated_at)
     SELECT ${id('msg', 'i')}, c.id, c.participant_one_id, c.participant_two_id, 'How was your day, my friend?', 1, ${earlier('i')}, ${now}
     FROM n CROSS JOIN conversations c ON c.rowid = iif(i < ${CHAT_LENGTH}, 1, 2 + i % ${FRIENDS - 1})`,
  ];
}

/** Returns the path of a database with this many posts. Seeds it on first use, which takes minutes for a million. */
export async function seededDatabase(folder: string, posts: number): Promise<string> {
  const path = join(folder, `posts-${posts}-v${SEED_VERSION}.sqlite`);
  // A file at this path is complete, because the rename below is the one step that puts it there.
  if (existsSync(path)) return path;
  console.log(`Seeding ${path} …`);
  mkdirSync(folder, { recursive: true });
  // Inside `folder`, so that the final rename stays on one file system. Between two file systems
  // it would fail.
  const scratch = mkdtempSync(join(folder, 'seeding-'));
  try {
    const migrations = join(import.meta.dirname, '../../migrations');
    // Compares the first four characters as text, which works because the numbers are padded with
    // zeros: 0009 sorts before 0025, and 0026 is left out.
    for (const name of readdirSync(migrations)) if (name.slice(0, 4) <= SEEDED_SCHEMA) cpSync(join(migrations, name), join(scratch, name));
    const database = new LocalD1Database(join(scratch, 'database'));
    // A partly seeded file is discarded, so durability does not matter here.
    database.engine.exec('PRAGMA journal_mode = MEMORY; PRAGMA synchronous = OFF; PRAGMA foreign_keys = OFF; PRAGMA cache_size = -1000000');
    applyMigrations(database, scratch);
    for (const sql of seedStatements(posts, await hashPassword(PASSWORD))) database.engine.exec(sql);
    database.close();
    renameSync(join(scratch, 'database'), path);
  } finally {
    // Runs after a failure too, and then also removes the partial database, so the next call seeds
    // from the start. After success the database has already moved out.
    rmSync(scratch, { recursive: true });
  }
  return path;
}
