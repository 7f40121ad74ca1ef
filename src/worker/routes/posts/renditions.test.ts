/*
 * Uploads videos and renditions to a bucket in a temporary folder and checks what a published post
 * offers. Each file contains its own name as text, so reading a URL shows which upload it serves.
 * One rendition arrives before publishing and two after it: the post must end up listing all
 * three, while its `?quality=480` URLs must keep returning what they returned right after
 * publishing.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test, vi } from 'vitest';
import { FileBucket } from '../../../host/objectStore.ts';
import { createTestApp } from '../../testing/api.ts';

const folder = mkdtempSync(join(tmpdir(), 'kelumi-renditions-'));
const { api, raw, person } = createTestApp({ MEDIA_BUCKET: new FileBucket(folder) });
vi.spyOn(console, 'info').mockImplementation(() => {});
afterAll(() => {
  vi.restoreAllMocks();
  rmSync(folder, { recursive: true });
});

/** The text at a media URL. */
const read = async (url: string) => (await raw(`GET ${url.replace(/^https?:\/\/[^/]+/, '')}`)).text();

test('a post lists the 480p renditions of its videos to its first reader too, and no URL ever changes its bytes after publishing', async () => {
  const { token } = await person('ada');
  const id = 'reel_1';
  async function upload(name: string, index: number): Promise<string> {
    const body = new FormData();
    for (const [field, value] of Object.entries({ postId: id, index: String(index) })) body.set(field, value);
    body.set('file', new File([name], name, { type: 'video/mp4' }));
    return (await api('POST /api/posts/upload', { token, body })).data.mediaUrl;
  }
  // Sends the file as a single part. The key and upload id from the first step are needed by the
  // other two, and the last step needs the result of the part.
  async function uploadInParts(filename: string, index: number): Promise<void> {
    const send = async (step: string, body: object | string) =>
      (await api(`POST /api/posts/upload/multipart/${step}`, { token, body })).data;
    const { key, uploadId } = await send('initiate', { postId: id, index, filename, contentType: 'video/mp4', size: filename.length });
    const upload = { key, uploadId, postId: id };
    const part = await send(`part?${new URLSearchParams({ ...upload, partNumber: '1' })}`, filename);
    await send('complete', { ...upload, index, parts: [part] });
  }
  /** What the post's record and its reel's offer in place of each video. */
  async function renditions(): Promise<(string | undefined)[]> {
    const { post } = (await api(`GET /api/posts/${id}`)).data;
    const [reel] = (await api('GET /api/reels')).data.reels;
    expect(reel.renditions).toEqual(post.renditions);
    // Gives undefined for a video without a rendition, and otherwise the text behind the URL.
    return Promise.all([0, 1, 2].map((index) => post.renditions?.[index] && read(post.renditions[index])));
  }

  const mediaUrls = [await upload('a.mov', 0), await upload('b.mp4', 1), await upload('c.mp4', 2)];
  // Uploaded while the post does not exist yet, so it keeps the key that `?quality=480` finds.
  await upload('a-480.mp4', 0);
  await api('POST /api/posts', { token, body: { id, mediaUrls } });
  const atLowQuality = () => Promise.all(mediaUrls.map((url) => read(`${url}?quality=480`)));
  const published = await atLowQuality();
  // Videos 1 and 2 have no rendition yet, so their low-quality URLs serve the full video.
  expect(published).toEqual(['a-480.mp4', 'b.mp4', 'c.mp4']);

  expect(await renditions()).toEqual(['a-480.mp4', undefined, undefined]);
  // Covers both ways to upload, at the same time. If one update of the post's row replaced the
  // other instead of merging with it, an entry would be missing below.
  await Promise.all([upload('b-480.mp4', 1), uploadInParts('c-480.mp4', 2)]);
  expect(await renditions()).toEqual(['a-480.mp4', 'b-480.mp4', 'c-480.mp4']);
  expect(await atLowQuality()).toEqual(published);
});
