/*
 * Runs the real client build several times in a temporary project and checks the stamps and the
 * files left in dist. Only the lazily loaded module changes between builds, so the test also shows
 * that a change there reaches the page's hash.
 */
import { cpSync, existsSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { basename, join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { buildClient } from './clientBuild.ts';

test('a build is stamped, and keeps the assets of the last builds', async () => {
  const root = mkdtempSync(join(tmpdir(), 'kelumi-client-'));
  onTestFinished(() => rmSync(root, { recursive: true }));
  const write = (name: string, text: string) => writeFileSync(join(root, name), text);
  const read = (name: string) => readFileSync(join(root, 'dist', name), 'utf8');
  // The real service worker is used, because stamping replaces exact pieces of its text.
  cpSync('public/sw.js', join(root, 'public/sw.js'));
  write('index.html', '<html lang="en"><script type="module" src="/main.js"></script></html>');
  // The dynamic import puts comments.js into a chunk of its own.
  write('main.js', "document.onclick = () => import('./comments.js');");

  /** Returns the build's stamp and the name of its lazy chunk. */
  async function buildWith(comments: string) {
    write('comments.js', `export default '${comments}'`);
    await buildClient({ root, configFile: false });
    const [, build = ''] = /data-build="(\w+)"/.exec(read('index.html')) ?? [];
    expect(read('sw.js')).toContain(`BUILD = '${build}'`);
    const chunk: string = JSON.parse(read('.vite/manifest.json'))['comments.js'].file;
    expect(read('sw.js')).toContain(basename(chunk));
    return { build, chunk };
  }

  const first = await buildWith('first');
  const second = await buildWith('second');
  expect(second.build).not.toBe(first.build);
  expect(read(first.chunk)).toContain('first');
  // Building the same source again gives the same hash, so it takes no further place in the
  // history.
  expect(await buildWith('second')).toEqual(second);

  // These bring the history to five different builds, the number kept, so the next one pushes out
  // the first.
  for (const text of ['third', 'fourth', 'fifth']) await buildWith(text);
  expect(existsSync(join(root, 'dist', first.chunk))).toBe(true);
  await buildWith('sixth');
  expect(existsSync(join(root, 'dist', first.chunk))).toBe(false);
  // Five builds with two files each: the entry and the lazy chunk.
  expect(readdirSync(join(root, 'dist/assets'))).toHaveLength(10);
});
