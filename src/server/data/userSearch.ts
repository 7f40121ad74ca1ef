// Substring search over the index tables of migration 0029, with a fixed bound on the rows that one search reads.
//
// Results are ordered by name, which the text indexes do not provide. So a text with few index hits is served by sorting its
// hits, and a common text by scanning users in name order until the page is full. The result is exact unless both limits
// of the last round are exceeded; then matches late in the alphabet can be missed.
import { bareHandle, plainLetters } from '../../shared/handle.ts';
import type { Connection } from './connection.ts';
import { TREASURY_USER_ID } from './wallet.ts';

/** Small limits first: a very rare and a very common text are both settled without reading many rows. */
const ROUNDS = [
  { maxHits: 250, maxScanned: 5_000 },
  { maxHits: 10_000, maxScanned: 200_000 },
];
/** The database rejects LIKE patterns over 50 bytes, including the two "%". */
const MAX_TEXT_BYTES = 48;
/** Sorts after every other character, which turns a prefix into a range. */
const LAST_CHARACTER = 'char(1114111)';
const WILDCARD = /[%_]/;

// Parameters: ?1 is the source's key, ?2 the searcher, ?3 the limit, ?4 the text, ?5 to ?7 its other spellings.
const nameContains = (text: string) => `s.name LIKE '%' || ${text} || '%'`;
const IS_PREFIX = `s.handle LIKE ?4 || '%'`;

/** Conditions for the three groups of results: exact handle, handle prefix, any other match. */
const EXACT = 's.handle = LOWER(?4)';
const PREFIX = `${IS_PREFIX} AND NOT ${EXACT}`;
const OTHER = `(s.handle LIKE '%' || ?4 || '%' OR ${nameContains('?4')}
  OR (?5 IS NOT NULL AND (${nameContains('?5')} OR ${nameContains('?6')} OR ${nameContains('?7')}))) AND NOT ${IS_PREFIX}`;

const ROWS = 'SELECT user_id, handle, name FROM user_search';
const BY_HANDLE = `${ROWS} WHERE handle = LOWER(?1)`;
const BY_IDS = `${ROWS} WHERE id IN (SELECT value FROM json_each(?1))`;

/** Where to look for a group. It may include too many users: the group's condition decides. */
interface Lookup {
  /** Selects the `id` of each index hit for the key. */
  hits: string;
  key: string;
  /** The condition of a scan in name order. */
  scope?: string;
}

function handleLookup(prefix: string): Lookup {
  // Written exactly as in the indexes on the first one and two characters of the handle.
  const length = Math.min(characterCount(prefix), 2);
  return {
    hits: `SELECT id FROM user_search WHERE handle >= ?1 AND handle < ?1 || ${LAST_CHARACTER} ORDER BY handle`,
    key: prefix,
    scope: `substr(handle, 1, ${length}) = LOWER(substr(?4, 1, ${length}))`,
  };
}

/** The first NOT EXISTS runs once, and saves a lookup per hit for a searcher whom no one has blocked. */
const selectSql = (condition: string, source: string) => `SELECT s.user_id FROM (${source}) s
  WHERE ${condition} AND s.user_id <> ?2 AND s.user_id <> '${TREASURY_USER_ID}'
    AND s.user_id NOT IN (SELECT blocked_id FROM user_blocks WHERE blocker_id = ?2)
    AND (NOT EXISTS (SELECT 1 FROM user_blocks WHERE blocked_id = ?2)
      OR NOT EXISTS (SELECT 1 FROM user_blocks WHERE blocker_id = s.user_id AND blocked_id = ?2))
  ORDER BY s.name, s.user_id LIMIT ?3`;

const truncate = (text: string) => text.slice(0, new TextEncoder().encodeInto(text, new Uint8Array(MAX_TEXT_BYTES)).read);
const lowerAscii = (text: string) => text.replace(/[A-Z]/g, (letter) => letter.toLowerCase());
const characterCount = (text: string) => [...text].length;

/** LIKE ignores the case of A to Z only. "ọlá" and "ỌLÁ" find "Ọlá" through the lower-case, title-case and upper-case spellings. */
function otherSpellings(text: string): string[] {
  if (!/\P{ASCII}/u.test(text)) return [];
  const lower = text.toLowerCase();
  return [lower, lower.replace(/(?<![\p{L}\p{M}])\p{L}/gu, (letter) => letter.toUpperCase()), text.toUpperCase()].map(truncate);
}

/** Finds the users whose handle or name contains the longest wildcard-free part of any spelling. */
function substringLookup(spellings: string[]): Lookup {
  const longestPart = (spelling: string) => spelling.split(WILDCARD).reduce((a, b) => (characterCount(b) > characterCount(a) ? b : a));
  const parts = [...new Set(spellings.map((spelling) => lowerAscii(longestPart(spelling))))];
  if (parts.every((part) => characterCount(part) >= 3)) {
    // Inside double quotes nothing is FTS syntax, and a doubled quote is a literal one.
    const phrases = parts.map((part) => `"${part.replaceAll('"', '""')}"`);
    return { hits: 'SELECT rowid AS id FROM user_search_text WHERE user_search_text MATCH ?1', key: phrases.join(' OR ') };
  }
  return {
    hits: `SELECT t.doc AS id FROM json_each(?1) j
      CROSS JOIN user_search_trigrams t ON t.term >= j.value AND t.term <= j.value || ${LAST_CHARACTER} || ${LAST_CHARACTER}`,
    key: JSON.stringify(parts.map((part) => [...part].slice(0, 3).join(''))),
  };
}

/**
 * Ids of the active users whose handle or name contains the query: the exact handle, then handles that start with it, then the rest,
 * each group ordered by name. "%" and "_" are wildcards.
 */
export async function searchUserIds(db: Connection, query: string, searcherId: string, limit: number): Promise<string[]> {
  const text = truncate(bareHandle(query));
  // SQLite treats NUL as the end of a pattern.
  if (!text.trim() || text.includes('\0')) return [];
  const spellings = otherSpellings(text);
  const [lower = null, title = null, upper = null] = spellings;
  const ids = new Set<string>();

  /** Appends the best matches of the source to the result. */
  const collect = async (condition: string, source: string, key: string | number, wanted = text) => {
    const values = [key, searcherId, limit, wanted, ...(condition === OTHER ? [lower, title, upper] : [])];
    for (const row of await db.list<{ user_id: string }>(selectSql(condition, source), ...values)) ids.add(row.user_id);
  };

  const collectGroup = async (condition: string, { hits, key, scope = 'TRUE' }: Lookup) => {
    const hitsSql = `SELECT COUNT(*) AS count, json_group_array(id) AS list FROM (${hits} LIMIT ?2)`;
    let found = { count: 0, list: '[]' };
    for (const { maxHits, maxScanned } of ROUNDS) {
      if (ids.size >= limit) return;
      found = (await db.first<typeof found>(hitsSql, key, maxHits)) ?? found;
      if (found.count < maxHits) break;
      await collect(condition, `${ROWS} WHERE ${scope} ORDER BY name, user_id LIMIT ?1`, maxScanned);
    }
    if (found.count > 0 && ids.size < limit) await collect(condition, BY_IDS, found.list);
  };

  const substring = substringLookup([text, ...spellings]);
  const [literalPrefix] = text.split(WILDCARD);
  // Handles have no accents.
  const handle = plainLetters(text);
  await collect(EXACT, BY_HANDLE, handle, handle);
  await collectGroup(PREFIX, literalPrefix ? handleLookup(lowerAscii(literalPrefix)) : substring);
  await collectGroup(OTHER, substring);
  return [...ids].slice(0, limit);
}
