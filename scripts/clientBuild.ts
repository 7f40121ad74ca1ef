import { createHash } from 'node:crypto';
import { copyFileSync, existsSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { build, type InlineConfig } from 'vite';

const KEPT_BUILDS = 5;
const HISTORY = '.vite/builds.json';
const REPLACED = '.vite/replaced';

/** Marks the page and the service worker with a hash of the build, so that browsers notice each new one. Returns it. */
function stamp(folder: string, assets: string[]): string {
  const [page, worker] = [join(folder, 'index.html'), join(folder, 'sw.js')];
  const html = readFileSync(page, 'utf8');
  // The page names the entry and the styles, whose names change with any chunk.
  const hash = createHash('sha256').update(html).digest('hex').slice(0, 12);
  writeFileSync(page, html.replace('<html', `<html data-build="${hash}"`));
  const script = readFileSync(worker, 'utf8').replace("BUILD = ''", `BUILD = '${hash}'`);
  writeFileSync(worker, script.replace('BUILT_ASSETS = []', `BUILT_ASSETS = ${JSON.stringify(assets)}`));
  return hash;
}

/**
 * Builds the client into `dist`, and returns the names of its assets. Those of the last builds stay beside them: a page that is
 * open during a deployment still loads its screens by their old names. A running host serves the old build until the end.
 */
export async function buildClient(config: InlineConfig = {}): Promise<string[]> {
  const [folder, next] = ['dist', 'dist-next'].map((name) => join(config.root ?? '', name)) as [string, string];
  const assetsOf = (path: string) => (existsSync(join(path, 'assets')) ? readdirSync(join(path, 'assets')) : []);
  await build({ logLevel: 'warn', ...config, build: { ...config.build, manifest: true, outDir: 'dist-next', emptyOutDir: true } });

  const [names, existing] = [assetsOf(next), assetsOf(folder)];
  const history = join(folder, HISTORY);
  /** The assets' names by build, newest first. */
  const earlier: Record<string, string[]> = existsSync(history) ? JSON.parse(readFileSync(history, 'utf8')) : { unknown: existing };
  const kept = Object.entries({ [stamp(next, names)]: names, ...earlier }).slice(0, KEPT_BUILDS);
  writeFileSync(join(next, HISTORY), JSON.stringify(Object.fromEntries(kept)));
  const isKept = new Set(kept.flatMap(([, builtNames]) => builtNames));
  for (const name of existing) if (isKept.has(name)) copyFileSync(join(folder, 'assets', name), join(next, 'assets', name));
  // Deleting the old build takes long enough for requests to fail.
  if (existsSync(folder)) renameSync(folder, join(next, REPLACED));
  renameSync(next, folder);
  rmSync(join(folder, REPLACED), { recursive: true, force: true });
  return names;
}
