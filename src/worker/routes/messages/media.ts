/*
 * Stores the files that members attach to messages and serves them again. An upload puts the owner
 * and the conversation into the object's key and returns a URL without a ticket; the file can be
 * downloaded only once a message refers to it. A download reads the key back from the path, takes
 * the viewer from the ticket instead of a session, and then checks the conversation and the
 * message anew.
 */
import { extensionOfType } from '../../../shared/mediaTypes.ts';
import { MESSAGE_MEDIA_LIMITS, type MessageMediaKind, type UploadedMessageMedia } from '../../../shared/wire/messages.ts';
import { UnreadableForm } from '../../media/formParts.ts';
import { randomName, requireBucket } from '../../media/mediaBucket.ts';
import { matchesMediaSignature, SIGNED_TYPES } from '../../media/mediaSignature.ts';
import { serveObject } from '../../media/serveObject.ts';
import { type FileInfo, readUploadForm, type StorageTarget } from '../../media/uploadForm.ts';
import type { MemberCall } from '../../memberRoutes.ts';
import { type Call, HttpError } from '../../router.ts';
import { successResponse } from '../../utils.ts';
import { messagingError, ownsConversation, requireSafeId, ticketSecret } from './access.ts';
import { MESSAGE_MEDIA_PATH, type MediaReference, readMediaKey, readMediaTicket } from './mediaLinks.ts';

const PRIVATE = 'private, no-store, max-age=0';

/**
 * `type` has no parameters, and `kind` is its part before the slash: 'audio/mpeg;codecs=mp3' gives
 * 'audio/mpeg' and 'audio'.
 */
interface Format {
  type: string;
  extension: string;
  kind: MessageMediaKind;
}

/** The format that an upload declares, or null if messages do not support it. */
function formatOf(file: FileInfo): Format | null {
  const type = file.type.split(';')[0]?.trim() ?? '';
  // False for a type whose signature cannot be checked, so such a file is refused even if an
  // extension for it is known.
  const extension = SIGNED_TYPES.includes(type) && extensionOfType(type);
  return extension ? { type, extension, kind: type.split('/')[0] as MessageMediaKind } : null;
}

/** The suffix with a picture's width and height, such as "_1080x1920". It becomes part of the URL, where clients read it. */
const sizeIn = (fileName: string): string => /_\d{1,5}x\d{1,5}(?=\.\w+$|$)/.exec(fileName)?.[0] ?? '';

const tooLarge = (kind: MessageMediaKind) => messagingError(413, `This ${kind} file is too large to send.`);

/** Stores a file and returns its URL, which a later message can attach. */
export async function uploadAttachment({ request, env, db, userId, params, origin }: MemberCall): Promise<Response> {
  const conversationId = requireSafeId(params.conversationId, 'Invalid conversation.');
  // Access is settled before the body is read, so a blocked user or an outsider cannot store
  // anything.
  await ownsConversation(db.db, conversationId, userId, { blocks: true });
  const bucket = requireBucket(env);

  // Drawn once per request, because `targetOf` is handed to the form reader and called again
  // below. Both must get the same key.
  const name = randomName();
  // Only called for supported formats, because `limitOf` is 0 for all others.
  const targetOf = (file: FileInfo): StorageTarget => {
    const format = formatOf(file);
    return {
      key: `users/${userId}/messages/${conversationId}/${name}${sizeIn(file.name)}.${format?.extension}`,
      options: {
        httpMetadata: { contentType: format?.type, cacheControl: PRIVATE },
        customMetadata: { ownerId: userId, conversationId, mediaKind: format?.kind ?? '', originalName: file.name.slice(0, 180) },
      },
    };
  };
  // The reader uses this to limit a file by its kind, while `maxBytes` applies the video limit
  // whatever the kind.
  const limitOf = (file: FileInfo) => {
    const format = formatOf(file);
    return format ? MESSAGE_MEDIA_LIMITS[format.kind] : 0;
  };
  // `await using` disposes of the form on every way out, including the errors thrown below.
  await using form = await readUploadForm(request, {
    bucket,
    maxBytes: MESSAGE_MEDIA_LIMITS.video,
    tooLarge: tooLarge('video'),
    limitOf,
    targetOf,
  }).catch((error) => {
    // Only an unreadable form is reworded. Other errors, such as the one for size, keep their
    // status.
    throw error instanceof UnreadableForm ? messagingError(400, 'Choose a valid media file.') : error;
  });

  const { file, fields } = form;
  if (!file || file.size === 0) throw messagingError(400, 'Choose a non-empty media file.');
  const format = formatOf(file);
  const wanted = fields.get('mediaType');
  // The `mediaType` field is optional, but if sent it must agree with the declared type.
  if (!format || (wanted && wanted !== format.kind))
    throw messagingError(415, 'Unsupported media format. Choose a supported image, video, or audio file.');
  if (!matchesMediaSignature(format.type, file.head))
    throw messagingError(415, 'The uploaded file contents do not match its media format.');
  // Comes after the signature check, so a file that is both too large and of the wrong format is
  // reported as 415.
  if (file.size > limitOf(file)) throw tooLarge(format.kind);

  const target = targetOf(file);
  await file.store(target);
  const mediaUrl = `${origin}${MESSAGE_MEDIA_PATH}${target.key}`;
  return successResponse({ mediaUrl, mediaType: format.kind } satisfies UploadedMessageMedia, 201);
}

/** Whether an undeleted message references the attachment. Ignores the stored URL's host, which changes when a deployment moves. */
async function isAttached({ db }: Call, { key, ownerId, conversationId }: MediaReference): Promise<boolean> {
  const message = await db.first(
    `SELECT 1 FROM direct_messages WHERE conversation_id = ? AND sender_id = ? AND deleted_at IS NULL AND media_url IS NOT NULL
       AND substr(media_url, instr(media_url, '/media/users/') + 7) = ?`,
    conversationId,
    ownerId,
    key,
  );
  return message !== null;
}

/** Serves an attachment to any holder of a ticket, as long as the user it was issued to still has access. */
export async function serveAttachment(call: Call): Promise<Response> {
  const { request, url, env, db } = call;
  const bucket = requireBucket(env);
  const media = readMediaKey(url.pathname.slice(MESSAGE_MEDIA_PATH.length));
  if (!media) throw messagingError(400, 'Invalid message media reference.');
  const secret = ticketSecret(env, new HttpError(503, 'MEDIA_ACCESS_UNAVAILABLE', 'Private message media is not configured.'));
  const viewer = await readMediaTicket(url.searchParams.get('ticket') ?? '', secret, media);
  if (!viewer) throw messagingError(401, 'Invalid or expired message media link.');

  const missing = 'Message media not found.';
  // Checked on each request, so a block cuts off links that were issued before it.
  await ownsConversation(db.db, media.conversationId, viewer, { blocks: true, missing });
  // The bucket is read only if a message still refers to the file, which is how deleting the
  // message ends access to it.
  const response = (await isAttached(call, media))
    ? await serveObject(bucket, media.key, request.headers.get('Range'), {
        'Cache-Control': PRIVATE,
        Pragma: 'no-cache',
        'X-Content-Type-Options': 'nosniff',
      })
    : null;
  // An outsider, a deleted message and an absent object all get this same answer.
  if (!response) throw messagingError(404, missing);
  if (response.status === 416) response.headers.set('Cache-Control', 'private, no-store');
  return response;
}
