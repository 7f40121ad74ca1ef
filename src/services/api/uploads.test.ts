import { crc32 } from 'node:zlib';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { errorResponse, fakeApi, fakePage } from '../testing/fakePage.ts';

const MIB = 1024 * 1024;
const file = (bytes: number) => new File([new Uint8Array(bytes)], 'clip.mp4', { type: 'video/mp4' });

interface Sent {
  path: string;
  form: FormData;
}

type Outcome = 'lost' | 'cancelled' | { status: number; body: unknown };

/** Stubs XMLHttpRequest with progress events. `respond` decides each outcome. */
function fakeUploads(respond: (sent: Sent) => Outcome): Sent[] {
  const sent: Sent[] = [];
  class FakeXhr {
    upload: { onprogress?: (event: object) => void } = {};
    onload?: () => void;
    onerror?: () => void;
    onabort?: () => void;
    path = '';
    status = 0;
    statusText = '';
    responseText = '';
    open(_method: string, path: string) {
      this.path = path;
    }
    setRequestHeader() {}
    send(form: FormData) {
      const request = { path: this.path, form };
      sent.push(request);
      const { size } = (form.get('file') ?? form.get('part')) as File;
      this.upload.onprogress?.({ lengthComputable: true, loaded: Math.ceil(size / 2), total: size });
      const result = respond(request);
      if (result === 'lost') return this.onerror?.();
      if (result === 'cancelled') return this.onabort?.();
      this.upload.onprogress?.({ lengthComputable: true, loaded: size + 300, total: size + 300 });
      Object.assign(this, { status: result.status, responseText: JSON.stringify(result.body) });
      this.onload?.();
    }
  }
  vi.stubGlobal('XMLHttpRequest', FakeXhr);
  return sent;
}

beforeEach(() => {
  vi.resetModules();
  vi.useFakeTimers({ toFake: ['setTimeout', 'Date'] });
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  fakePage();
  return () => vi.useRealTimers();
});

/** Runs an upload, fast-forwarding through the delays between retries. */
async function uploadSmart(media: File, fields: Record<string, string | number>, onProgress?: (sent: number, total: number) => void) {
  const { uploadSmart } = await import('./uploads.ts');
  const result = uploadSmart('/api/posts/upload', media, media.name, fields, onProgress);
  const outcome = result.catch(() => undefined).then(() => 'done');
  while ((await Promise.race([outcome, vi.advanceTimersByTimeAsync(20_000)])) !== 'done');
  return result;
}

describe('a small file', () => {
  const stored = { status: 200, body: { success: true, data: { mediaUrl: '/m' } } };
  const busy = { status: 503, body: { success: false, error: { message: 'Busy.' } } };

  test.each<[string, Outcome[], unknown]>([
    ['is retried after a server or network error', [busy, 'lost', stored], { success: true }],
    ['is not retried after a 4xx response', [{ status: 413, body: { success: false } }], { success: false, status: 413 }],
    ['is not retried when the server’s disk is full', [{ status: 507, body: { success: false } }], { success: false, status: 507 }],
  ])('%s', async (_name, outcomes, expected) => {
    const sent = fakeUploads(() => outcomes[sent.length - 1] as Outcome);
    const progress: number[] = [];
    expect(await uploadSmart(file(100), { postId: 'post_1', index: 0 }, (bytes) => progress.push(bytes))).toMatchObject(expected as object);
    expect(sent).toHaveLength(outcomes.length);
    expect(progress).toEqual(progress.toSorted((a, b) => a - b));
  });

  test.each<[Outcome, number, string]>([
    [busy, 3, 'Busy.'],
    ['cancelled', 1, 'Media upload was cancelled.'],
  ])('fails after %o', async (outcome, times, message) => {
    const sent = fakeUploads(() => outcome);
    await expect(uploadSmart(file(20 * MIB), { postId: 'post_1' })).rejects.toThrow(message);
    expect(sent).toHaveLength(times);
  });
});

