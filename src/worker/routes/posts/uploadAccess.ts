/*
 * Holds the checks and limits that upload handlers share. `openUpload` yields the user and the
 * bucket, and that user id is what `checkTarget` needs to look up a plan. After storing,
 * `mediaUrlOf` turns the object's key into the URL for the client.
 */
import type { MediaBucket } from '../../../server/bindings.ts';
import { hasPlan } from '../../../server/data/plans.ts';
import { isMediaIndex } from '../../../shared/postUploads.ts';
import { isForm } from '../../media/formParts.ts';
import { requireBucket } from '../../media/mediaBucket.ts';
import { MEDIA_PATH } from '../../media/ownMediaUrl.ts';
import { type Call, HttpError } from '../../router.ts';
import { requireUser } from '../../session.ts';
import { invalidIdentity, POST_ID } from './uploadNames.ts';

export const MEDIA_IMAGE_LIMIT = 50 * 1024 * 1024;
export const MEDIA_VIDEO_LIMIT = 300 * 1024 * 1024;

/** Requires a signed-in user and a configured bucket, in that order. */
export async function openUpload(call: Call): Promise<{ userId: string; bucket: MediaBucket }> {
  const { userId } = await requireUser(call, 'Authentication required.');
  return { userId, bucket: requireBucket(call.env) };
}

export function requireForm(request: Request): void {
  if (!isForm(request)) throw new HttpError(400, 'INVALID_UPLOAD', 'Upload must use multipart/form-data.');
}

/** Validates the post id and media index. Profile media also require a creator plan. */
export async function checkTarget({ db }: Call, userId: string, postId: string, index: number): Promise<void> {
  // The format is checked first, so the plan is looked up only for a well-formed id with the
  // profile prefix.
  if (!POST_ID.test(postId) || !isMediaIndex(index)) throw invalidIdentity();
  if (postId.startsWith('post_profile_') && !(await hasPlan(db, userId, 'profileMedia')))
    throw new HttpError(
      403,
      'PREMIUM_PROFILE_ENTITLEMENT_REQUIRED',
      'Premium profile media requires an active Creator Starter, Creator Pro, or Creator Elite subscription.',
    );
}

/**
 * The key follows `MEDIA_PATH` unchanged. The rendition lookup relies on this, as it gets the key
 * back by splitting the URL at that path.
 */
export const mediaUrlOf = ({ origin }: Call, key: string): string => `${origin}${MEDIA_PATH}${key}`;
