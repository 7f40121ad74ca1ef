/*
 * Exercises the public media route against a file-backed bucket in a temporary folder. The objects
 * are stored once before the tests, which then only read them, so their order does not matter. The
 * cases cover response headers, byte ranges, the choice between a 480p rendition and the full
 * video, and the keys that must be refused.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { FileBucket } from '../../../host/objectStore.ts';
import { createTestApp } from '../../testing/api.ts';

describe('public media', () => {
  const folder = mkdtempSync(join(tmpdir(), 'kelumi-serve-'));
  const bucket = new FileBucket(folder);
  const { raw } = createTestApp({ MEDIA_BUCKET: bucket });
  // Each byte equals its own offset, so the returned bytes reveal which part of the object was
  // read.
  const bytes = Uint8Array.from({ length: 100 }, (_, index) => index);
  const video = 'users/ada/reel_1/0-clip.mp4';

  beforeAll(async () => {
    const store = (key: string, body: string | Uint8Array<ArrayBuffer>, contentType?: string) =>
      bucket.put(key, body, { httpMetadata: { contentType } });
    await store(video, bytes, 'video/mp4');
    // This is the rendition of `0-clip.mp4`. `1-alone.mp4` has none, which forces the fallback to
    // the full video.
    await store('users/ada/reel_1/0-clip-480.mp4', 'small', 'video/mp4');
    await store('users/ada/reel_1/1-alone.mp4', 'alone', 'video/mp4');
    // The generic stored type is expected to give way to one derived from the extension, whereas
    // `text/plain` on the next `.mkv` is kept.
    await store('users/ada/reel_1/2-a.mkv', 'film', 'application/octet-stream');
    await store('users/ada/reel_1/3-a.mkv', 'text', 'text/plain');
    await store('users/ada/reel_1/4-empty.png', '', 'image/png');
    // Really stored, so a 404 for it shows a refusal and not a missing object.
    await store('users/ada/messages/conv_1/secret.png', 'secret', 'image/png');
  });
  afterAll(() => rmSync(folder, { recursive: true }));

  const get = (key: string, headers = {}) => raw(`GET /api/posts/media/${key}`, { headers });

  test('are served with headers that keep them from running as a page', async () => {
    // Encoding turns the slashes into `%2F`; the other tests mostly send them plain, and both
    // forms must reach the same object.
    const response = await get(encodeURIComponent(video));
    expect(Object.fromEntries(response.headers)).toMatchObject({
      'accept-ranges': 'bytes',
      'cache-control': 'public, max-age=31536000, immutable',
      'content-length': '100',
      'content-security-policy': "default-src 'none'; sandbox",
      'content-type': 'video/mp4',
      etag: (await bucket.head(video))?.httpEtag,
      'x-content-type-options': 'nosniff',
    });
    expect(new Uint8Array(await response.arrayBuffer())).toEqual(bytes);
  });

  // The last two numbers are the first and last byte expected, both inclusive. A range that runs
  // past the end is clamped, a suffix counts from the end (`-10` of 100 bytes is 90 to 99), and an
  // unsupported or malformed header is ignored with a 200. The 416 rows use 0 and -1 to describe
  // an empty body.
  test.each([
    ['bytes=0-', 206, 0, 99],
    ['BYTES=50-500', 206, 50, 99],
    ['bytes=20-29', 206, 20, 29],
    ['bytes=-10', 206, 90, 99],
    ['bytes=-200', 206, 0, 99],
    ['bytes=-0', 206, 0, 99],
    ['bytes=0-1,5-9', 200, 0, 99],
    ['bytes=-', 200, 0, 99],
    ['lines=0-9', 200, 0, 99],
    ['bytes=100-', 416, 0, -1],
    ['bytes=20-10', 416, 0, -1],
    ['bytes=99999999999999999999-', 416, 0, -1],
  ])('the range "%s" returns %i', async (range, status, first, last) => {
    const response = await get(video, { Range: range });
    const contentRange = { 200: null, 206: `bytes ${first}-${last}/100`, 416: 'bytes */100' }[status];
    expect([response.status, response.headers.get('Content-Range')]).toEqual([status, contentRange]);
    // `slice` excludes its end, hence the `+ 1`: 20 to 29 becomes `slice(20, 30)`, and 0 to -1
    // becomes the empty `slice(0, 0)`.
    expect(new Uint8Array(await response.arrayBuffer())).toEqual(bytes.slice(first, last + 1));
    if (status === 416) expect(response.headers.get('Cache-Control')).toBeNull();
    else expect(response.headers.get('Content-Length')).toBe(String(last - first + 1));
  });

  test('caches keep the full video only briefly in place of a missing 480p rendition', async () => {
    const cacheOf = async (key: string) => (await get(`${key}?quality=480`)).headers.get('Cache-Control');
    const forever = 'public, max-age=31536000, immutable';
    expect([await cacheOf(video), await cacheOf('users/ada/reel_1/1-alone.mp4')]).toEqual([forever, 'public, max-age=300']);
  });

  test.each([
    [`${video}?quality=480`, 'small', 'video/mp4'],
    [`${video.replace('clip', 'alone').replace('/0-', '/1-')}?quality=480`, 'alone', 'video/mp4'],
    ['users/ada/reel_1/2-a.mkv?quality=720', 'film', 'video/x-matroska'],
    ['users/ada/reel_1/3-a.mkv', 'text', 'text/plain'],
    ['users/ada/reel_1/4-empty.png', '', 'image/png'],
  ])('%s returns "%s" as %s', async (key, text, type) => {
    const response = await get(key, { Range: 'bytes=0-' });
    expect([await response.text(), response.headers.get('Content-Type')]).toEqual([text, type]);
  });

  // The keys with `/./` and `//` do not match the message pattern, so their 404 depends on the
  // bucket not folding them into the stored path. The last key has 6 + 507 = 513 characters, one
  // above the limit.
  test.each([
    ['users/ada/reel_1/none.mp4', 404],
    ['users/ada/messages/conv_1/secret.png', 404],
    ['users%2Fada%2Fmessages%2Fconv_1%2Fsecret.png', 404],
    ['users/ada%2F.%2Fmessages/conv_1/secret.png', 404],
    ['users/ada%2F%2Fmessages/conv_1/secret.png', 404],
    ['users/ada/x%2F..%2Fmessages/conv_1/secret.png', 400],
    ['users/ada/a..b.png', 400],
    ['users/ada%5Cmessages', 400],
    ['users/%E0%A4%A', 400],
    ['incoming/1', 400],
    ['', 400],
    [`users/${'a'.repeat(507)}`, 400],
  ])('%s is rejected with %i', async (key, status) => {
    const response = await get(key);
    const code = status === 404 ? 'NOT_FOUND' : 'INVALID_MEDIA_KEY';
    expect([response.status, (await response.json()).error.code]).toEqual([status, code]);
  });

  test('need a bucket, and are served for GET only', async () => {
    // `x` is also an invalid key, so this code shows that the bucket is checked first.
    expect((await createTestApp().api('GET /api/posts/media/x')).error?.code).toBe('MEDIA_STORAGE_UNAVAILABLE');
    expect((await raw(`HEAD /api/posts/media/${video}`)).status).toBe(404);
  });
});
