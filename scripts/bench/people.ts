// One process of the community. Its people send what the client sends while they read Home, like, comment, write to each other and
// post photos: about 1.7 requests a second each, most of them polls, views, photos and events for the ranking.
import { randomBytes } from 'node:crypto';
import { Agent } from 'node:http';
import { setTimeout as sleep } from 'node:timers/promises';
import { PASSWORD } from './data.ts';
import { send } from './load.ts';

export interface Joining {
  port: number;
  idleConnections: number;
  usernames: string[];
}

/** What happened since the previous report. */
export interface Report {
  responses: number;
  /** The milliseconds of each request to /api/health, including those that were still waiting. */
  health: number[];
  failures: string[];
  /** The ids of what the host said it had stored, by table. */
  stored: { post_comments: string[]; direct_messages: string[]; posts: string[] };
}

const MINUTE = 60_000;
const HEALTH_INTERVAL_MS = 100;
const RETRY_MS = 1000;
/** As in the client. */
const TIMEOUT_MS = 30_000;
const PHOTO = new File([randomBytes(150_000)], 'photo.webp', { type: 'image/webp' });

/** What a browser and the proxy add to each request. */
const HEADERS = {
  Accept: '*/*',
  'Accept-Encoding': 'gzip, deflate, br, zstd',
  'Accept-Language': 'en-NG,en;q=0.9',
  Referer: 'https://app.example.com/',
  'Sec-Ch-Ua': '"Chromium";v="142", "Not_A Brand";v="99"',
  'Sec-Ch-Ua-Mobile': '?1',
  'Sec-Ch-Ua-Platform': '"Android"',
  'Sec-Fetch-Dest': 'empty',
  'Sec-Fetch-Mode': 'cors',
  'Sec-Fetch-Site': 'same-origin',
  'User-Agent': 'Mozilla/5.0 (Linux; Android 10; K) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/142.0.0.0 Mobile Safari/537.36',
  'X-Forwarded-For': '192.0.2.1',
  'X-Forwarded-Host': 'app.example.com',
  'X-Forwarded-Proto': 'https',
};

/**
 * `health` holds promises, so a measurement belongs to the report in which it began, even if it
 * ends after that report was asked for.
 */
const newReport = () => {
  const stored: Report['stored'] = { post_comments: [], direct_messages: [], posts: [] };
  return { responses: 0, health: [] as Promise<number>[], failures: [] as string[], stored };
};
/**
 * Replaced at each 'report' message, so read this variable after an await, not before. A request
 * that spans two reports counts in the later one.
 */
let report = newReport();

/** Like a proxy, keeps some connections while they are idle and opens new ones beyond. */
let proxy = new Agent();
let port = 0;
/** Signed in, but without the app open. */
let newcomers: Person[] = [];
/**
 * Those with the app open in this process. Friends are picked from here, so people write only to
 * others in the same process.
 */
const people: Person[] = [];
const photos: string[] = [];

const pick = <T>(list: T[]): T | undefined => list[Math.floor(Math.random() * list.length)];

/**
 * Counts a success or records the failure, then passes the error on. The callers decide what
 * follows: `persist` tries again, `keepDoing` moves on.
 */
async function fetchBytes(method: string, path: string, token?: string, body?: object): Promise<Buffer> {
  try {
    const signal = AbortSignal.timeout(TIMEOUT_MS);
    const response = await send(port, { method, path, token, body, headers: HEADERS, signal }, proxy);
    report.responses += 1;
    return response;
  } catch (error) {
    report.failures.push(String(error));
    throw error;
  }
}

interface HomePost {
  id: string;
  creator: { id: string };
  category: string;
}

/**
 * `signIn` must come first, since it sets the token, and then `scroll`, since liking and
 * commenting need the post that it puts on the screen.
 */
class Person {
  id = '';
  token = '';
  /** The post on the screen. */
  #post?: HomePost;
  #nextPosts: HomePost[] = [];
  /**
   * A ready piece of the query string. It is empty at first and after the last page, so the feed
   * then starts again from the top.
   */
  #cursor = '';

  async call(method: string, path: string, body?: object) {
    return JSON.parse(String(await fetchBytes(method, `/api${path}`, this.token, body))).data;
  }

  async signIn(identifier: string): Promise<void> {
    const { user, token } = await this.call('POST', '/auth/login', { identifier, password: PASSWORD });
    this.id = user.id;
    this.token = token;
    // `scroll` needs a photo to fetch. Sign-ins run one after another, so the first person
    // supplies it before anybody here scrolls. If this fails, `persist` repeats the whole sign-in.
    if (photos.length === 0) await this.publish();
  }

  async connect(): Promise<void> {
    const { ticket } = await this.call('POST', '/messages/realtime-inbox-ticket', {});
    // `connect` does not wait for the socket to open. A connection that fails now or breaks later
    // ends in `onclose`, which starts again with a new ticket.
    const inbox = new WebSocket(`ws://127.0.0.1:${port}/api/messages/realtime?ticket=${ticket}`);
    inbox.onmessage = ({ data }) => String(data).includes('inbox:message:new') && this.countMessages().catch(() => {});
    inbox.onclose = async () => {
      report.failures.push('A WebSocket was closed.');
      await sleep(RETRY_MS);
      await persist(() => this.connect());
    };
  }

  countNotifications = () => this.call('GET', '/notifications/unread-count');
  countMessages = () => this.call('GET', '/messages/unread-count');

