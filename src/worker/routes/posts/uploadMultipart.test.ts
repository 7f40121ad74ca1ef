/*
 * Runs the multipart upload endpoints against a file-backed bucket in a temporary folder, through
 * the app's own API. The start helper initiates an upload and returns closures bound to its key
 * and upload id, so that a test sends parts and completes them much as a client would. The tests
 * share one user and one bucket, so an object completed by one test is still stored when the next
 * one runs. Calls follow the order the endpoints need: initiate, then parts, then complete or
 * abort.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { FileBucket } from '../../../host/objectStore.ts';
import { createTestApp, type TestPerson } from '../../testing/api.ts';

/**
 * The size limits are binary although the messages say MB, so 10 * MIB + 1 is the first size that
 * is too large for a part.
 */
const MIB = 1024 * 1024;

describe('a multipart upload', () => {
  const folder = mkdtempSync(join(tmpdir(), 'kelumi-parts-'));
  const bucket = new FileBucket(folder);
  const { api, raw, person } = createTestApp({ MEDIA_BUCKET: bucket });
  let ada: TestPerson;

  beforeAll(async () => {
    vi.spyOn(console, 'info').mockImplementation(() => {});
    vi.spyOn(console, 'error').mockImplementation(() => {});
    ada = await person('ada');
  });
  afterAll(() => {
    vi.restoreAllMocks();
    rmSync(folder, { recursive: true });
  });

  // The default for `who` is evaluated at each call, so it sees the user that beforeAll assigns
  // after this function is defined.
  const call = (step: string, body: object, who = ada) => api(`POST /api/posts/upload/multipart/${step}`, { token: who.token, body });

  async function start(given: object = {}) {
    const body = { postId: 'reel_1', index: 0, filename: 'Clip.MP4', contentType: 'video/mp4', size: 12, ...given };
    const { key, uploadId } = (await call('initiate', body)).data;
    const upload = { key, uploadId, postId: body.postId };
    // The changes are spread last, so a case can replace any query parameter, such as the key or
    // upload id. Headers are taken out first, because they must not end up in the query.
    const send = (partNumber: number, part: FormData | Uint8Array | string, { headers = {}, ...changes }: Record<string, unknown> = {}) =>
      api(`POST /api/posts/upload/multipart/part?${new URLSearchParams({ ...upload, partNumber: String(partNumber), ...changes })}`, {
        token: ada.token,
        body: part,
        headers: headers as Record<string, string>,
      });
    const finish = (parts: unknown, changes = {}) => call('complete', { ...upload, index: 0, parts, ...changes });
    return { ...upload, send, finish };
  }

  // The second field makes the server read on after the part. Another field name than "part" gives
  // a form without a usable part.
  function asForm(part: string | Uint8Array<ArrayBuffer>, field = 'part'): FormData {
    const data = new FormData();
    data.set(field, new File([part], 'kelumi-part-1.bin'));
    data.set('after', 'it');
    return data;
  }

  test('accepts parts in any order, resent, as forms or raw, and a repeated completion', async () => {
    const { key, send, finish } = await start();
    expect(key).toBe(`users/${ada.id}/reel_1/0-clip.mp4`);
    // Part 2 goes first and part 1 is sent twice. The resent 6 bytes of "hello " must replace the
    // 7 bytes of "broken ", or the joined text below would differ.
    const second = (await send(2, asForm('world'))).data;
    await send(1, 'broken ');
    const first = (await send(1, new TextEncoder().encode('hello '), { headers: { 'Content-Length': '6' } })).data;
    expect([first.receivedBytes, second]).toEqual([6, { partNumber: 2, etag: second.etag, receivedBytes: 5 }]);

    // The parts are listed as 2, 1, and the server sorts them before it joins them.
    const done = await finish([second, first]);
    expect(done.data).toEqual({ key, mediaUrl: `http://app.test/api/posts/media/${key}`, mediaType: 'video', index: 0 });
    expect(await (await raw(`GET /api/posts/media/${key}`)).text()).toBe('hello world');
    // The upload no longer exists by now, so the server answers from the stored object instead of
    // failing.
    expect((await finish([second, first])).data).toEqual(done.data);
  });

  // The declared size is 12 bytes, but six parts of 9 MiB make 54 MiB. Each part is small enough
  // alone, so only completion can notice the excess, and it must delete the joined object.
  test('is checked against the size limit at completion, whatever size was declared', async () => {
    const { key, send, finish } = await start({ filename: 'a.png', contentType: 'image/png' });
    const parts = [];
    for (let number = 1; number <= 6; number++) parts.push((await send(number, new Uint8Array(9 * MIB))).data);
    expect((await finish(parts)).error).toMatchObject({ code: 'MEDIA_TOO_LARGE', message: 'Images are limited to 50 MB.' });
    expect(await bucket.head(key)).toBeNull();
  });

  test('rejects bad parts and keeps the good ones', async () => {
    const { send, finish, key, postId, uploadId } = await start();
    const good = (await send(1, 'good')).data;
    // Each case holds the arguments for send, then the expected status and message. Without a
    // Content-Length override, an oversized part is found while its bytes are counted; with one,
    // the header alone is enough to reject it.
    const cases: [Parameters<typeof send>, number, string][] = [
      [[1, new Uint8Array(10 * MIB + 1)], 413, 'Upload part exceeds 10 MB.'],
      [[1, asForm(new Uint8Array(10 * MIB + 1))], 413, 'Upload part exceeds 10 MB.'],
      [[1, 'x', { headers: { 'Content-Length': String(10 * MIB + 1) } }], 413, 'Upload part must be between 1 byte and 10 MB.'],
      [[1, 'x', { headers: { 'Content-Length': '0' } }], 413, 'Upload part must be between 1 byte and 10 MB.'],
      [[1, asForm('')], 400, 'The video part body is empty.'],
      [[1, asForm('x', 'file')], 400, 'The multipart video part is missing.'],
      [[1, 'short', { headers: { 'Content-Length': '6' } }], 502, 'The video part arrived incomplete. Please retry this part.'],
      [
        [
          1,
          '--b\r\nContent-Disposition: form-data; name="part"; filename="a"\r\n\r\nhalf',
          { headers: { 'Content-Type': 'multipart/form-data; boundary=b' } },
        ],
        502,
        'The video part could not be received completely. Please retry this part.',
      ],
      [[1, 'x', { uploadId: '../other' }], 404, 'This upload has ended or expired. Please start it again.'],
      [[61, 'x'], 400, 'Invalid multipart upload part identity.'],
      [[1, 'x', { postId: 'reel_2' }], 400, 'Invalid multipart upload part identity.'],
      [[1, 'x', { key: key.replace(ada.id, 'usr_other') }], 400, 'Invalid multipart upload part identity.'],
      [[1, 'x', { key: `users/${ada.id}/reel_1/../../x` }], 400, 'Invalid multipart upload part identity.'],
    ];
    for (const [args, status, message] of cases) {
      const response = await send(...args);
      expect([response.status, response.error?.message]).toEqual([status, message]);
    }

    // The argument is evaluated before the replacement is queued, so the inner call still reaches
    // the real bucket. Only the next request gets the failing upload.
    vi.spyOn(bucket, 'resumeMultipartUpload').mockReturnValueOnce({
      ...bucket.resumeMultipartUpload(key, uploadId),
      uploadPart: () => Promise.reject(new Error('Storage is down.')),
    });
    expect(await send(1, 'x')).toMatchObject({
      status: 502,
      error: { message: 'Cloud storage could not save this video part. Kelumi kept the other completed parts; retry this upload.' },
    });

    const { etag } = good;
    // The list's length is checked first, then each entry, then the numbering. A null entry is
    // read as an object without fields, and two entries for part 1 fail because the second should
    // be part 2. The etag "other" is well formed, so only storage can refuse it.
    const completions: [unknown, string][] = [
      [[], 'INVALID_UPLOAD_ID'],
      [Array(61).fill(good), 'INVALID_UPLOAD_ID'],
      [[null], 'INVALID_UPLOAD_PARTS'],
      [[{ partNumber: 61, etag }], 'INVALID_UPLOAD_PARTS'],
      [[{ partNumber: 1, etag: 'other' }], 'INVALID_UPLOAD_PARTS'],
      [[good, good], 'INCOMPLETE_UPLOAD'],
      [[good, { partNumber: 3, etag }], 'INCOMPLETE_UPLOAD'],
    ];
    for (const [parts, code] of completions) expect((await finish(parts)).error?.code).toBe(code);
    expect((await finish([good], { index: 11 })).error?.code).toBe('INVALID_UPLOAD_ID');

    const eve = await person('eve');
    // The key starts with ada's user id, so eve is refused before storage is asked to abort
    // anything.
    expect((await call('abort', { key, postId, uploadId }, eve)).error?.code).toBe('INVALID_UPLOAD_ID');
    // Completing with the first etag shows that none of the rejected requests replaced or ended
    // the upload.
    expect((await finish([good])).status).toBe(200);
  });

  test('is unknown after its abort', async () => {
    // Another post id gives another key. Under reel_1, completion could find the object stored by
    // an earlier test and succeed instead of answering 404.
    const { key, postId, uploadId, send, finish } = await start({ postId: 'reel_2' });
    const part = (await send(1, 'x')).data;
    expect((await call('abort', { key, postId, uploadId })).data).toEqual({ aborted: true });
    expect([(await finish([part])).status, (await call('abort', { key, postId, uploadId })).status]).toEqual([404, 404]);
  });

  // Each case changes a valid request. An undefined index is dropped from the JSON. The .avif file
  // still has the type video/mp4, yet its name alone puts it under the 50 MB image limit.
  test.each<[object, number, string]>([
    [{ postId: 'x' }, 400, 'Invalid upload identity.'],
    [{ index: undefined }, 400, 'Invalid upload identity.'],
    [{ size: 300 * MIB + 1 }, 413, 'Media must be between 1 byte and 300 MB.'],
    [{ size: 0 }, 413, 'Media must be between 1 byte and 300 MB.'],
    [{ filename: 'a.txt', contentType: 'text/plain' }, 415, 'Only image and video media are supported.'],
    [{ filename: 'a.avif', size: 50 * MIB + 1 }, 413, 'Images are limited to 50 MB.'],
  ])('an initiation with %j is rejected', async (given, status, message) => {
    const body = { postId: 'reel_1', index: 0, filename: 'a.mp4', contentType: 'video/mp4', size: 12, ...given };
    const response = await call('initiate', body);
    expect([response.status, response.error?.message]).toEqual([status, message]);
  });
});
