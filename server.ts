import type { Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { resolve } from 'node:path';
import { createHost } from './src/host/app.ts';
import { openPlatform } from './src/host/platform.ts';
import { loadEnvironmentFile, readPort } from './src/host/settings.ts';

const LONGEST_FAREWELL_MS = 10_000;

let isListening = false;

/** Whatever goes wrong before the host listens ends it, in one line. Afterwards nothing does. */
function giveUp(error: unknown): never {
  const message = error instanceof Error ? error.message : String(error);
  console.error(`[Kelumi Server] Could not start: ${message.split('\n')[0]}`);
  process.exit(1);
}

function listen(server: Server, port: number): Promise<number> {
  return new Promise((resolve, reject) => {
    server.once('error', reject).listen(port, '0.0.0.0', () => {
      server.off('error', reject);
      resolve((server.address() as AddressInfo).port);
    });
  });
}

async function startServer(): Promise<void> {
  loadEnvironmentFile();
  // The sources are TypeScript, the built server is not.
  if (!import.meta.filename.endsWith('.ts')) process.env.NODE_ENV = 'production';
  const clientFolder = process.env.NODE_ENV === 'production' ? resolve('dist') : null;
  const port = readPort(process.env);
  const platform = openPlatform(process.env);
  const host = await createHost({ ...platform, port, clientFolder });
  const address = `http://0.0.0.0:${await listen(host.server, port)}`;
  isListening = true;
  console.log(`[Kelumi Server] Running on ${address}`);
  platform.start();

  for (const signal of ['SIGTERM', 'SIGINT'] as const) {
    process.once(signal, async () => {
      console.log(`[Kelumi Server] ${signal} received, gracefully closing HTTP server`);
      setTimeout(() => process.exit(0), LONGEST_FAREWELL_MS).unref();
      await host.close();
      await platform.stop();
      process.exit(0);
    });
  }
}

process.on('uncaughtException', (error) => {
  if (!isListening) giveUp(error);
  console.error('[Kelumi Server] Uncaught Exception:', error);
});
process.on('unhandledRejection', (reason, promise) => {
  if (!isListening) giveUp(reason);
  console.error('[Kelumi Server] Unhandled Rejection at:', promise, 'reason:', reason);
});
startServer().catch(giveUp);
