/*
 * Receives one part of a multipart upload and streams it to storage without collecting it first.
 * The request is identified and its declared length checked before the body is read; then the raw
 * body, or the file in a form, passes through a counter on its way to the bucket. That counter is
 * shared with the error handling, which uses its byte count and its own recorded failure to choose
 * the response.
 */
import type { MultipartUpload, UploadedPart } from '../../../server/bindings.ts';
import { MAX_PARTS } from '../../../shared/postUploads.ts';
import type { StoredPart } from '../../../shared/wire/publishing.ts';
import { formParts, isForm, UnreadableForm } from '../../media/formParts.ts';
import { type Bytes, uploadPartStream } from '../../media/storeStream.ts';
import { type Call, HttpError } from '../../router.ts';
import { successResponse } from '../../utils.ts';
import { openUpload } from './uploadAccess.ts';
import { findUpload, isUnknownUpload, unknownUpload } from './uploadMultipart.ts';
import { invalidIdentity } from './uploadNames.ts';

const MAX_PART_SIZE = 10 * 1024 * 1024;
/**
 * Added to the part limit when a form is read, as boundaries, part headers and other fields take
 * up bytes besides the file.
 */
const FRAMING_BYTES = 64 * 1024;

const empty = (message = 'The video part body is empty.') => new HttpError(400, 'EMPTY_UPLOAD_PART', message);
const tooLarge = (message = 'Upload part exceeds 10 MB.') => new HttpError(413, 'UPLOAD_PART_TOO_LARGE', message);

/** Counts a part's bytes as they stream to storage. Keeps the stream's own error, because storage may wrap or replace it. */
class PartCounter {
  received = 0;
  /**
   * Stays undefined unless the stream itself fails, so a failure that starts in storage is
   * reported as storage threw it.
   */
  failure: unknown;

  /**
   * An `expected` of 0 means that the length is unknown, and skips the comparison at the end.
   */
  async *count(bytes: Bytes, expected: number): AsyncGenerator<Uint8Array<ArrayBuffer>> {
    try {
      for await (const chunk of bytes) {
        this.received += chunk.length;
        // Checked before the chunk is passed on, so storage never gets more than the limit.
        // Exactly 10 MiB is allowed.
        if (this.received > MAX_PART_SIZE) throw tooLarge();
        yield chunk;
      }
      if (this.received === 0) throw empty();
      if (expected && this.received !== expected)
        throw new HttpError(502, 'MULTIPART_PART_INCOMPLETE', 'The video part arrived incomplete. Please retry this part.');
    } catch (error) {
      this.failure = error;
      throw error;
    }
  }
}

async function receivePart(request: Request, upload: MultipartUpload, partNumber: number, counter: PartCounter): Promise<UploadedPart> {
  if (!request.body) throw empty();
  if (!isForm(request)) {
    // A missing header becomes 0 here, which turns off the check for an incomplete part.
    const expected = Number(request.headers.get('Content-Length'));
    // Cancelling a body would close the connection before the error response is sent.
    return uploadPartStream(upload, partNumber, counter.count(request.body.values({ preventCancel: true }), expected));
  }
  let stored: UploadedPart | undefined;
  for await (const part of formParts(request, { maxBytes: MAX_PART_SIZE + FRAMING_BYTES, tooLarge: tooLarge() })) {
    // Later fields are skipped, not left unread, so a form that breaks after its file still fails
    // the request. Only the first file named "part" is stored.
    if (stored || part.name !== 'part' || part.fileName === undefined) continue;
    // A form's Content-Length also covers its framing, so it can't be compared with the file's
    // bytes.
    stored = await uploadPartStream(upload, partNumber, counter.count(part.bytes, 0));
  }
  if (!stored) throw empty('The multipart video part is missing.');
  return stored;
}

/** Stores one part of a multipart upload, sent as a form or as raw bytes. */
export async function uploadPart(call: Call): Promise<Response> {
  const { request, url } = call;
  const query = Object.fromEntries(url.searchParams);
  const declaredLength = request.headers.get('Content-Length');
  console.info('[KELUMI_MULTIPART_PART_REQUEST]', {
    origin: request.headers.get('Origin'),
    contentType: request.headers.get('Content-Type'),
    contentLength: declaredLength,
    partNumber: query.partNumber ?? null,
  });
  const { userId, bucket } = await openUpload(call);

  const upload = findUpload(query, userId);
  // A missing number becomes NaN and an empty one 0; both are rejected below.
  const partNumber = Number(query.partNumber);
  if (!upload || !Number.isInteger(partNumber) || partNumber < 1 || partNumber > MAX_PARTS)
    throw invalidIdentity('Invalid multipart upload part identity.');
  // Without a header, 1 stands in to pass this check, and the counter enforces the real limits.
  const length = Number(declaredLength ?? 1);
  if (!Number.isInteger(length) || length < 1 || length > MAX_PART_SIZE) throw tooLarge('Upload part must be between 1 byte and 10 MB.');

  const counter = new PartCounter();
  try {
    const { etag } = await receivePart(request, bucket.resumeMultipartUpload(upload.key, upload.uploadId), partNumber, counter);
    return successResponse({ partNumber, etag, receivedBytes: counter.received } satisfies StoredPart);
  } catch (thrown) {
    // The stream's failure comes first: an oversized part must give 413 even if storage reports
    // the broken stream in its own words.
    const error = counter.failure ?? thrown;
    const isUnreadable = error instanceof UnreadableForm;
    console.error(isUnreadable ? '[KELUMI_MULTIPART_PART_READ_FAILED]' : '[KELUMI_MULTIPART_PART_FAILED]', {
      userId,
      postId: upload.postId,
      partNumber,
      declaredLength,
      receivedBytes: counter.received,
      isFormDataPart: isForm(request),
      message: error instanceof Error ? error.message : String(error),
    });
    if (isUnreadable)
      throw new HttpError(502, 'MULTIPART_PART_READ_FAILED', 'The video part could not be received completely. Please retry this part.');
    if (error instanceof HttpError) throw error;
    if (isUnknownUpload(error)) throw unknownUpload();
    // What remains is neither an HttpError nor an unknown upload, so the client is told to retry.
    throw new HttpError(
      502,
      'MULTIPART_PART_FAILED',
      'Cloud storage could not save this video part. Kelumi kept the other completed parts; retry this upload.',
    );
  }
}
