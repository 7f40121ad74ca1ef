import { existsSync } from 'node:fs';
import { resolve } from 'node:path';
import { createHost } from './src/host/app.ts';
import { openPlatform } from './src/host/platform.ts';
import { checkSettings, loadEnvironmentFile, readPort, readTrustedProxies } from './src/host/settings.ts';

const SHUTDOWN_TIMEOUT_MS = 10_000;

let isListening = false;

/** Any error before the host listens is fatal and is logged as one line. Later errors are only logged. */
function exitOnStartupError(error: unknown): never {
  const message = error instanceof Error ? error.message : String(error);
  console.error(`[Kelumi Server] Could not start: ${message.split('\n')[0]}`);
  process.exit(1);
}

async function startServer(): Promise<void> {
  loadEnvironmentFile();
  // The built server is a .js file and always runs in production mode.
  if (!import.meta.filename.endsWith('.ts')) process.env.NODE_ENV = 'production';
  const clientFolder = process.env.NODE_ENV === 'production' ? resolve('dist') : null;
  checkSettings(process.env);
  const port = readPort(process.env);
  const platform = openPlatform(process.env);
  const host = await createHost({
    ...platform,
    port,
    clientFolder,
    precompressedFolder: resolve('dist-server/precompressed'),
    trustedProxies: readTrustedProxies(process.env),
  });
  const url = `http://0.0.0.0:${await host.listen(port)}`;
  isListening = true;
  if (process.env.NODE_ENV === 'production' && !process.env.APP_URL) {
    console.warn(
      '[Kelumi Server] APP_URL is not set, so media URLs and redirects may follow the Host header of a request. Set it to the public URL of the app.',
    );
  }
  if (clientFolder && !existsSync(resolve(clientFolder, 'index.html')))
    console.warn(
      `[Kelumi Server] There is no client in ${clientFolder}. Run "npm run build", and start the server in the project's folder.`,
    );
  platform.start();

  const stop = async (reason: string) => {
    console.log(`[Kelumi Server] ${reason}, gracefully closing HTTP server`);
    setTimeout(() => process.exit(0), SHUTDOWN_TIMEOUT_MS).unref();
    await host.close();
    await platform.stop();
    process.exit(0);
  };
  for (const signal of ['SIGTERM', 'SIGINT'] as const) process.once(signal, () => stop(`${signal} received`));
  // Older versions of npm keep a SIGTERM to themselves. When the supervisor then kills them, the host must not go on without them.
  const { ppid } = process;
  if (process.env.npm_lifecycle_event === 'start') {
    const watch = setInterval(() => {
      if (process.ppid === ppid) return;
      clearInterval(watch);
      stop('npm has ended');
    }, 1000).unref();
  }
  // Logged last: a supervisor may send a signal as soon as it reads this line.
  console.log(`[Kelumi Server] Running on ${url}`);
}

process.on('uncaughtException', (error) => {
  if (!isListening) exitOnStartupError(error);
  console.error('[Kelumi Server] Uncaught Exception:', error);
});
process.on('unhandledRejection', (reason, promise) => {
  if (!isListening) exitOnStartupError(reason);
  console.error('[Kelumi Server] Unhandled Rejection at:', promise, 'reason:', reason);
});
startServer().catch(exitOnStartupError);
