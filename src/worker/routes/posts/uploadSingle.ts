/*
 * Stores a whole media file from one form request and returns its public URL. The form reader
 * applies a limit per file kind, then the target post, the kind and the size are checked in that
 * order, and only then is a key made and the file stored under it.
 */
import type { UploadedMedia } from '../../../shared/wire/publishing.ts';
import { publicMedia } from '../../media/mediaBucket.ts';
import { storedMediaType } from '../../media/mediaTypes.ts';
import { readUploadForm } from '../../media/uploadForm.ts';
import { type Call, HttpError } from '../../router.ts';
import { successResponse } from '../../utils.ts';
import { keyForUpload, noteUpload } from './renditions.ts';
import { checkTarget, MEDIA_IMAGE_LIMIT, MEDIA_VIDEO_LIMIT, mediaUrlOf, openUpload, requireForm } from './uploadAccess.ts';
import { kindsOf, mediaKey, type NamedFile, sanitizeFileName } from './uploadNames.ts';

const KINDS = {
  video: { limit: MEDIA_VIDEO_LIMIT, label: '300MB video' },
  image: { limit: MEDIA_IMAGE_LIMIT, label: '50MB image' },
};

/**
 * Video wins when name and type disagree, so a.png sent as video/mp4 gets the 300 MB limit.
 */
function kindOf(file: NamedFile): keyof typeof KINDS | null {
  const { isVideo, isImage } = kindsOf(file);
  return isVideo ? 'video' : isImage ? 'image' : null;
}

const tooLarge = (kind: keyof typeof KINDS) => new HttpError(413, 'MEDIA_TOO_LARGE', `Media exceeds the ${KINDS[kind].label} limit.`);

/** Stores one media file, in a single request, for a post that is published afterwards. */
export async function uploadMedia(call: Call): Promise<Response> {
  const { userId, bucket } = await openUpload(call);
  requireForm(call.request);
  // The form is disposed of however the function ends, also when a check below throws.
  await using form = await readUploadForm(call.request, {
    bucket,
    maxBytes: MEDIA_VIDEO_LIMIT,
    tooLarge: tooLarge('video'),
    // A limit of 0 marks an unsupported file. Its 415 comes only after the target check, so a bad
    // post id is reported first.
    limitOf(file) {
      const kind = kindOf(file);
      return kind ? KINDS[kind].limit : 0;
    },
  });
  const { file, fields } = form;
  if (!file) throw new HttpError(400, 'MEDIA_REQUIRED', 'No media file was provided.');

  const postId = fields.get('postId')?.trim() ?? '';
  // A missing index means 0, and text that is not a number becomes NaN for checkTarget to judge.
  const index = Number(fields.get('index') ?? 0);
  await checkTarget(call, userId, postId, index);
  const kind = kindOf(file);
  if (!kind) throw new HttpError(415, 'UNSUPPORTED_MEDIA_TYPE', 'Only image and video media are supported.');
  if (file.size === 0 || file.size > KINDS[kind].limit) throw tooLarge(kind);

  const key = await keyForUpload(call, postId, mediaKey(userId, postId, index, file.name, file));
  const metadata = { ownerId: userId, postId, mediaIndex: String(index), mediaKind: kind, originalName: sanitizeFileName(file.name) };
  await file.store({ key, options: publicMedia(storedMediaType(file.type, key), metadata) });
  await noteUpload(call, postId, key);
  return successResponse({ key, mediaUrl: mediaUrlOf(call, key), mediaType: kind, index } satisfies UploadedMedia);
}
