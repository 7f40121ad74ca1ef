import { signJwt, verifyJwt } from '../../../server/crypto.ts';
import type { RouteEnv } from '../../env.ts';
import { resolveJwtSecret } from '../../session.ts';
import { isSafeId } from './access.ts';

export const MESSAGE_MEDIA_PATH = '/api/messages/media/';
const TICKET_SECONDS = 3_600;
const TICKET_TYPE = 'kelumi_message_media';

const KEY = /^users\/([\w-]{1,128})\/messages\/([\w-]{1,128})\/[\w-]{1,128}\.(\w+)$/;
const EXTENSIONS = ['jpg', 'png', 'webp', 'gif', 'mp4', 'webm', 'mov', 'm4a', 'mp3', 'wav', 'ogg', 'aac'];

/** A stored attachment: it belongs to its sender and to one conversation. */
export interface MediaReference {
  key: string;
  ownerId: string;
  conversationId: string;
}

export function readMediaKey(key: string): MediaReference | null {
  const [match, ownerId = '', conversationId = '', extension = ''] = KEY.exec(key) ?? [];
  return match && EXTENSIONS.includes(extension.toLowerCase()) ? { key, ownerId, conversationId } : null;
}

/** The attachment that an address names, whatever its host. Attachments once lay under the path of the posts' media. */
export function readMediaUrl(url: URL): MediaReference | null {
  const path = url.pathname.replace(/^\/api\/posts\/media\//, MESSAGE_MEDIA_PATH);
  return path.startsWith(MESSAGE_MEDIA_PATH) ? readMediaKey(path.slice(MESSAGE_MEDIA_PATH.length)) : null;
}

type Signer = Pick<RouteEnv, 'JWT_SECRET' | 'ENVIRONMENT'>;

interface StoredMedia {
  url: string | null;
  senderId: string;
  conversationId: string;
}

/**
 * What a reader gets for the address stored with a message: a link that opens for them alone, for an hour. Addresses that
 * are no attachment of this message stay as they are.
 */
export async function linkForViewer(env: Signer, origin: string, viewerId: string, media: StoredMedia): Promise<string | null> {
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

/** Who may see the attachment with this ticket, or null. */
export async function readMediaTicket(ticket: string, secret: string, media: MediaReference): Promise<string | null> {
  const claims = await verifyJwt(ticket, secret);
  const fits =
    claims?.typ === TICKET_TYPE &&
    claims.key === media.key &&
    claims.conversationId === media.conversationId &&
    claims.ownerId === media.ownerId;
  return fits && isSafeId(claims.sub) ? claims.sub : null;
}
