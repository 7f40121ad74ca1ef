import { cpSync, existsSync, globSync, readFileSync, rmSync, statSync, utimesSync, writeFileSync } from 'node:fs';
import { isBuiltin } from 'node:module';
import { build, type InlineConfig, type Plugin } from 'vite';
import { buildClient } from './clientBuild.ts';
import { writeEdgeAssets } from './edgeAssets.ts';
import { precompress } from './precompress.ts';

// The caller may run in another mode (the tests do), which would bundle React's development build.
process.env.NODE_ENV = 'production';

/** The build's inputs. Folders are included so that deleting a file also triggers a rebuild. */
const SOURCES = ['src', 'src/**/*', 'public', 'public/**/*', 'migrations', 'migrations/*', 'scripts/*.ts', 'server.ts'];
const SETTINGS = ['index.html', 'vite.config.ts', 'package.json', 'package-lock.json', '.env'];
/** Written after a successful build. It holds the client's settings, and its modification time is the build's start. */
const STAMP = 'dist-server/built';
const clientSettings = JSON.stringify(
  Object.entries(process.env)
    .filter(([name]) => name.startsWith('VITE_'))
    .sort(),
);

function isFresh(): boolean {
  if (!existsSync(STAMP) || readFileSync(STAMP, 'utf8') !== clientSettings) return false;
  const { mtimeMs: builtAt } = statSync(STAMP);
  return [...globSync(SOURCES), ...SETTINGS].every((path) => !existsSync(path) || statSync(path).mtimeMs < builtAt);
}

/** Bundles a server entry into one file. */
async function bundle(entry: string, outDir: string, file: string, config: InlineConfig): Promise<void> {
  await build({
    configFile: false,
    publicDir: false,
    logLevel: 'warn',
    ...config,
    build: {
      ssr: entry,
      outDir,
      emptyOutDir: true,
      target: 'es2024',
      minify: false,
      rolldownOptions: { checks: { bundlerTimings: false }, output: { entryFileNames: file, codeSplitting: false } },
    },
  });
}

/** The edge platform implements only part of Node's API. Only the SMTP client, which is tested there, may use it. */
const restrictNodeModules: Plugin = {
  name: 'restrict-node-modules',
  enforce: 'pre',
  resolveId(id, importer = '') {
    if (!isBuiltin(id)) return null;
    if (!/\/node_modules\/nodemailer\/|\/edge\/smtpSocket\.ts$/.test(importer))
      this.error(`${importer} imports ${id}, which the edge build must not use.`);
    return { id, external: true };
  },
};

async function buildAll(): Promise<void> {
  const startedAt = new Date();
  console.log('Building the app, which takes about half a minute.');
  rmSync(STAMP, { force: true });
  const assets = await buildClient();

  // The host loads its dependencies from node_modules.
  await bundle('server.ts', 'dist-server', 'server.js', { ssr: { external: true } });
  cpSync('migrations', 'dist-server/migrations', { recursive: true });
  await precompress('dist', 'dist-server/precompressed', assets);

  const conditions = ['edge-light', 'worker', 'browser', 'module', 'import', 'default'];
  await bundle('src/worker/edge.ts', 'dist-edge', 'worker.js', {
    ssr: { target: 'webworker', noExternal: true, resolve: { conditions } },
    plugins: [restrictNodeModules],
  });
  writeEdgeAssets('dist', 'dist-edge/public');

  writeFileSync(STAMP, clientSettings);
  utimesSync(STAMP, startedAt, startedAt);
  console.log(`Built dist, dist-server and dist-edge in ${((Date.now() - startedAt.getTime()) / 1000).toFixed(1)} s.`);
}

if (process.argv.includes('--if-changed') && isFresh()) {
  console.log('The build is up to date.');
} else {
  try {
    await buildAll();
  } catch (error) {
    console.error(`The build failed: ${error instanceof Error ? error.message : error}`);
    process.exit(1);
  }
}
