import type { KelumiDatabase } from '../server/db.ts';
import { type CodeMail, queueCodeMail } from '../server/mailCore.ts';
import type { RouteEnv, WorkerEnv } from './env.ts';
import { resolveJwtSecret } from './session.ts';

/** The secret shared by the routes that encrypt mail payloads and the worker that decrypts them. */
export function mailPayloadSecret(env: Pick<WorkerEnv, 'MAIL_PAYLOAD_SECRET' | 'JWT_SECRET' | 'ENVIRONMENT'>): string {
  return env.MAIL_PAYLOAD_SECRET?.trim() || resolveJwtSecret(env);
}

export async function sendCodeMail(db: KelumiDatabase, env: RouteEnv, mail: CodeMail): Promise<void> {
  await queueCodeMail(db, env.EMAIL_QUEUE, mailPayloadSecret(env), mail);
}
