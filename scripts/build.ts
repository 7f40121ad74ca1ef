import { cpSync, existsSync, globSync, readFileSync, rmSync, statSync, utimesSync, writeFileSync } from 'node:fs';
import { build, type InlineConfig, type Rolldown } from 'vite';

// Whoever starts the build may run in another mode, as the tests do, and React would come in its slow form.
process.env.NODE_ENV = 'production';

/** Everything the output is made of. Folders count too, so that a deleted file is noticed. */
const SOURCES = ['src', 'src/**/*', 'public', 'public/**/*', 'migrations', 'migrations/*', 'scripts/build.ts', 'server.ts'];
const SETTINGS = ['index.html', 'vite.config.ts', 'package.json', 'package-lock.json', '.env'];
/** Written last, with the settings that went into the client; its time is that of the build's beginning. */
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

/** One module that runs without a browser. Gives back what it still imports when it starts. */
async function bundle(entry: string, outDir: string, file: string, ssr: InlineConfig['ssr']): Promise<string[]> {
  const output = (await build({
    configFile: false,
    publicDir: false,
    logLevel: 'warn',
    ssr,
    build: {
      ssr: entry,
      outDir,
      emptyOutDir: true,
      target: 'es2024',
      minify: false,
      rolldownOptions: { output: { entryFileNames: file, codeSplitting: false } },
    },
  })) as Rolldown.RolldownOutput;
  return output.output.flatMap((chunk) => (chunk.type === 'chunk' ? [...chunk.imports, ...chunk.dynamicImports] : []));
}

async function buildAll(): Promise<void> {
  const startedAt = new Date();
  rmSync(STAMP, { force: true });
  await build({ logLevel: 'warn' });

  // The packages stay in node_modules, where `npm ci` has put them.
  await bundle('server.ts', 'dist-server', 'server.js', { external: true });
  cpSync('migrations', 'dist-server/migrations', { recursive: true });

  const conditions = ['edge-light', 'worker', 'browser', 'module', 'import', 'default'];
  const left = await bundle('src/worker/edge.ts', 'dist-edge', 'worker.js', {
    target: 'webworker',
    noExternal: true,
    resolve: { conditions },
  });
  if (left.length > 0) throw new Error(`The edge platform has no ${left.join(', ')}.`);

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
