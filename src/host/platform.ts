import { join } from 'node:path';
import { defaultLocalDb } from '#default-db';
import { KelumiDatabase } from '../server/db.ts';
import type { WorkerEnv } from '../worker/env.ts';
import { appHostname } from '../worker/utils.ts';
import { fileDelivery, MailWorker, smtpDelivery } from './mailWorker.ts';
import { FileBucket } from './objectStore.ts';
import { LocalRooms } from './rooms.ts';
import { workerSettings } from './settings.ts';
import { keepInSnapshot } from './snapshot.ts';

const SWEEP_INTERVAL_MS = 60 * 60_000;

/** What this machine offers the request entry in place of an edge platform. */
export interface LocalPlatform {
  env: WorkerEnv;
  rooms?: LocalRooms;
  /** Begins the work that no request asks for. */
  start(): void;
  stop(): Promise<void>;
}

/**
 * Opens everything below `DATA_DIR`: database, media, mail. Without that folder there is only a database in memory with its
 * snapshot. The entry is not given the database: it opens this same one by itself.
 */
export function openPlatform(environment: NodeJS.ProcessEnv): LocalPlatform {
  const settings = workerSettings(environment);
  const database = defaultLocalDb();
  const dataDir = environment.DATA_DIR;
  if (!dataDir) {
    keepInSnapshot(database);
    return { env: settings, start() {}, stop: async () => database.onChange?.() };
  }

  const bucket = new FileBucket(join(dataDir, 'media'));
  const rooms = new LocalRooms();
  const delivery = environment.SMTP_URL ? smtpDelivery(environment.SMTP_URL) : fileDelivery(join(dataDir, 'mail'));
  const from = environment.MAIL_FROM || `Kelumi <no-reply@${appHostname(settings)}>`;
  const mail = new MailWorker(new KelumiDatabase(database), settings, delivery, from);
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
