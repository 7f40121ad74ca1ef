/*
 * Stores comment attachments, with one handler for images, GIFs and videos and one for voice
 * notes. Both require a user and a bucket, parse the form under a size limit, and check the post,
 * the type and the size. `file.store` comes last, so no rejected request reaches it. `await using`
 * disposes of the form on every way out, including thrown errors.
 */
import { hasPlan } from '../../../server/data/plans.ts';
import { typeOfName } from '../../../shared/mediaTypes.ts';
import { voiceExtension } from '../../../shared/postUploads.ts';
import type { UploadedCommentMedia } from '../../../shared/wire/publishing.ts';
import { publicMedia, randomName } from '../../media/mediaBucket.ts';
import { storedMediaType } from '../../media/mediaTypes.ts';
import { readUploadForm, type UploadForm } from '../../media/uploadForm.ts';
import { type Call, HttpError } from '../../router.ts';
import { successResponse } from '../../utils.ts';
import { mediaUrlOf, openUpload, requireForm } from './uploadAccess.ts';
import { extensionFor, type NamedFile } from './uploadNames.ts';

const MIB = 1024 * 1024;

/**
 * The video limit is the larger one and also serves as `maxBytes` for the whole form, so it must
 * not drop below the image limit.
 */
const KINDS = {
  video: {
    types: ['video/mp4', 'video/x-m4v', 'video/quicktime', 'video/webm', 'video/3gpp'],
    limit: 60 * MIB,
    tooLarge: 'Comment videos are limited to 60 MB.',
  },
  image: {
    types: ['jpeg', 'png', 'webp', 'gif', 'avif', 'heic', 'heif', 'bmp', 'tiff'].map((format) => `image/${format}`),
    limit: 25 * MIB,
    tooLarge: 'Comment images and GIFs are limited to 25 MB.',
  },
};
const VOICE_LIMIT = 12 * MIB;

/**
 * The file name counts only if the type is empty or generic. A specific type is final: `clip.mp4`
 * sent as `text/plain` gives null, whatever its name suggests.
 */
function kindOf(file: NamedFile): keyof typeof KINDS | null {
  const isUntyped = file.type === '' || file.type === 'application/octet-stream';
  const type = (isUntyped && typeOfName(file.name)) || file.type;
  return KINDS.video.types.includes(type) ? 'video' : KINDS.image.types.includes(type) ? 'image' : null;
}

/** Uploads get one of these extensions, or "bin". */
export const isCommentMedia = (name: string): boolean => name.endsWith('.bin') || kindOf({ name, type: '' }) !== null;

/**
 * A post that does not exist and one that is not published give the same 404, with the text that
 * the caller passes in `missing`. The id comes from a form field, so the form must be parsed
 * first.
 */
async function readPostId({ db }: Call, { fields }: UploadForm, missing: string): Promise<string> {
  const postId = fields.get('postId')?.trim() ?? '';
  if (postId === '' || postId.length > 180) throw new HttpError(400, 'INVALID_POST_ID', 'Invalid post identity.');
  const post = await db.first(`SELECT 1 FROM posts WHERE id = ? AND status = 'published'`, postId);
  if (!post) throw new HttpError(404, 'NOT_FOUND', missing);
  return postId;
}

/** Stores an image, GIF or video that a later request attaches to a comment. */
export async function uploadCommentMedia(call: Call): Promise<Response> {
  const { userId, bucket } = await openUpload(call);
  requireForm(call.request);
  const tooLarge = (kind: keyof typeof KINDS) => new HttpError(413, 'COMMENT_MEDIA_TOO_LARGE', KINDS[kind].tooLarge);
  // The form as a whole gets the video limit, because the kind is not known before the file is
  // seen; `limitOf` then gives the limit for that file.
  await using form = await readUploadForm(call.request, {
    bucket,
    maxBytes: KINDS.video.limit,
    tooLarge: tooLarge('video'),
    // An unsupported file gets a limit of 0 here, and the 415 for it is thrown further down.
    limitOf(file) {
      const kind = kindOf(file);
      return kind ? KINDS[kind].limit : 0;
    },
  });
  const { file } = form;
  if (!file) throw new HttpError(400, 'MEDIA_REQUIRED', 'No comment attachment was provided.');
  const postId = await readPostId(call, form, 'This post is not available for comments.');
  const kind = kindOf(file);
  if (!kind) throw new HttpError(415, 'UNSUPPORTED_MEDIA_TYPE', 'Comments support images, GIFs and videos only.');
  // Applies the limit of the actual kind: an image of 30 MiB is within the form's 60 MiB but over
  // its own 25 MiB.
  if (file.size === 0 || file.size > KINDS[kind].limit) throw tooLarge(kind);

  const extension = extensionFor(file);
  const contentType = storedMediaType(file.type, `.${extension}`);
  // The comment route checks attachments by extension, so an unknown one is replaced.
  const key = `users/${userId}/comment-media/${randomName()}.${isCommentMedia(`.${extension}`) ? extension : 'bin'}`;
  await file.store({ key, options: publicMedia(contentType, { ownerId: userId, postId, mediaKind: 'comment-media' }) });
  // GIFs share the limits of images but are reported as their own type. Either the extension or
  // the content type is enough to recognize one.
  const mediaType = extension === 'gif' || contentType === 'image/gif' ? 'gif' : kind;
  return successResponse({ key, mediaUrl: mediaUrlOf(call, key), mediaType } satisfies UploadedCommentMedia, 201);
}

/** Stores a voice note that a later request attaches to a comment. */
export async function uploadCommentAudio(call: Call): Promise<Response> {
  const { userId, bucket } = await openUpload(call);
  requireForm(call.request);
  const tooLarge = new HttpError(413, 'AUDIO_TOO_LARGE', 'Voice notes are limited to 12 MB.');
  // Judges by the reported type alone; unlike `kindOf`, it does not fall back to the file name.
  const isAudio = (file: NamedFile) => file.type.startsWith('audio/');
  await using form = await readUploadForm(call.request, {
    bucket,
    maxBytes: VOICE_LIMIT,
    tooLarge,
    limitOf: (file) => (isAudio(file) ? VOICE_LIMIT : 0),
  });
  const { file } = form;
  if (!file) throw new HttpError(400, 'MEDIA_REQUIRED', 'No voice recording was provided.');
  const postId = await readPostId(call, form, 'This post is not available for voice comments.');
  // Checked after the post, so a missing post gives a 404 even to a user without the plan.
  if (!(await hasPlan(call.db, userId, 'voiceComments')))
    throw new HttpError(
      403,
      'COMMENT_CREATOR_PRO_REQUIRED',
      'Voice comments are available with an active Comment Creator Pro subscription.',
    );
  if (!isAudio(file)) throw new HttpError(415, 'UNSUPPORTED_MEDIA_TYPE', 'Voice notes must be uploaded as audio.');
  if (file.size === 0 || file.size > VOICE_LIMIT) throw tooLarge;

  // The extension comes from the reported type, not from the file name. The finished key then
  // serves as the name that `storedMediaType` receives.
  const key = `users/${userId}/comment-audio/${randomName()}.${voiceExtension(file.type)}`;
  const metadata = { ownerId: userId, postId, mediaKind: 'comment-audio' };
  await file.store({ key, options: publicMedia(storedMediaType(file.type, key), metadata) });
  return successResponse({ key, mediaUrl: mediaUrlOf(call, key), mediaType: 'audio' } satisfies UploadedCommentMedia, 201);
}
