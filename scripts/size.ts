import { readFileSync } from 'node:fs';
import { gzipSync } from 'node:zlib';

const LIMIT_KB = 180;
/** What draws the posts of Home: it comes after the entry, but nobody has touched the screen by then. */
const HOME_PIECES = ['FeedCard', 'HomeReelCard', 'FeedVideoPlayer'];

interface Piece {
  name?: string;
  file: string;
  isEntry?: boolean;
  imports?: string[];
}

/** The entry, Home's pieces and whatever they cannot start without; screens that load later do not count. */
function firstScreen(manifest: Record<string, Piece>): string[] {
  const files = new Set<string>();
  const add = (piece?: Piece) => {
    if (!piece || files.has(piece.file)) return;
    files.add(piece.file);
    for (const next of piece.imports ?? []) add(manifest[next]);
  };
  const pieces = Object.values(manifest);
  pieces.filter((piece) => piece.isEntry).forEach(add);
  for (const name of HOME_PIECES) {
    const found = pieces.find((piece) => piece.name === name);
    if (!found) throw new Error(`The build has no piece "${name}" any more: what does Home load in its place?`);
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
