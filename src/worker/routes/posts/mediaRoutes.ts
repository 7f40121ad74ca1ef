import type { Route } from '../../router.ts';
import { serveMedia } from './mediaServe.ts';
import { uploadCommentAudio, uploadCommentMedia } from './uploadComment.ts';
import { abortUpload, completeUpload, initiateUpload } from './uploadMultipart.ts';
import { uploadPart } from './uploadPart.ts';
import { uploadMedia } from './uploadSingle.ts';

export const mediaRoutes: Route[] = [
  ['POST', '/upload/multipart/initiate', initiateUpload],
  ['POST', '/upload/multipart/part', uploadPart],
  ['POST', '/upload/multipart/abort', abortUpload],
  ['POST', '/upload/multipart/complete', completeUpload],
  ['POST', '/comment-media/upload', uploadCommentMedia],
  ['POST', '/comment-audio/upload', uploadCommentAudio],
  ['POST', '/upload', uploadMedia],
  // No path parameter: `serveMedia` decodes the key itself, so that a malformed escape is a 400 and not a 404.
  ['GET', /^\/media\//, serveMedia],
];
