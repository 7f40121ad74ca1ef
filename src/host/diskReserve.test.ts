/*
 * Runs uploads against a pretended amount of free disk space. The media folder is real, but the
 * free space comes from a mocked `statfs`, so a test crosses the reserve by changing one number.
 * One test goes through the API and prepares all it needs while there is room; the other writes to
 * the bucket directly and lowers the space between two chunks.
 */
import { mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { statfs } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeEach, expect, test, vi } from 'vitest';
import { createTestApp } from '../worker/testing/api.ts';
import { insertPost } from '../worker/testing/posts.ts';
import { FileBucket } from './objectStore.ts';

// Vitest hoists this above the imports, so the bucket gets the mock too. The other file functions
// stay real.
vi.mock('node:fs/promises', async (original) => ({ ...(await original<object>()), statfs: vi.fn() }));

const MIB = 1024 * 1024;
const folder = mkdtempSync(join(tmpdir(), 'kelumi-reserve-'));
/**
 * The second argument is the reserve in bytes. 100 MiB free still accepts uploads and 99 MiB does
 * not, so space equal to the reserve is enough.
 */
const bucket = new FileBucket(folder, 100 * MIB);
afterAll(() => rmSync(folder, { recursive: true }));

const diskWith = (freeMib: number) => ({ bavail: freeMib, bsize: MIB }) as Awaited<ReturnType<typeof statfs>>;
// Both tests end with 99 MiB free, so the space is restored before each.
beforeEach(() => void vi.mocked(statfs).mockResolvedValue(diskWith(100)));

test('below the reserve, uploads get 507 and stored media are still served', async () => {
  const { api, person, db } = createTestApp({ MEDIA_BUCKET: bucket });
  const [ada, obi] = [await person('ada'), await person('obi')];
  const post = (path: string, body?: unknown) => api(`POST /api${path}`, { token: ada.token, body });
  const postId = await insertPost(db, ada.id);
  const { id: conversationId } = (await post(`/messages/conversations/${obi.id}`)).data;
  const form = new FormData();
  form.set('file', new File(['GIF89a'], 'a.gif', { type: 'image/gif' }));
  form.set('postId', postId);
  const start = { postId, index: 0, filename: 'a.mp4', contentType: 'video/mp4', size: 1 };
  // Started while there is room, so that the part request below names an existing upload and can
  // fail only for lack of space.
  const { key, uploadId } = (await post('/posts/upload/multipart/initiate', start)).data;
  const stored = (await post('/posts/upload', form)).data;

  vi.mocked(statfs).mockResolvedValue(diskWith(99));
  for (const [path, body] of [
    ['/posts/upload', form],
    ['/posts/comment-media/upload', form],
    [`/messages/conversations/${conversationId}/media`, form],
    ['/posts/upload/multipart/initiate', start],
    [`/posts/upload/multipart/part?${new URLSearchParams({ key, uploadId, postId, partNumber: '1' })}`, 'x'],
  ] as const) {
    expect(await post(path, body), path).toMatchObject({ status: 507, error: { code: 'INSUFFICIENT_STORAGE' } });
  }
  expect((await api(`GET /api/posts/media/${stored.key}`)).data).toBe('GIF89a');
});

test('an upload that reaches the reserve midway is stopped and removed', async () => {
  async function* video() {
    yield new Uint8Array(2 * MIB);
    // A generator goes on only when its next chunk is requested. The space therefore drops after
    // the upload was admitted, and a single check at its start would miss it.
    vi.mocked(statfs).mockResolvedValue(diskWith(99));
    yield new Uint8Array(2 * MIB);
  }
  await expect(bucket.put('users/ada/long.mp4', new Response(video() as unknown as BodyInit).body ?? '')).rejects.toMatchObject({
    status: 507,
  });
  // Neither a readable object nor a partial file may remain, or refused uploads would use up the
  // reserve.
  expect([await bucket.head('users/ada/long.mp4'), readdirSync(join(folder, 'incoming'))]).toEqual([null, []]);
});
