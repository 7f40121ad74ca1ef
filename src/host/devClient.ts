import type { Server } from 'node:http';
import { resolve } from 'node:path';
import type { ViteDevServer } from 'vite';

/** Without this allowlist Vite would serve every project file, including the data folder, to anyone on the network. */
const CLIENT_SOURCES = ['index.html', 'kit.html', 'src', 'public', 'node_modules'];

/** Vite in middleware mode. Imported lazily, so that the built host runs without it. */
export async function devClient(server: Server): Promise<ViteDevServer> {
  const { createServer } = await import('vite');
  // Database writes must not trigger the file watcher.
  const watch = { ignored: [`${resolve(process.env.DATA_DIR || 'data')}/**`] };
  // The default loader writes the configuration to a temporary file, whose deletion would restart a host under `node --watch` forever.
  return createServer({
    configLoader: 'native',
    appType: 'spa',
    server: { middlewareMode: true, hmr: { server }, watch, fs: { allow: CLIENT_SOURCES } },
  });
}
