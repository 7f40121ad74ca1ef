import { mkdir, readdir, readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';

const COMPRESSIBLE = /\.(?:js|css|json|svg)$/;

const toBrotli = (bytes: Buffer) => promisify(brotliCompress)(bytes, { params: { [constants.BROTLI_PARAM_QUALITY]: 11 } });
const toGzip = (bytes: Buffer) => promisify(gzip)(bytes, { level: 9 });

/**
 * Writes brotli and gzip copies of the client's assets for the standalone host. They go to a separate folder, because the edge
 * deployment publishes everything in the client's. Only assets are copied: their names are hashed, so a copy is never stale.
 */
export async function precompress(clientFolder: string, outFolder: string, assets?: string[]): Promise<void> {
  const [source, target] = [join(clientFolder, 'assets'), join(outFolder, 'assets')];
  await mkdir(target, { recursive: true });
  const names = assets ?? (await readdir(source));
  const compressible = names.filter((name) => COMPRESSIBLE.test(name));
  await Promise.all(
    compressible.map(async (name) => {
      const bytes = await readFile(join(source, name));
      await writeFile(join(target, `${name}.br`), await toBrotli(bytes));
      await writeFile(join(target, `${name}.gz`), await toGzip(bytes));
    }),
  );
}
