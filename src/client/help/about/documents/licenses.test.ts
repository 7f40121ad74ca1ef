/*
 * Compares the hand-written licence credits with the packages that the source code really
 * mentions, so that a forgotten, outdated or superfluous credit fails the test.
 */
import { globSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import manifest from '../../../../../package.json' with { type: 'json' };
import { OPEN_SOURCE_LICENSES } from './licenses.ts';

// Both sides are reduced to pairs of package name and version range, one from the manifest and one
// from the credits, and must then be equal.
test('the page credits every package that the build contains, with its declared version', () => {
  // The pattern is relative, so the test must run from the project root. The documents folder is
  // left out because the credits quote every package name themselves: reading them would make each
  // credit count as used. Test files do not count as use either.
  const sources = globSync('src/**/*.{ts,tsx,css}', { exclude: ['src/client/help/about/documents/*', '**/*.test.*'] })
    .map((file) => readFileSync(file, 'utf8'))
    .join('\n');
  // The name must follow a quote and end at a quote or slash: "three" matches 'three' and
  // 'three/addons', but not 'three-other'.
  const built = Object.entries(manifest.dependencies).filter(([name]) => new RegExp(`['"]${name}['"/]`).test(sources));
  // A joined credit becomes one pair per package: "react & react-dom" yields react and react-dom
  // with the same version, so the test passes only while the manifest declares the same range for
  // both.
  const credited = OPEN_SOURCE_LICENSES.flatMap(({ name, version }) => name.split(' & ').map((part) => [part, version]));
  // Sorting removes the order of the credits and of the manifest from the comparison. A missing,
  // extra or duplicate entry still fails, because the lengths or pairs differ.
  expect(credited.sort()).toEqual(built.sort());
});
