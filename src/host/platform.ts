import { join } from 'node:path';
import { defaultLocalDb } from '#default-db';
import { KelumiDatabase } from '../server/db.ts';
import type { WorkerEnv } from '../worker/env.ts';
import { mailSender } from '../worker/mailOutbox.ts';
import { smtpDelivery } from '../worker/mailSmtp.ts';
import { fileDelivery, MailWorker } from './mailWorker.ts';
import { FileBucket } from './objectStore.ts';
import { LocalRooms } from './rooms.ts';
import { readDiskReserve, workerSettings } from './settings.ts';
import { keepInSnapshot, LOCAL_D1_SNAPSHOT_PATH } from './snapshot.ts';

const SWEEP_INTERVAL_MS = 60 * 60_000;

/** Local equivalents of the edge platform's bindings. */
export interface LocalPlatform {
  env: WorkerEnv;
  rooms?: LocalRooms;
  /** Starts background work: mail delivery and the sweep of abandoned uploads. */
  start(): void;
  stop(): Promise<void>;
}

/**
 * Opens the database, media and mail under `DATA_DIR`. Without it there is only an in-memory database with a snapshot file.
 * `env` has no `DB`: the request handler falls back to the same `defaultLocalDb()`.
 */
export function openPlatform(environment: NodeJS.ProcessEnv): LocalPlatform {
  const settings = workerSettings(environment);
  const database = defaultLocalDb();
  const dataDir = environment.DATA_DIR;
  if (!dataDir) {
    console.warn(
      `[Kelumi Server] DATA_DIR is not set. There are no uploads, mails or payments, and data is kept in ${LOCAL_D1_SNAPSHOT_PATH}.`,
    );
    keepInSnapshot(database);
    return { env: settings, start() {}, stop: async () => database.onChange?.() };
  }

  const bucket = new FileBucket(join(dataDir, 'media'), readDiskReserve(environment));
  const db = new KelumiDatabase(database);
  const rooms = new LocalRooms((ids) => db.listLiveSessionIds(ids));
  const delivery = environment.SMTP_URL ? smtpDelivery(environment.SMTP_URL) : fileDelivery(join(dataDir, 'mail'));
  const from = mailSender(environment.MAIL_FROM, settings);
  const mail = new MailWorker(db, settings, delivery, from);
  const sweep = () => bucket.removeUnfinished().catch((error) => console.warn('[KELUMI_MEDIA] Old uploads could not be removed:', error));

  return {
    env: { ...settings, MEDIA_BUCKET: bucket, MESSAGING_ROOM: rooms, EMAIL_QUEUE: mail },
    rooms,
    start() {
      mail.wake();
      sweep();
      setInterval(sweep, SWEEP_INTERVAL_MS).unref();
    },
    async stop() {
      await mail.stop();
      database.close();
    },
  };
}
