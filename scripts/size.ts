import { readFileSync } from 'node:fs';
import { gzipSync } from 'node:zlib';

const LIMIT_KB = 180;

interface Piece {
  file: string;
  isEntry?: boolean;
  imports?: string[];
}

/** The entry and whatever it cannot start without; screens that load later do not count. */
function firstScreen(manifest: Record<string, Piece>): string[] {
  const files = new Set<string>();
  const add = (name: string) => {
    const piece = manifest[name];
    if (!piece || files.has(piece.file)) return;
    files.add(piece.file);
    for (const next of piece.imports ?? []) add(next);
  };
  for (const [name, piece] of Object.entries(manifest)) if (piece.isEntry) add(name);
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
