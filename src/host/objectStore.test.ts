/*
 * Tests the file-backed media bucket on a real temporary folder: whole objects, damaged files,
 * multipart uploads and disk errors. Bodies come from small streams that can break off midway, and
 * the tests look into the bucket's subfolders for leftovers. The tests of the first group share
 * one bucket, so each uses keys of its own.
 */
import { mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, describe, expect, test } from 'vitest';
import { FileBucket } from './objectStore.ts';

describe('the media folder', () => {
  const folder = mkdtempSync(join(tmpdir(), 'kelumi-media-'));
  const bucket = new FileBucket(folder);
  afterAll(() => rmSync(folder, { recursive: true }));

  // Gives null for a missing object and an empty string for an empty one, so the two can be told
  // apart.
  const read = async (key: string, range?: { offset: number; length: number }) => {
    const object = await bucket.get(key, { range });
    return object && new Response(object.body).text();
  };
  const streamOf = (...pieces: string[]) =>
    new ReadableStream<Uint8Array>({
      // Hands out one piece per pull and closes when none is left. The piece 'fail' breaks the
      // stream after the earlier pieces have been delivered.
      pull(controller) {
        const piece = pieces.shift();
        if (piece === 'fail') throw new Error('The sender went away.');
        if (piece) controller.enqueue(new TextEncoder().encode(piece));
        else controller.close();
      },
    });

  test('returns bytes, ranges and headers, and replaces an object atomically', async () => {
    // The `..` segments would lead out of the folder if the key were used as a path. It has to
    // work like any other key.
    const key = 'users/ada/../../post_1/0-a.mp4';
    await bucket.put(key, streamOf('01234', '56789'), { httpMetadata: { contentType: 'video/mp4', cacheControl: 'public' } });
    expect(await read(key)).toBe('0123456789');
    expect(await read(key, { offset: 3, length: 4 })).toBe('3456');
    // A range that passes the end is cut: from offset 8, only two of the 40 requested bytes exist.
    expect(await read(key, { offset: 8, length: 40 })).toBe('89');

    const head = await bucket.head(key);
    const headers = new Headers();
    head?.writeHttpMetadata(headers);
    // `Headers` iterates sorted by name, so cache-control comes first although it was given
    // second.
    expect([head?.size, ...headers]).toEqual([10, ['cache-control', 'public'], ['content-type', 'video/mp4']]);

    await expect(bucket.put(key, streamOf('half', 'fail'))).rejects.toThrow('The sender went away.');
    expect(await read(key)).toBe('0123456789');
    // This body is opened before the object is replaced and read afterwards. It must still give
    // the old bytes, so a replacement may not write into the existing file.
    const open = await bucket.get(key);
    await bucket.put(key, '');
    expect(await new Response(open?.body).text()).toBe('0123456789');
    expect([await read(key), (await bucket.head(key))?.size]).toEqual(['', 0]);
    // Also covers the upload that failed above: its partial file must be gone.
    expect(readdirSync(join(folder, 'incoming'))).toEqual([]);

    await bucket.delete(key);
    expect([await bucket.head(key), await bucket.get(key)]).toEqual([null, null]);
  });

  // An emptied file is damaged, unlike the empty object stored above, which is valid and has size
  // 0. The other case keeps a length but has no meaningful content.
  test.each([
    ['empty', Buffer.alloc(0)],
    ['overwritten', Buffer.alloc(100, 0xff)],
  ])('reports an %s file as damaged', async (_state, bytes) => {
    const before = readdirSync(join(folder, 'objects'));
    await bucket.put('users/ada/torn', 'picture');
    // The name on disk is found by comparing listings, so the test does not depend on how a key
    // becomes a file name.
    const file = readdirSync(join(folder, 'objects')).find((name) => !before.includes(name)) ?? '';
    writeFileSync(join(folder, 'objects', file), bytes);
    await expect(bucket.get('users/ada/torn')).rejects.toThrow('This media file is damaged on the server.');
    await bucket.delete('users/ada/torn');
  });

  test('joins parts in order, using the latest version of each', async () => {
    const { key, uploadId } = await bucket.createMultipartUpload('users/ada/long', { httpMetadata: { contentType: 'video/webm' } });
    // Resumes anew for each call, as separate requests would, so the upload's state has to be in
    // the folder and not in the returned object.
    const upload = () => bucket.resumeMultipartUpload(key, uploadId);
    // Part 2 may arrive before part 1. The typo in part 1 is then replaced by a second upload of
    // the same number, which makes the `stale` etag invalid.
    const [second, stale] = await Promise.all([upload().uploadPart(2, streamOf('wor', 'ld')), upload().uploadPart(1, 'helo ')]);
    const first = await upload().uploadPart(1, 'hello ');

    // Refused in turn: no parts, descending order, the etag of a replaced part, an unknown etag
    // and the same part twice. None of these may use up the upload, because the correct list has
    // to succeed afterwards.
    for (const parts of [[], [second, first], [stale, second], [first, { ...second, etag: 'other' }], [first, first]]) {
      await expect(upload().complete(parts)).rejects.toThrow();
    }
    expect(await bucket.head(key)).toBeNull();
    expect(await upload().complete([first, second])).toMatchObject({ size: 11 });
    expect(await read(key)).toBe('hello world');
    await expect(upload().uploadPart(3, '!')).rejects.toThrow('The multipart upload does not exist.');
  });

  test('the loser of two concurrent completions reports that the upload no longer exists', async () => {
    const upload = await bucket.createMultipartUpload('users/ada/twice');
    // Sixty parts against one give the two completions different amounts of work, so that they can
    // overlap.
    const parts = await Promise.all(Array.from({ length: 60 }, (_, index) => upload.uploadPart(index + 1, 'x')));
    const outcomes = await Promise.allSettled([upload.complete(parts), upload.complete(parts.slice(0, 1))]);
    const failures = outcomes.flatMap((outcome) => (outcome.status === 'rejected' ? outcome.reason.message : []));
    // Which call wins is left open, and both may succeed. If one fails, it must be with this
    // message and not a raw file error.
    expect([[], ['The multipart upload does not exist.']]).toContainEqual(failures);
  });

  test('an upload is tied to its key, can be aborted and is swept after a week', async () => {
    const { uploadId } = await bucket.createMultipartUpload('users/ada/mine');
    // The right id under another user's key, an id that leads back to the same folder as a path,
    // and an id that was not issued.
    for (const [key, id] of [
      ['users/eve/mine', uploadId],
      ['users/ada/mine', `../uploads/${uploadId}`],
      ['users/ada/mine', '0'.repeat(32)],
    ] as const) {
      await expect(bucket.resumeMultipartUpload(key, id).uploadPart(1, 'x')).rejects.toThrow('The multipart upload does not exist.');
    }
    const upload = bucket.resumeMultipartUpload('users/ada/mine', uploadId);
    const day = 24 * 60 * 60 * 1000;
    // The argument stands for the current time. After six days the upload must survive, which the
    // next part proves; after eight, the forgotten one is removed.
    await bucket.removeUnfinished(Date.now() + 6 * day);
    await upload.uploadPart(1, 'x');
    await upload.abort();
    await expect(upload.uploadPart(1, 'x')).rejects.toThrow();

    await bucket.createMultipartUpload('users/ada/forgotten');
    await bucket.removeUnfinished(Date.now() + 8 * day);
    expect(readdirSync(join(folder, 'uploads'))).toEqual([]);
  });

  test('disk errors show neither codes nor paths', async () => {
    const lost = new FileBucket(join(folder, 'lost'));
    // The folder is removed after the bucket was created, so the write meets a real file system
    // error, whose text would contain the path.
    rmSync(join(folder, 'lost'), { recursive: true });
    await expect(lost.put('users/ada/x', 'x')).rejects.toThrow('Kelumi cannot save or load media right now. Please try again later.');
  });
});