describe('a large file', () => {
  const large = file(20 * MIB + 1);
  const fields = { postId: 'post_1', index: '0' };
  const storePart = ({ path }: Sent): Outcome => {
    const number = new URLSearchParams(path.split('?')[1]).get('partNumber');
    return { status: 200, body: { success: true, data: { partNumber: Number(number), etag: `e${number}` } } };
  };
  const partNumbers = (sent: Sent[]) => sent.map(({ path }) => Number(new URL(path, 'http://x').searchParams.get('partNumber')));

  function api(complete: () => unknown) {
    return fakeApi(({ path }) => {
      if (path === '/api/posts/upload/multipart/initiate') return { key: 'k', uploadId: 'u' };
      if (path === '/api/posts/upload/multipart/complete') return complete();
    });
  }

  test('resumes after a lost connection', async () => {
    const requests = api(() => ({ mediaUrl: '/m' }));
    const first = fakeUploads((sent) => (partNumbers([sent])[0] === 3 ? 'lost' : storePart(sent)));
    await expect(uploadSmart(large, fields)).rejects.toThrow('Connection lost. Your progress is kept; try again to resume.');
    expect(partNumbers(first)).toEqual([1, 2, 3, 3, 3, 3, 3, 3]);

    const rest = fakeUploads(storePart);
    const progress: number[] = [];
    expect(await uploadSmart(large, fields, (bytes) => progress.push(bytes))).toMatchObject({ data: { mediaUrl: '/m' } });
    expect(partNumbers(rest)).toEqual([3, 4, 5]);
    expect([progress[0], progress.at(-1)]).toEqual([10 * MIB, large.size]);
    expect(rest[2]?.form.get('part')).toMatchObject({ size: 1 });
    expect(requests.map(({ path }) => path.split('/').at(-1))).toEqual(['initiate', 'complete']);
    expect(requests[1]?.body).toEqual({
      key: 'k',
      uploadId: 'u',
      postId: 'post_1',
      index: 0,
      parts: [1, 2, 3, 4, 5].map((partNumber) => ({ partNumber, etag: `e${partNumber}` })),
    });
  });

  test.each([
    [507, [2, 3, 4, 5]],
    [404, [1, 2, 3, 4, 5]],
  ])('does not retry a part that gets %i, and sends parts %j the next time', async (status, next) => {
    api(() => ({ mediaUrl: '/m' }));
    const rejection = { status, body: { success: false, error: { code: 'NO', message: 'No.' } } };
    const first = fakeUploads((sent) => (partNumbers([sent])[0] === 2 ? rejection : storePart(sent)));
    await expect(uploadSmart(large, fields)).rejects.toThrow('No.');
    const second = fakeUploads(storePart);
    await uploadSmart(large, fields);
    expect([partNumbers(first), partNumbers(second)]).toEqual([[1, 2], next]);
  });

  test.each([
    ['a gateway error', () => new Response('<h1>Bad Gateway</h1>', { status: 502 }), 'Kelumi could not save the upload.', 6, 0],
    ['a storage error', () => errorResponse(502, 'STORAGE', 'Storage is closed.'), 'Kelumi could not save the upload.', 6, 0],
    ['a lost connection', () => Promise.reject(new TypeError('Failed to fetch')), 'Failed to fetch', 6, 0],
    ['an ended session', () => errorResponse(401, 'UNAUTHORIZED', 'Please sign in.'), 'Please sign in.', 1, 0],
    ['a refusal', () => errorResponse(400, 'INVALID_UPLOAD_PARTS', 'Invalid parts.'), 'Invalid parts.', 1, 5],
  ])('whose completion fails with %s resends only the parts that it must', async (_name, complete, message, attempts, again) => {
    fakeUploads(storePart);
    const requests = api(complete);
    await expect(uploadSmart(large, fields)).rejects.toThrow(message);
    expect(requests.filter(({ path }) => path.endsWith('complete'))).toHaveLength(attempts);

    const sent = fakeUploads(storePart);
    api(() => ({ mediaUrl: '/m' }));
    await uploadSmart(large, fields);
    expect(sent).toHaveLength(again);
  });

  test('starts over for another account and after six days', async () => {
    fakeUploads(storePart);
    api(() => Promise.reject(new TypeError('Failed to fetch')));
    const { setToken } = await import('./apiRequest.ts');
    const isNew = async () => {
      const requests = api(() => Promise.reject(new TypeError('Failed to fetch')));
      await uploadSmart(large, fields).catch(() => undefined);
      return requests[0]?.path.endsWith('initiate');
    };
    expect([await isNew(), await isNew()]).toEqual([true, false]);
    vi.setSystemTime(Date.now() + 8641 * 60_000);
    expect(await isNew()).toBe(true);
    setToken('another');
    expect(await isNew()).toBe(true);
  });

  test.each([
    [{ index: 0 }, 'Invalid upload identity. Please reopen the Upload Wizard.'],
    [{ postId: 'post_1', index: 11 }, 'Invalid upload identity. Please reopen the Upload Wizard.'],
  ])('needs a post id and a valid index: %o', async (incomplete, message) => {
    await expect(uploadSmart(large, incomplete as never)).rejects.toThrow(message);
  });
});

