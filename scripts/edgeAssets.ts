import { cpSync, globSync, writeFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { cacheHeadersFor, IMMUTABLE_HEADERS, SECURITY_HEADERS } from '../src/worker/pageHeaders.ts';

/** `.vite` holds only build metadata. */
const isDeployed = (path: string) => basename(path) !== '.vite';

function headerRule(pattern: string, headers: Record<string, string>): string {
  // The platform serves these files, so only it can say whether it supports ranges.
  const lines = Object.entries(headers)
    .filter(([name]) => name !== 'Accept-Ranges')
    .map(([name, value]) => `  ${name}: ${value}\n`);
  return lines.length > 0 ? `${pattern}\n${lines.join('')}` : '';
}

/** Copies the built client for the edge platform, and writes the host's headers into the `_headers` file that the platform reads. */
export function writeEdgeAssets(clientFolder: string, target: string): void {
  cpSync(clientFolder, target, { recursive: true, filter: isDeployed });
  // The platform merges all matching rules, so these must not overlap in any header.
  const unhashed = globSync('**/*.*', { cwd: target, exclude: ['assets/**'] }).sort();
  const rules = [
    headerRule('/*', SECURITY_HEADERS),
    headerRule('/assets/*', IMMUTABLE_HEADERS),
    ...unhashed.map((file) => headerRule(encodeURI(`/${file}`), cacheHeadersFor(`/${file}`))),
  ];
  writeFileSync(join(target, '_headers'), rules.join(''));
}
