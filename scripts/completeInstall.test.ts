/*
 * Runs the install script as a child process in a temporary project, whose lock file names one
 * native package and whose npm is a small fake.
 */
import { spawnSync } from 'node:child_process';
import { existsSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';

// Each case gives a title, changes to the locked package, what the fake npm does, and the expected
// exit status and error text.
test.each([
  ['repeats an install without native code', {}, "require('fs').mkdirSync('node_modules/native')", 0, ''],
  [
    'names the Node.js to use if that does not help',
    {},
    '',
    1,
    `npm did not install native. Repeat the command, if necessary with Node.js`,
  ],
  ['leaves out development packages that npm omits', { dev: true }, 'process.exit(1)', 0, ''],
  ['leaves out packages for other machines', { os: ['plan9'] }, 'process.exit(1)', 0, ''],
])('%s', (_, changes, npm, status, message) => {
  const cwd = mkdtempSync(join(tmpdir(), 'kelumi-install-'));
  onTestFinished(() => rmSync(cwd, { recursive: true }));
  mkdirSync(join(cwd, 'node_modules'));
  // Matches this machine unless the case overrides a field.
  const native = { optional: true, os: [process.platform], cpu: [process.arch], ...changes };
  writeFileSync(join(cwd, 'package-lock.json'), JSON.stringify({ packages: { '': {}, 'node_modules/native': native } }));
  // Leaves a file named "called" as proof that it ran, before the case's own code can exit.
  writeFileSync(join(cwd, 'npm.cjs'), `require('fs').writeFileSync('called', process.argv.slice(2).join(' ')); ${npm}`);

  const env = { NODE_ENV: 'production', npm_execpath: join(cwd, 'npm.cjs') };
  const result = spawnSync(process.execPath, [resolve('scripts/completeInstall.ts')], { cwd, env, encoding: 'utf8' });
  expect([result.status, result.stderr]).toEqual([status, expect.stringContaining(message)]);
  // Only the cases with an unchanged package should reach npm.
  expect(existsSync(join(cwd, 'called'))).toBe(Object.keys(changes).length === 0);
});
