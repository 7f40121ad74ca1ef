import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { Miniflare, type WorkerOptions } from 'miniflare';
import config from '../../wrangler.json' with { type: 'json' };

/** Splits SQL like the platform's migration tool: at semicolons outside comments, quotes and BEGIN or CASE … END blocks. */
function splitStatements(sql: string): string[] {
  const statements = [''];
  let depth = 0;
  for (const [token] of sql.matchAll(/--.*|\/\*[\s\S]*?\*\/|'[^']*'|"[^"]*"|\w+|[\s\S]/g)) {
    if (/^(?:--|\/\*)/.test(token)) continue;
    if (/^(?:BEGIN|CASE)$/i.test(token)) depth++;
    if (/^END$/i.test(token)) depth--;
    if (token === ';' && depth === 0) statements.push('');
    else statements[statements.length - 1] += token;
  }
  return statements.map((statement) => statement.trim()).filter(Boolean);
}

/** Wraps the worker so that every database call first waits for a response from the binding GATE. */
const GATED_ENTRY = `
  import worker from './worker.js';
  export * from './worker.js';
  let DB;
  function gated(db, gate) {
    const wait = (sql, run) => gate.fetch('http://gate', { method: 'POST', body: sql }).then(run);
    const wrap = (sql, inner) => ({
      sql,
      inner,
      bind: (...values) => wrap(sql, inner.bind(...values)),
      ...Object.fromEntries(['first', 'all', 'run'].map((name) => [name, () => wait(sql, () => inner[name]())])),
    });
    return {
      prepare: (sql) => wrap(sql, db.prepare(sql)),
      batch: (list) => wait(list.map(({ sql }) => sql).join(';'), () => db.batch(list.map(({ inner }) => inner))),
    };
  }
  export default { ...worker, fetch: (request, env, context) => worker.fetch(request, { ...env, DB: (DB ??= gated(env.DB, env.GATE)) }, context) };`;

/**
 * Runs the posted statements as one batch. The runtime's own database proxy is not used: it prepares each statement in a blocking call
 * between threads, which is slow and can wake up before its result on a busy machine.
 */
const MIGRATOR = `
  export default {
    async fetch(request, env) {
      const { binding, statements } = await request.json();
      return env[binding].batch(statements.map((sql) => env[binding].prepare(sql))).then(
        () => new Response(),
        (error) => new Response(error.message, { status: 500 }),
      );
    },
  };`;

/** Translates `wrangler.json` into the local runtime's options. */
function deployedWorker(secrets: Record<string, string>) {
  const { assets, queues } = config;
  const sqliteClasses = config.migrations.flatMap((migration) => migration.new_sqlite_classes);
  return {
    name: config.name,
    modulesRoot: dirname(config.main),
    modules: [{ type: 'ESModule', path: config.main }],
    compatibilityDate: config.compatibility_date,
    compatibilityFlags: config.compatibility_flags,
    bindings: { ...config.vars, ...secrets },
    assets: {
      directory: assets.directory,
      binding: assets.binding,
      routerConfig: { has_user_worker: true },
      assetConfig: { html_handling: assets.html_handling as 'none', not_found_handling: assets.not_found_handling as 'none' },
    },
    d1Databases: Object.fromEntries(config.d1_databases.map((db) => [db.binding, db.database_name])),
    r2Buckets: Object.fromEntries(config.r2_buckets.map((bucket) => [bucket.binding, bucket.bucket_name])),
    durableObjects: Object.fromEntries(
      config.durable_objects.bindings.map(({ name, class_name: className }) => [
        name,
        { className, useSQLite: sqliteClasses.includes(className) },
      ]),
    ),
    queueProducers: Object.fromEntries(queues.producers.map(({ binding, queue }) => [binding, queue])),
    queueConsumers: Object.fromEntries(
      queues.consumers.map((consumer) => [
        consumer.queue,
        { maxBatchTimeout: consumer.max_batch_timeout, maxRetries: consumer.max_retries },
      ]),
    ),
  } satisfies WorkerOptions;
}

/**
 * Starts the built worker on the platform's local runtime, with a migrated database. With `beforeQuery`, each database call of a
 * request waits until that function resolves.
 */
export async function startEdge(secrets: Record<string, string>, beforeQuery?: (sql: string) => Promise<void>) {
  if (!existsSync('dist-server/built')) throw new Error('There is no build to test. See the build error at the top of this output.');
  const worker = deployedWorker(secrets);
  const gate = beforeQuery && {
    modules: [{ type: 'ESModule' as const, path: join(worker.modulesRoot, 'gated.js'), contents: GATED_ENTRY }, ...worker.modules],
    serviceBindings: {
      async GATE(request: { text(): Promise<string> }) {
        await beforeQuery(await request.text());
        return new Response();
      },
    },
  };
  const { compatibilityDate, d1Databases } = worker;
  const migrator = { name: 'migrator', routes: ['migrator.test/*'], modules: true, script: MIGRATOR, compatibilityDate, d1Databases };
  // `cf: false` stops the runtime from downloading sample request metadata.
  const runtime = new Miniflare({ workers: [{ ...worker, ...gate }, migrator], cf: false, telemetry: { enabled: false } });
  try {
    const { origin } = await runtime.ready;
    for (const { binding, migrations_dir: folder } of config.d1_databases) {
      for (const file of readdirSync(folder).sort()) {
        const body = JSON.stringify({ binding, statements: splitStatements(readFileSync(join(folder, file), 'utf8')) });
        const response = await runtime.dispatchFetch('http://migrator.test/', { method: 'POST', body });
        const reason = await response.text();
        if (!response.ok) throw new Error(`The migration ${file} failed: ${reason}`);
      }
    }
    return { origin, stop: () => runtime.dispose() };
  } catch (error) {
    await runtime.dispose();
    throw error;
  }
}
