import type { MultipartUpload, StoredObject, UploadedPart } from '../../../server/bindings.ts';
import { asText } from '../../../server/values.ts';
import { VIDEO_NAME } from '../../../shared/mediaNames.ts';
import { isMediaIndex, MAX_PARTS, PART_SIZE } from '../../../shared/postUploads.ts';
import type { StartedUpload, UploadedMedia } from '../../../shared/wire/publishing.ts';
import { publicMedia } from '../../media/mediaBucket.ts';
import { storedMediaType } from '../../media/mediaTypes.ts';
import { type Call, HttpError, readObject } from '../../router.ts';
import { successResponse } from '../../utils.ts';
import { keyForUpload, noteUpload } from './renditions.ts';
import { checkTarget, MEDIA_IMAGE_LIMIT, MEDIA_VIDEO_LIMIT, mediaUrlOf, openUpload } from './uploadAccess.ts';
import { invalidIdentity, kindsOf, mediaKey, type NamedFile, POST_ID, sanitizeFileName } from './uploadNames.ts';

const KEY = /^users\/[\w-]+\/(?:post|reel|status)_[\w-]+\/\d+-[a-z0-9._-]+$/;

/** A JSON number or numeric string; NaN for anything else. */
const toNumber = (value: unknown): number => Number(asText(value) || Number.NaN);

/** A file that could be an image or a video gets the image size limit here, unlike in a single-request upload. */
const isImageFile = (file: NamedFile): boolean => kindsOf(file).isImage || /\.avif$/i.test(file.name);
const imageTooLarge = () => new HttpError(413, 'MEDIA_TOO_LARGE', 'Images are limited to 50 MB.');
const tooLarge = () => new HttpError(413, 'MEDIA_TOO_LARGE', 'Media must be between 1 byte and 300 MB.');

const invalidParts = () => new HttpError(400, 'INVALID_UPLOAD_PARTS', 'One or more upload parts are invalid.');
export const unknownUpload = () => new HttpError(404, 'UPLOAD_NOT_FOUND', 'This upload has ended or expired. Please start it again.');

// Storage reports a caller's mistakes as plain errors, so only the message tells them from its own failures.
const failsWith = (pattern: RegExp) => (error: unknown) => error instanceof Error && pattern.test(error.message);
export const isUnknownUpload = failsWith(/multipart upload does not exist/i);
const isInternalError = failsWith(/internal error/i);
const hasInvalidParts = failsWith(/could not be found|smaller than the minimum|must have the same length/i);

/**
 * Whether `complete` or `abort` failed because the upload does not exist. For an id that it never issued, the edge storage reports
 * an internal error there, and names the cause only when a part is added. No completion can list the empty part that asks it.
 */
async function isGone(upload: MultipartUpload, error: unknown): Promise<boolean> {
  if (!isInternalError(error)) return isUnknownUpload(error);
  return upload.uploadPart(MAX_PARTS + 1, new Blob()).then(() => false, isUnknownUpload);
}

/** The upload that a request identifies, or null if its key is not one of this user's. */
export function findUpload(request: Record<string, unknown>, userId: string) {
  const [key, uploadId, postId] = [asText(request.key), asText(request.uploadId), asText(request.postId)];
  const isOwn = KEY.test(key) && POST_ID.test(postId) && key.startsWith(`users/${userId}/${postId}/`);
  return isOwn && uploadId.length > 0 && uploadId.length <= 512 ? { key, uploadId, postId } : null;
}

