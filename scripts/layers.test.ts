// A later override in biome.json replaces the options of an earlier one, so a new rule can silently switch another off.
import { spawnSync } from 'node:child_process';
import { cpSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join, resolve } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';

const FORBIDDEN: [folder: string, imported: string][] = [
  ['src/shared', '../server/db.ts'],
  ['src/server/data', '../../worker/env.ts'],
  ['src/worker/routes', '../../host/app.ts'],
  ['src/worker', '../services/walletService.ts'],
  ['src/host', '#/client/kit/index.ts'],
  ['src/services/lib', '../api/apiClient.ts'],
  ['src/services/api', '../walletService.ts'],
  ['src/services/api/uploads', '../../state/wallet.ts'],
  ['src/services/device', '#/services/auth/index.ts'],
  ['src/services', './state/wallet.ts'],
  ['src/services', './auth/index.ts'],
  ['src/services/auth', '../state/wallet.ts'],
  ['src/services/state', '#/client/kit/index.ts'],
  ['src/client/kit/controls', '#/services/state/wallet.ts'],
  ['src/client/kit/controls', '../../common/FollowButton.tsx'],
  ['src/client/common', '#/client/feed/index.ts'],
  ['src/client/common', '../feed/FeedCard.tsx'],
  ['src/client/wallet', '#/client/feed/FeedCard.tsx'],
  ['src/client/wallet/tip', '../../feed/FeedCard.tsx'],
  ['src/client/wallet', '#/client/kit/controls/Button.tsx'],
  ['src/client/wallet', '#/client/shell/index.ts'],
  ['src/client/wallet', '#/services/api/apiClient.ts'],
  ['src/client/wallet', '#/server/db.ts'],
  ['src/client/shell', '#/client/feed/FeedCard.tsx'],
  ['src/client/shell', '#/worker/http.ts'],
];

const PLANTED: [file: string, imported: string, rule: string][] = [
  ...FORBIDDEN.map(([folder, imported], index): [string, string, string] => [`${folder}/a${index}.ts`, imported, 'noRestrictedImports']),
  ['src/client/wallet/parent.ts', './child.ts', 'noImportCycles'],
  ['src/client/wallet/child.ts', './parent.ts', 'noImportCycles'],
];

const project = mkdtempSync(join(tmpdir(), 'kelumi-layers-'));
let findings: string[];

beforeAll(() => {
  for (const file of ['biome.json', 'package.json', '.gitignore']) cpSync(file, join(project, file));
  for (const [file, imported] of PLANTED) {
    mkdirSync(dirname(join(project, file)), { recursive: true });
    writeFileSync(join(project, file), `import type { Other } from '${imported}';\nexport type Own = Other[];\n`);
  }
  const options = ['lint', '--reporter=github', '--max-diagnostics=none'];
  findings = spawnSync(resolve('node_modules/.bin/biome'), options, { cwd: project, encoding: 'utf8' }).stdout.split('\n');
});
afterAll(() => rmSync(project, { recursive: true }));

test.each(PLANTED)('the linter rejects %s importing %s', (file, _imported, rule) => {
  expect(findings.filter((line) => line.includes(`${file},`))).toEqual([expect.stringContaining(rule)]);
});
