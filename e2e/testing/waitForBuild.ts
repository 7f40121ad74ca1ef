/*
 * Polls for the marker file that `prepare` writes, for up to five minutes.
 */
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { inject, vi } from 'vitest';
import { READY } from './prepare.ts';

await vi.waitUntil(() => existsSync(join(inject('demoData'), READY)), { timeout: 300_000, interval: 100 });