test('an upload without progress gives up on a dead connection', async () => {
  fakeApi(() => ({}));
  const limit = vi.spyOn(AbortSignal, 'timeout');
  const { upload } = await import('./uploads.ts');
  for (const bytes of [1, 4002, 4 * MIB]) await upload('/api/messages/conversations/1/media', file(bytes), 'photo.jpg');
  expect(limit.mock.calls).toEqual([[60_000], [61_001], [600_000]]);
  limit.mockRestore();
});

const EXIF_FIELDS = `002a 00000008
  0002 0112 0003 00000001 0006 0000 8825 0004 00000001 00000026 00000000
  0001 0002 0005 00000003 00000038 00000000 00000006 00000001 0000001b 00000001 000005c4 00000064`;

/** EXIF data with a rotation and, in its last 42 bytes, a latitude. */
const exif = (byteOrder: 'II' | 'MM') => {
  const fields = EXIF_FIELDS.split(/\s+/).map((field) => Buffer.from(field, 'hex'));
  return Buffer.concat([Buffer.from(byteOrder), ...(byteOrder === 'II' ? fields.map((field) => field.reverse()) : fields)]);
};

const binary = (text: string) => Buffer.from(text, 'latin1');
const jpeg = (data: Buffer) => Buffer.concat([binary('\xff\xd8\xff\xe1\0\x58Exif\0\0'), data]);
const movie = (place: string) => Buffer.concat([Buffer.alloc(3 * MIB), binary(`\0\0\0\x1e\xa9xyz\0\x12\x15\xc7${place}`)]);
function png(data: Buffer): Buffer {
  const checksum = Buffer.alloc(4);
  checksum.writeUInt32BE(crc32(Buffer.concat([binary('eXIf'), data])));
  return Buffer.concat([binary('\x89PNG\r\n\x1a\n\0\0\0\x50eXIf'), data, checksum]);
}

test.each<[string, Buffer, Buffer]>([
  ['image/jpeg', jpeg(exif('II')), jpeg(exif('II').fill(0, 38))],
  // The pointer to the position is zero. Without its byte order, the photo would lose its rotation.
  ['image/jpeg', jpeg(exif('II').fill(0, 30)), jpeg(exif('II').fill(0, 30))],
  // The same for a latitude whose fractions should be there.
  ['image/jpeg', jpeg(exif('II').fill(0, 48, 52)), jpeg(exif('II').fill(0, 38, 52))],
  ['image/png', png(exif('MM')), png(exif('MM').fill(0, 38))],
  ['image/webp', binary('<exif:GPSLatitude>6,27.2N</exif:GPSLatitude>'), binary('<exif:GPSLatitude>      N</exif:GPSLatitude>')],
  ['video/quicktime', movie('+06.4541+003.3947/'), movie(' '.repeat(18))],
])('%s is uploaded without the place where it was taken', async (type, original, expected) => {
  const sent: File[] = [];
  fakeApi(({ body }) => sent.push((body as FormData).get('file') as File));
  const { upload } = await import('./uploads.ts');
  await upload('/api/posts/upload', new Blob([Uint8Array.from(original)], { type }), 'holiday.jpg');
  expect(sent).toMatchObject([{ name: 'holiday.jpg', type }]);
  expect(expected.equals(Buffer.from(await new Blob(sent).arrayBuffer()))).toBe(true);
});
