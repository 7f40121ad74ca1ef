/*
 * Lists and deletes a member's passkeys, passing the member's own id to both queries.
 */
import type { MemberCall } from '../../memberRoutes.ts';
import { HttpError } from '../../router.ts';
import { successResponse } from '../../utils.ts';
import { transportsOf } from './ceremony.ts';

export async function listPasskeys({ db, userId }: MemberCall): Promise<Response> {
  const rows = await db.listPasskeyCredentials(userId);
  // Copied field by field, so the stored public key and the counter stay out of the response.
  const passkeys = rows.map((row) => ({
    id: row.id,
    createdAt: row.created_at,
    lastUsedAt: row.last_used_at,
    transports: transportsOf(row),
  }));
  return successResponse({ passkeys });
}

export async function deletePasskey({ db, userId, params }: MemberCall): Promise<Response> {
  // A falsy result means nothing was deleted and becomes a 404.
  if (!(await db.deletePasskeyCredential(userId, params.id ?? ''))) throw new HttpError(404, 'PASSKEY_NOT_FOUND', 'Passkey not found.');
  return successResponse({ deleted: true });
}
