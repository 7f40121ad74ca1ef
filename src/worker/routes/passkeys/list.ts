import { type Call, HttpError } from '../../router.ts';
import { requireUser } from '../../session.ts';
import { successResponse } from '../../utils.ts';
import { transportsOf } from './ceremony.ts';

export async function listPasskeys(call: Call): Promise<Response> {
  const { userId } = await requireUser(call);
  const rows = await call.db.listPasskeyCredentials(userId);
  const passkeys = rows.map((row) => ({
    id: row.id,
    createdAt: row.created_at,
    lastUsedAt: row.last_used_at,
    transports: transportsOf(row),
  }));
  return successResponse({ passkeys });
}

export async function deletePasskey(call: Call): Promise<Response> {
  const { userId } = await requireUser(call);
  if (!(await call.db.deletePasskeyCredential(userId, call.params.id ?? '')))
    throw new HttpError(404, 'PASSKEY_NOT_FOUND', 'Passkey not found.');
  return successResponse({ deleted: true });
}
