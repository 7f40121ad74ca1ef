import { openPlatform } from '../src/host/platform.ts';
import { loadEnvironmentFile } from '../src/host/settings.ts';
import { defaultLocalDb } from '../src/worker/defaultDb.ts';
import { PASSWORD, WALLET_PIN } from './demo/client.ts';
import { HANDLES, personOf, SCREENSHOT_USER } from './demo/people.ts';
import { seedDemoData } from './demo/seed.ts';

/** Fills an empty data folder with demo users and their posts, tips and messages. Leaves any other folder as it is. */
async function fillDataFolder(folder: string): Promise<void> {
  const platform = openPlatform(process.env);
  const database = defaultLocalDb();
  try {
    const { people, demo } =
      database.engine
        .prepare("SELECT COUNT(*) AS people, MAX(email LIKE '%@people.example') AS demo FROM users WHERE id <> 'kelumi_treasury'")
        .get() ?? {};
    if (people) {
      const account = demo ? `as "${SCREENSHOT_USER}" with the password "${PASSWORD}"` : 'with your own account';
      console.log(`"${folder}" already has people in it, so nothing was changed. Run "npm start" and sign in ${account}.`);
      return;
    }
    const startedAt = performance.now();
    // Demo data can be regenerated, and syncing to disk would double the run time.
    database.engine.exec('PRAGMA synchronous = OFF');
    // No mail, because the addresses are made up, and no rooms, because no client is connected.
    await seedDemoData({ ...platform.env, DB: database, EMAIL_QUEUE: undefined, MESSAGING_ROOM: undefined });
    console.log(
      `Filled "${folder}" in ${((performance.now() - startedAt) / 1000).toFixed(1)} s. Begin with "npm start" and sign in as one of:\n`,
    );
    for (const handle of HANDLES) console.log(`  ${handle.padEnd(9)} ${personOf(handle).name}, ${personOf(handle).location}`);
    console.log(`\nPassword of all: ${PASSWORD}   Wallet PIN: ${WALLET_PIN}`);
  } finally {
    await platform.stop();
  }
}

loadEnvironmentFile();
process.env.DATA_DIR ||= 'data';
await fillDataFolder(process.env.DATA_DIR).catch((error: Error) => {
  console.error(error.message);
  process.exitCode = 1;
});
