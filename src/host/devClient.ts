import type { Server } from 'node:http';
import { resolve } from 'node:path';
import type { ViteDevServer } from 'vite';

/** The build tool would hand out every file of the project to whoever is on the network, the data folder too. */
const CLIENT_SOURCES = ['index.html', 'kit.html', 'src', 'public', 'node_modules'];

/** The client's build tool as middleware. It is loaded only here: a built host runs without it. */
export async function devClient(server: Server): Promise<ViteDevServer> {
  const { createServer } = await import('vite');
  // The database writes all the time, and none of it is client.
  const watch = { ignored: [`${resolve(process.env.DATA_DIR || 'data')}/**`] };
  return createServer({ appType: 'spa', server: { middlewareMode: true, hmr: { server }, watch, fs: { allow: CLIENT_SOURCES } } });
}