  #engage = (action: string, fields: object) => this.call('POST', `/posts/${this.#post?.id}/engagement`, { action, ...fields });
  #track(event: string, durationMs?: number) {
    const { id: entityId, creator, category } = this.#post ?? {};
    return this.call('POST', '/retention/event', { event, entityId, creatorId: creator?.id, category, durationMs });
  }

  async scroll() {
    if (this.#post) await this.#track('feed_dwell', 3000);
    if (this.#nextPosts.length === 0) {
      const page = await this.call('GET', `/posts/feed?tab=foryou&limit=20&ranked=1${this.#cursor}`);
      this.#nextPosts = page.posts;
      this.#cursor = page.nextCursor ? `&cursor=${encodeURIComponent(page.nextCursor)}` : '';
    }
    this.#post = this.#nextPosts.shift();
    await Promise.all([fetchBytes('GET', pick(photos) ?? ''), this.#engage('view', { viewSessionId: 'unused' }), this.#track('feed_view')]);
  }

  async like() {
    await Promise.all([this.#engage('like', { liked: true }), this.#track('like')]);
  }

  async comment() {
    await this.call('GET', `/posts/${this.#post?.id}/engagement`);
    const { comments } = await this.#engage('comment', { text: 'Beautiful!' });
    // Takes the last comment in the reply to be the new one. Its id is noted after the host has
    // acknowledged it, because the parent later looks for the noted ids in the database.
    report.stored.post_comments.push(comments.at(-1).id);
    await this.#track('comment_create');
  }

  async write() {
    const friend = pick(people.filter((person) => person !== this));
    if (!friend) return;
    const { id: conversationId } = await this.call('POST', `/messages/conversations/${friend.id}`, {});
    await this.call('GET', `/messages/conversations/${conversationId}/messages?limit=50`);
    await this.call('POST', '/messages/typing', { conversationId, typing: true });
    const { id } = await this.call('POST', `/messages/conversations/${conversationId}/messages`, { text: 'How was your day?' });
    report.stored.direct_messages.push(id);
  }

  async publish() {
    const id = `post_${crypto.randomUUID()}`;
    const form = new FormData();
    form.set('file', PHOTO);
    form.set('postId', id);
    // No Content-Type here: `fetch` sets it together with the boundary that separates the parts of
    // the form.
    const headers = { ...HEADERS, Authorization: `Bearer ${this.token}` };
    const response = await fetch(`http://127.0.0.1:${port}/api/posts/upload`, { method: 'POST', headers, body: form });
    const { mediaUrl } = (await response.json()).data;
    await this.call('POST', '/posts', { id, mediaUrls: [mediaUrl], caption: 'What a day!' });
    report.stored.posts.push(id);
    photos.push(new URL(mediaUrl).pathname);
  }
}

/** How many times a minute a person does something. */
const HABITS: [timesPerMinute: number, act: (person: Person) => Promise<unknown>][] = [
  [20, (person) => person.countNotifications()],
  [4, (person) => person.countMessages()],
  [16, (person) => person.scroll()],
  [2, (person) => person.like()],
  [0.5, (person) => person.comment()],
  [1, (person) => person.write()],
  [0.05, (person) => person.publish()],
];

/**
 * Never rejects and has no limit: it repeats the act, a second after each failure, until it
 * succeeds.
 */
async function persist(act: () => Promise<unknown>): Promise<void> {
  const succeeds = () =>
    act().then(
      () => true,
      () => false,
    );
  while (!(await succeeds())) await sleep(RETRY_MS);
}

async function keepDoing(timesPerMinute: number, act: () => Promise<unknown>): Promise<never> {
  for (;;) {
    // Uniform between 0 and twice the average: for 16 times a minute, 0 to 7.5 seconds, or 3.75 on
    // average. The wait starts when the previous act has ended, so a slow host lowers the rate.
    await sleep((MINUTE / timesPerMinute) * 2 * Math.random());
    // Failures are in the report.
    await act().catch(() => {});
  }
}

async function openApp(person: Person): Promise<void> {
  await persist(() => person.connect());
  await persist(() => person.scroll());
  people.push(person);
  // Not awaited, as `keepDoing` never ends. The loops run side by side, so a person can scroll
  // while a message is being sent.
  for (const [timesPerMinute, act] of HABITS) keepDoing(timesPerMinute, () => act(person));
}

async function signIn({ usernames, idleConnections, ...joining }: Joining): Promise<void> {
  // 0 means that nobody has joined yet. Later messages just add people: a second timer would
  // double the ten health requests a second.
  if (port === 0) {
    port = joining.port;
    proxy = new Agent({ keepAlive: true, maxFreeSockets: idleConnections });
    setInterval(() => report.health.push(measureHealth()), HEALTH_INTERVAL_MS);
  }
  for (const username of usernames) {
    const person = new Person();
    await persist(() => person.signIn(username));
    newcomers.push(person);
  }
}

async function measureHealth(): Promise<number> {
  const start = performance.now();
  // A failure counts with the time it took, up to about 30 seconds, and does not reject, so it
  // cannot break the report that waits for it.
  await fetchBytes('GET', '/api/health').catch(() => {});
  return performance.now() - start;
}

// The habits never end by themselves, so without this the process could outlive its parent.
process.on('disconnect', () => process.exit());
process.on('message', async (message: Joining | 'open' | 'report') => {
  if (message === 'report') {
    const current = report;
    // Swapped before the wait below, so what happens during it goes into the next report and is
    // not counted twice.
    report = newReport();
    process.send?.({ ...current, health: await Promise.all(current.health) } satisfies Report);
  } else if (message === 'open') {
    // Starts them all at once. The reply means that they have begun, not that their first page is
    // there.
    newcomers.forEach(openApp);
    newcomers = [];
    process.send?.('opened');
  } else {
    await signIn(message);
    process.send?.('signed in');
  }
});
