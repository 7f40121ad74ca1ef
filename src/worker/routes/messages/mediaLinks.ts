import { signJwt, verifyJwt } from '../../../server/crypto.ts';
import { extensionOfType } from '../../../shared/mediaTypes.ts';
import { SIGNED_TYPES } from '../../media/mediaSignature.ts';
import type { Call } from '../../router.ts';
import { resolveJwtSecret } from '../../session.ts';
import { isSafeId } from './access.ts';

export const MESSAGE_MEDIA_PATH = '/api/messages/media/';
const TICKET_SECONDS = 3_600;
const TICKET_TYPE = 'kelumi_message_media';

const KEY = /^users\/([\w-]{1,128})\/messages\/([\w-]{1,128})\/[\w-]{1,128}\.(\w+)$/;
const EXTENSIONS = SIGNED_TYPES.map(extensionOfType);

/** A stored attachment, which belongs to its sender and to one conversation. */
export interface MediaReference {
  key: string;
  ownerId: string;
  conversationId: string;
}

export function readMediaKey(key: string): MediaReference | null {
  const [match, ownerId = '', conversationId = '', extension = ''] = KEY.exec(key) ?? [];
  return match && EXTENSIONS.includes(extension.toLowerCase()) ? { key, ownerId, conversationId } : null;
}

/** Parses an attachment URL, ignoring its host. Older messages store URLs under the posts' media path. */
export function readMediaUrl(url: URL): MediaReference | null {
  const path = url.pathname.replace(/^\/api\/posts\/media\//, MESSAGE_MEDIA_PATH);
  return path.startsWith(MESSAGE_MEDIA_PATH) ? readMediaKey(path.slice(MESSAGE_MEDIA_PATH.length)) : null;
}

interface StoredMedia {
  url: string | null;
  senderId: string;
  conversationId: string;
}

/**
 * Turns a message's stored media URL into a link with a one-hour ticket issued to the viewer. A URL that is not the sender's
 * upload to this conversation is returned unchanged.
 */
export async function linkForViewer({ env, origin }: Call, viewerId: string, media: StoredMedia): Promise<string | null> {
  const { url, senderId, conversationId } = media;
  if (!url || !URL.canParse(url)) return null;
  const reference = readMediaUrl(new URL(url));
  if (reference?.ownerId !== senderId || reference.conversationId !== conversationId) return url;
  const iat = Math.floor(Date.now() / 1000);
  const claims = { typ: TICKET_TYPE, sub: viewerId, ownerId: senderId, conversationId, key: reference.key, iat, exp: iat + TICKET_SECONDS };
  try {
    const ticket = await signJwt(claims, resolveJwtSecret(env));
    return `${origin}${MESSAGE_MEDIA_PATH}${reference.key}?ticket=${encodeURIComponent(ticket)}`;
  } catch {
    return null;
  }
}

/** Returns the id of the user the ticket was issued to, or null if it is not valid for this attachment. */
export async function readMediaTicket(ticket: string, secret: string, media: MediaReference): Promise<string | null> {
  const claims = await verifyJwt(ticket, secret);
  const matches =
    claims?.typ === TICKET_TYPE &&
    claims.key === media.key &&
    claims.conversationId === media.conversationId &&
    claims.ownerId === media.ownerId;
  return matches && isSafeId(claims.sub) ? claims.sub : null;
}
