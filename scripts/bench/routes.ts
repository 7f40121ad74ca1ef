/*
 * Gathers ids straight from the database file, signs in two readers over HTTP, and returns
 * functions that each build one request. None of the returned functions sends anything: the caller
 * passes a rising number and sends the result itself. The requests share the reader's token,
 * unless a route names the heavy reader or removes the token. Reads and writes use the same
 * account, so the order of the entries matters to a caller that runs them in turn.
 */
import { DatabaseSync } from 'node:sqlite';
import { HEAVY_READER, PASSWORD, READER, STAR, STAR_CATEGORY } from './data.ts';
import { type BenchRequest, send } from './load.ts';

const PIN = '739164';

/** Builds a route's next request. `n` counts up, so that writes differ. */
type Route = (n: number) => BenchRequest;

/** Signs in at the host on this port and returns the routes to time, by name. */
export async function openRoutes(port: number, databasePath: string): Promise<Record<string, Route>> {
  const database = new DatabaseSync(databasePath, { readOnly: true });
  // Returns the first column of each row as text, whatever its name, so a query should select just
  // one.
  const column = (sql: string) =>
    database
      .prepare(sql)
      .all()
      .map((row) => String(Object.values(row)[0]));
  const posts = column('SELECT id FROM posts WHERE rowid BETWEEN 101 AND 700');
  const users = column('SELECT id FROM users WHERE rowid BETWEEN 101 AND 700');
  const [viralPost] = column('SELECT id FROM posts WHERE rowid = 6');
  // The order fixes which chat is which. In a database from benchData.ts the first holds the long
  // thread and is only read here. The second receives the new messages, so writing does not
  // lengthen the thread that is timed.
  const [chat, otherChat] = column('SELECT id FROM conversations WHERE rowid <= 2 ORDER BY rowid');
  database.close();

  const data = async (request: BenchRequest) => JSON.parse(String(await send(port, request))).data;
  const signIn = (identifier: string) => data({ method: 'POST', path: '/api/auth/login', body: { identifier, password: PASSWORD } });
  const [reader, heavyReader] = [await signIn(READER), await signIn(HEAVY_READER)];

  // Without a fourth argument the request carries the reader's token, so this can only be called
  // after the sign-in above.
  const call = (method: string, path: string, body?: object, { token } = reader): BenchRequest => ({
    method,
    path: `/api${path}`,
    token,
    body,
  });
  const get =
    (path: string, user = reader): Route =>
    () =>
      call('GET', path, undefined, user);
  // Cycles through the queries: with four of them, n = 5 sends the second. Encoding is needed for
  // the space and the accented letters.
  const search =
    (...queries: string[]): Route =>
    (n) =>
      call('GET', `/social/search?q=${encodeURIComponent(queries[n % queries.length] ?? '')}`);
  const engage = (n: number, body: object) => call('POST', `/posts/${posts[n % posts.length]}/engagement`, body);
  /** Alternates with each pass over the list, so that every toggle is a real write. */
  const isOn = (n: number, list: string[]) => Math.floor(n / list.length) % 2 === 0;
  // This must run before the table is returned, because Tip sends the token from this answer
  // instead of a PIN.
  const { walletAuthToken } = await data(call('POST', '/wallet/pin/setup', { pin: PIN, confirmPin: PIN }));

  return {
    Home: get('/posts/feed'),
    'Home, ranked': get('/posts/feed?ranked=1'),
    'Home, follows 5,000': get('/posts/feed', heavyReader),
    'Following tab': get('/posts/feed?tab=following'),
    'Following tab, follows 5,000': get('/posts/feed?tab=following', heavyReader),
    'Reels, ranked': get('/reels'),
    'Reels, ordinary authors': get('/reels?category=Science'),
    'Reels, author followed by all': get(`/reels?category=${STAR_CATEGORY}`),
    'People suggestions': get('/social/discovery/people-you-may-love'),
    'Search, a handle': search('chidi48', 'kofi315', 'zuri83', 'nobody_here'),
    'Search, a name': search('zainab', 'okafor', 'kwame mensah', 'ọlá'),
    'Search, two letters': search('ad', 'ko', 'zu', 'qx'),
    'Followers of the star': get(`/social/${STAR}/followers`),
    'Follow counts of the star': get(`/social/${STAR}/counts`),
    'Followed users': get('/social/me/following', heavyReader),
    'Posts of the star': get(`/posts/creator/${STAR}?limit=20`),
    'Own posts': get('/posts/mine'),
    'Liked posts': get('/posts/liked'),
    Bookmarks: get('/posts/bookmarks'),
    'Saved sounds': get('/posts/saved-sounds'),
    'Comments by a user': get(`/posts/creator/${READER}/comments`),
    'Comments of a viral post': get(`/posts/${viralPost}/engagement`),
    Inbox: get('/messages/conversations'),
    Conversation: get(`/messages/conversations/${chat}/messages`),
    Notifications: get('/notifications'),
    'Unread count': get('/notifications/unread-count'),
    Wallet: get('/wallet'),

    // Writes come last, because they change what the lists return.
    View: (n) => ({ ...engage(n, { action: 'view', viewSessionId: `session-${n}` }), token: undefined }),
    // With 600 posts, n = 0 to 599 likes each post once, and n = 600 to 1199 takes the likes back
    // in the same order.
    Like: (n) => engage(n, { action: 'like', liked: isOn(n, posts) }),
    Bookmark: (n) => engage(n, { action: 'bookmark', bookmarked: isOn(n, posts) }),
    Comment: (n) => engage(n, { action: 'comment', text: 'Beautiful!' }),
    Follow: (n) => call(isOn(n, users) ? 'POST' : 'DELETE', `/social/${users[n % users.length]}/follow`),
    // The number is part of the id, so a repeated n would reuse the id of a post that already
    // exists.
    Publish: (n) =>
      call('POST', '/posts', { id: `post_bench_${n}`, mediaUrls: [`/api/posts/media/users/${reader.user.id}/post_bench_${n}/1.jpg`] }),
    Message: () => call('POST', `/messages/conversations/${otherChat}/messages`, { text: 'On my way.' }),
    Tip: (n) => call('POST', '/wallet/tip', { creatorId: users[n % users.length], amountNaira: 1, walletAuthToken }),
  };
}
