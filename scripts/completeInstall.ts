import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';

interface LockedPackage {
  dev?: boolean;
  os?: string[];
  cpu?: string[];
  libc?: string[];
}

const { packages }: { packages: Record<string, LockedPackage> } = JSON.parse(readFileSync('package-lock.json', 'utf8'));
// npm sets this when it omits the development packages.
const omitsDev = process.env.NODE_ENV === 'production';

/** The packages with native code for this machine that are not installed. On Linux, the project's Node.js itself needs glibc. */
const findMissing = (): string[] =>
  Object.entries(packages)
    .filter(([, { os, cpu = [process.arch] }]) => os?.includes(process.platform) && cpu.includes(process.arch))
    .filter(([path, { dev, libc = ['glibc'] }]) => libc.includes('glibc') && !(dev && omitsDev) && !existsSync(path))
    .map(([path]) => path.replace('node_modules/', ''));

// npm silently omits such a package if the Node.js that runs npm is too old for it, or if its download fails. The build uses the
// Node.js that npm has just installed, so let that one repeat the install.
if (findMissing().length > 0) {
  spawnSync(process.execPath, [process.env.npm_execpath ?? '', 'install', '--ignore-scripts', '--no-save'], { stdio: 'inherit' });
  const missing = findMissing();
  if (missing.length > 0) {
    console.error(`npm did not install ${missing.join(', ')}. Repeat the command, if necessary with Node.js ${process.version}.`);
    process.exit(1);
  }
}
