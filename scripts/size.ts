import { readFileSync } from 'node:fs';
import { gzipSync } from 'node:zlib';

const LIMIT_KB = 168;
/** The chunks that render Home's posts. They load after the entry, but before the user can do anything. */
const HOME_CHUNKS = ['FeedCard', 'HomeReelCard', 'FeedVideoPlayer'];

interface Chunk {
  name?: string;
  file: string;
  isEntry?: boolean;
  imports?: string[];
}

/** The entry, Home's chunks and their static imports. Screens that load later do not count. */
function firstScreen(manifest: Record<string, Chunk>): string[] {
  const files = new Set<string>();
  const add = (chunk?: Chunk) => {
    if (!chunk || files.has(chunk.file)) return;
    files.add(chunk.file);
    for (const next of chunk.imports ?? []) add(manifest[next]);
  };
  const chunks = Object.values(manifest);
  chunks.filter((chunk) => chunk.isEntry).forEach(add);
  for (const name of HOME_CHUNKS) {
    const found = chunks.find((chunk) => chunk.name === name);
    if (!found) throw new Error(`The build has no chunk "${name}" any more. Update HOME_CHUNKS to what Home loads now.`);
    add(found);
  }
  return [...files];
}

const files = firstScreen(JSON.parse(readFileSync('dist/.vite/manifest.json', 'utf8')));
const sizes = files.map((file) => gzipSync(readFileSync(`dist/${file}`), { level: 9 }).length / 1000);
const total = sizes.reduce((sum, size) => sum + size, 0);

files.forEach((file, index) => {
  console.log(`${sizes[index]?.toFixed(1).padStart(7)} KB  ${file}`);
});
console.log(`${total.toFixed(1).padStart(7)} KB of script for the first screen, compressed; ${LIMIT_KB} KB are allowed.`);
if (total > LIMIT_KB) process.exitCode = 1;
