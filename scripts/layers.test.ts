/*
 * Enforces the import rules between folders by reading source text, not by compiling it. The test
 * scans the server entry and the TypeScript files under `src`, pulls out relative and `#/` imports
 * with a regular expression, and checks each against the table. It gathers the refusals before
 * asserting, so one run reports them all.
 */
import { globSync, readFileSync } from 'node:fs';
import { dirname, join, matchesGlob } from 'node:path';
import { expect, test } from 'vitest';

const SERVER = 'src/{server,shared}/**';
const SERVICES = ['src/shared/**', 'src/services/{*,demo/*}.ts', 'src/services/{api,device,lib,testing}/**'];
/** Components call a service, not the API client. */
const CLIENT = ['src/shared/**', 'src/services/{*,api/{lookUp,readData}}.ts', 'src/services/!(api)/**', 'src/client/common/**'];

/** The layers: which files may import from where. The first row that matches a file applies. A folder's files may always import each other. */
const LAYERS: [files: string, mayImport: string[]][] = [
  ['src/shared/**', ['src/shared/**']],
  ['src/{server,worker}/**/{*.test.ts,testing/*}', ['server.ts', SERVER, 'src/{host,worker}/**']],
  ['src/server/**', [SERVER]],
  ['src/worker/**', [SERVER, 'src/worker/**']],
  ['{server.ts,src/host/**}', [SERVER, 'src/{host,worker}/**']],
  ['src/services/{api,device,lib}/**', ['src/shared/**', 'src/services/{accountScope.ts,{lib,testing}/**}']],
  ['src/services/{auth/**,demo/*.ts,!(*.test).ts}', SERVICES],
  ['src/services/**', ['src/{services,shared}/**']],
  ['src/client/kit/**', ['src/services/lib/**']],
  ['src/client/common/**', [...CLIENT, 'src/client/kit/index.ts']],
  ['src/client/*/**', [...CLIENT, 'src/client/!(shell)/index.ts']],
  ['src/client/main.tsx', [...CLIENT, 'src/client/**']],
];

/**
 * Only single-quoted specifiers that start with `.` or `#` match, so package imports never reach
 * the check.
 */
const IMPORT = /(?:\bfrom|\bimport|\bimport\()\s*'([.#][^']*)'/g;

function isAllowed(file: string, imported: string): boolean {
  const target = imported.startsWith('#/') ? `src/${imported.slice(2)}` : join(dirname(file), imported);
  // The table says nothing about scripts, pictures and packages.
  if (target !== 'server.ts' && !target.startsWith('src/')) return true;
  // Reaches two levels below `src`: `src/client/kit/a/b.ts` gives `src/client/kit/`, but a file
  // directly in `src/client` has no own folder and depends on the table alone.
  const ownFolder = /^src\/\w+\/\w+\//.exec(file)?.[0];
  if (ownFolder && target.startsWith(ownFolder)) return true;
  const row = LAYERS.find(([files]) => matchesGlob(file, files));
  // A file that no row matches is refused, so a new top-level folder under `src` needs a row
  // before it can import from the others.
  return !!row?.[1].some((pattern) => matchesGlob(target, pattern));
}

test('each layer imports only from those below it', () => {
  const refused: string[] = [];
  for (const file of globSync(['server.ts', 'src/**/*.{ts,tsx}'])) {
    for (const [, imported = ''] of readFileSync(file, 'utf8').matchAll(IMPORT)) {
      if (!isAllowed(file, imported)) refused.push(`${file} imports ${imported}`);
    }
  }
  expect(refused).toEqual([]);
});
