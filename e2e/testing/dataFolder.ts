// Reads and changes a running server's data directory, for what its API does not offer.
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { DatabaseSync } from 'node:sqlite';
import { expect } from 'vitest';

/** Makes all accounts an hour older, so that they are asked for their password. */
export function ageAccounts(data: string): void {
  using database = new DatabaseSync(join(data, 'kelumi.db'), { timeout: 5000 });
  database.exec('UPDATE users SET created_at = created_at - 3600000');
}

/** Waits for the nth mail to the address, counting from 1, and returns its six-digit code. */
export async function mailedCode(data: string, address: string, number = 1): Promise<string> {
  const folder = join(data, 'mail');
  const read = () => {
    const mails = readdirSync(folder)
      .sort()
      .map((name) => readFileSync(join(folder, name), 'utf8'));
    return /: (\d{6})\s/.exec(mails.filter((mail) => mail.includes(address))[number - 1] ?? '')?.[1] ?? '';
  };
  await expect.poll(read).toHaveLength(6);
  return read();
}
