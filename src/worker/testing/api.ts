/*
 * Builds a complete app for one test, with its own migrated database, and passes requests straight
 * to the HTTP handler without a network. `api` wraps `raw` and unpacks the response, while
 * `person` writes a user and a session directly to the database, so tests need not sign up first.
 */
import type { Row } from '../../server/bindings.ts';
import { KelumiDatabase } from '../../server/db.ts';
import { newId } from '../../server/ids.ts';
import { LocalD1Database } from '../../server/localD1.ts';
import { applyMigrations } from '../../server/migrations.ts';
import type { WorkerEnv } from '../env.ts';
import { handleHttpRequest } from '../http.ts';
import { issueAuthSession, resolveJwtSecret } from '../session.ts';

/**
 * The response with its JSON envelope opened. For a response that is not JSON, `data` is the plain
 * text and `error` is undefined.
 */
export interface TestResponse {
  status: number;
  // biome-ignore lint/suspicious/noExplicitAny: tests read responses of every shape
  data: any;
  error?: { code: string; message: string; details?: unknown };
  headers: Headers;
}

export interface TestPerson {
  id: string;
  username: string;
  token: string;
}

/**
 * A `TestPerson` can be passed as it is, because its token is picked up and its other fields are
 * ignored.
 */
interface TestRequest {
  token?: string;
  /** Sent as JSON unless it is a string, bytes or a form. */
  body?: unknown;
  headers?: Record<string, string>;
  /** The network address that the request comes from. */
  client?: string;
}

/** The whole API over an in-memory database: `api('POST /api/auth/login', { body })`. */
export function createTestApp(settings: WorkerEnv = {}) {
  const database = new LocalD1Database();
  applyMigrations(database);
  // `settings` comes last, so a test can replace any default, including the secret.
  const env: WorkerEnv = { DB: database, JWT_SECRET: 'secret of the tests', APP_HOSTNAME: 'app.test', ...settings };
  const db = new KelumiDatabase(database);

  async function raw(line: string, { token, body, headers = {}, client }: TestRequest = {}): Promise<Response> {
    // The line is split at spaces, so a path must have its spaces encoded or the rest is dropped.
    const [method = 'GET', path = '/'] = line.split(' ');
    const sent = new Headers(headers);
    if (token) sent.set('Authorization', `Bearer ${token}`);
    const asIs =
      body === undefined || typeof body === 'string' || body instanceof FormData || body instanceof Uint8Array || body instanceof Blob;
    // A form must not get a content type here: `Request` adds the multipart type with the boundary
    // it chose.
    if (!asIs) sent.set('Content-Type', 'application/json');
    const payload = asIs ? (body as BodyInit | undefined) : JSON.stringify(body);
    // The address goes into a copy of the environment, so it does not carry over to later
    // requests.
    return handleHttpRequest(
      new Request(`http://app.test${path}`, { method, headers: sent, body: payload }),
      client ? { ...env, CLIENT_ADDRESS: client } : env,
    );
  }

  async function api(line: string, options?: TestRequest): Promise<TestResponse> {
    const response = await raw(line, options);
    const text = await response.text();
    // An empty body skips `JSON.parse`, which would throw on it.
    const envelope = text && response.headers.get('Content-Type')?.includes('json') ? JSON.parse(text) : { data: text };
    return { status: response.status, data: envelope.data, error: envelope.error, headers: response.headers };
  }

  /** Creates a user with a valid session. */
  async function person(username: string, columns: Row = {}): Promise<TestPerson> {
    const user = await db.createUser({ id: newId('usr'), username, display_name: username, ...columns });
    // The secret is resolved from the same environment that the handler receives, otherwise the
    // token would be rejected.
    const token = await issueAuthSession(db, user, resolveJwtSecret(env), new Request('http://app.test'));
    return { id: user.id, username: user.username, token };
  }

  return { api, raw, person, db, database, env };
}