/** Starts a multipart upload for a large file. */
export async function initiateUpload(call: Call): Promise<Response> {
  const { userId, bucket } = await openUpload(call);
  const body = await readObject(call.request);
  if (!body) throw new HttpError(400, 'INVALID_UPLOAD', 'Invalid multipart upload request.');
  const postId = asText(body.postId).trim();
  const index = toNumber(body.index);
  await checkTarget(call, userId, postId, index);

  const size = toNumber(body.size);
  if (!Number.isInteger(size) || size < 1 || size > MEDIA_VIDEO_LIMIT) throw tooLarge();
  const file = {
    name: (asText(body.filename) || 'media').slice(0, 240),
    type: (asText(body.contentType) || 'application/octet-stream').slice(0, 120),
  };
  const { isVideo } = kindsOf(file);
  if (!isVideo && !isImageFile(file)) throw new HttpError(415, 'UNSUPPORTED_MEDIA_TYPE', 'Only image and video media are supported.');
  if (isImageFile(file) && size > MEDIA_IMAGE_LIMIT) throw imageTooLarge();

  const originalName = sanitizeFileName(file.name);
  const key = await keyForUpload(call, postId, mediaKey(userId, postId, index, file.name, { name: originalName, type: file.type }));
  const metadata = { ownerId: userId, postId, mediaIndex: String(index), mediaKind: isVideo ? 'video' : 'image', originalName };
  const { uploadId } = await bucket.createMultipartUpload(key, publicMedia(storedMediaType(file.type, key), metadata));
  return successResponse({ key, uploadId, partSize: PART_SIZE, maxParts: MAX_PARTS } satisfies StartedUpload);
}

function readParts(value: unknown): UploadedPart[] {
  const entries: unknown[] = Array.isArray(value) ? value : [];
  if (entries.length === 0 || entries.length > MAX_PARTS) throw invalidIdentity('Invalid multipart completion identity.');
  const parts = entries.map((entry) => {
    const { partNumber, etag } = Object(entry) as Record<string, unknown>;
    return { partNumber: toNumber(partNumber), etag: asText(etag) };
  });
  if (parts.some(({ partNumber, etag }) => !Number.isInteger(partNumber) || partNumber < 1 || partNumber > MAX_PARTS || !etag))
    throw invalidParts();
  parts.sort((a, b) => a.partNumber - b.partNumber);
  if (parts.some(({ partNumber }, index) => partNumber !== index + 1))
    throw new HttpError(400, 'INCOMPLETE_UPLOAD', 'Upload parts are incomplete or duplicated.');
  return parts;
}

/** If the upload is gone but its object exists, an earlier completion succeeded and only its response was lost. */
async function joinParts(upload: MultipartUpload, parts: UploadedPart[], find: () => Promise<StoredObject | null>): Promise<StoredObject> {
  try {
    return await upload.complete(parts);
  } catch (error) {
    if (!(await isGone(upload, error))) throw hasInvalidParts(error) ? invalidParts() : error;
    const object = await find();
    if (!object) throw unknownUpload();
    return object;
  }
}

export async function completeUpload(call: Call): Promise<Response> {
  const { userId, bucket } = await openUpload(call);
  const body = await readObject(call.request);
  if (!body) throw new HttpError(400, 'INVALID_UPLOAD', 'Invalid multipart completion request.');
  const upload = findUpload(body, userId);
  if (!upload || !isMediaIndex(toNumber(body.index))) throw invalidIdentity('Invalid multipart completion identity.');
  const { key, uploadId } = upload;
  const parts = readParts(body.parts);

  const object = await joinParts(bucket.resumeMultipartUpload(key, uploadId), parts, () => bucket.head(key));
  // The size checked at initiation was only the client's claim.
  const stored = new Headers();
  object.writeHttpMetadata(stored);
  const isImage = isImageFile({ name: key, type: stored.get('Content-Type') ?? '' });
  if (object.size > (isImage ? MEDIA_IMAGE_LIMIT : MEDIA_VIDEO_LIMIT)) {
    await bucket.delete(key);
    throw isImage ? imageTooLarge() : tooLarge();
  }
  await noteUpload(call, upload.postId, key);
  const mediaType = VIDEO_NAME.test(key) ? 'video' : 'image';
  return successResponse({ key, mediaUrl: mediaUrlOf(call, key), mediaType, index: body.index as number } satisfies UploadedMedia);
}

export async function abortUpload(call: Call): Promise<Response> {
  const { userId, bucket } = await openUpload(call);
  const body = (await readObject(call.request)) ?? {};
  const upload = findUpload(body, userId);
  if (!upload) throw invalidIdentity('Invalid multipart abort identity.');
  const resumed = bucket.resumeMultipartUpload(upload.key, upload.uploadId);
  await resumed.abort().catch(async (error) => {
    throw (await isGone(resumed, error)) ? unknownUpload() : error;
  });
  return successResponse({ aborted: true });
}
