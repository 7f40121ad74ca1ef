/*
 * Covers media naming, single uploads and comment uploads, with one app and one file-backed bucket
 * for all tests. Requests go through the API, and successful uploads are often fetched again as a
 * guest to see which content type is served. Users and plan grants stay in the database between
 * tests, so the tests that depend on a plan set it themselves. Rejections are compared by status
 * together with code or message, which also pins the order of the checks.
 */
import { mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { FileBucket } from '../../../host/objectStore.ts';
import { createTestApp, type TestPerson } from '../../testing/api.ts';
import { extensionFor, mediaKey, sanitizeFileName } from './uploadNames.ts';

const folder = mkdtempSync(join(tmpdir(), 'kelumi-uploads-'));
const bucket = new FileBucket(folder);
const { api, raw, person, db } = createTestApp({ MEDIA_BUCKET: bucket });
let ada: TestPerson;

beforeAll(async () => {
  vi.spyOn(console, 'info').mockImplementation(() => {});
  vi.spyOn(console, 'error').mockImplementation(() => {});
  ada = await person('ada');
  // The comment tests need one post that accepts comments and one that is deleted. Both rows reuse
  // the single bound author id.
  await db.change(
    `INSERT INTO posts (id, author_id, status, created_at, updated_at) VALUES ('post_open', ?1, 'published', 1, 1), ('post_gone', ?1, 'deleted', 1, 1)`,
    ada.id,
  );
});
afterAll(() => {
  vi.restoreAllMocks();
  rmSync(folder, { recursive: true });
});

type Content = number | string;

/**
 * A number as content means that many zero bytes, which makes files of an exact size. Without a
 * name there is no file at all. The file is set before the fields, so the server meets it before
 * it knows the post id.
 */
function form(fields: Record<string, string>, name?: string, type = '', content: Content = 'bytes'): FormData {
  const data = new FormData();
  const bytes = typeof content === 'number' ? new Uint8Array(content) : content;
  if (name !== undefined) data.set('file', new File([bytes], name, { type }));
  for (const [field, value] of Object.entries(fields)) data.set(field, value);
  return data;
}

/** Fetches a media URL as a guest. */
async function open(mediaUrl: string) {
  // Only the path is requested and no token is given, so a 200 shows that the media is public.
  const response = await raw(`GET ${new URL(mediaUrl).pathname}`);
  return { status: response.status, type: response.headers.get('Content-Type'), text: await response.text() };
}

/**
 * The grant expires a minute from now. A start of 0 is long past, while a later one makes a plan
 * that has not begun.
 */
async function grant(who: TestPerson, table: string, product: string, plan: string, startsAt = 0): Promise<void> {
  await db.change(
    `INSERT OR REPLACE INTO ${table} (user_id, product_type, plan_id, status, starts_at, expires_at, updated_at) VALUES (?, ?, ?, 'active', ?, ?, 0)`,
    who.id,
    product,
    plan,
    startsAt,
    Date.now() + 60_000,
  );
}

describe('names of stored media', () => {
  // In "trip...mp4" the extension is cut off first, which leaves "trip.." and then "trip__". The
  // long name has 304 characters; its last 80 are kept, so 76 letters remain before ".mp4". A name
  // without usable letters becomes "media", also in front of "-480".
  test.each([
    ['Ọjọ Ibi!.PNG', 'image/png', '0-j-ibi-.png'],
    ['../../etc/пароль', 'video/quicktime', '0-_.-_.mov'],
    ['trip...mp4', 'video/mp4', '0-trip__.mp4'],
    ['trip..-480.mp4', 'video/mp4', '0-trip__-480.mp4'],
    ['ፊልም.mp4', 'video/mp4', '0-media.mp4'],
    ['ፊልም-480.mp4', 'video/mp4', '0-media-480.mp4'],
    ['...', 'image/x-odd', '0-___.bin'],
    [`${'a'.repeat(300)}.mp4`, 'video/mp4', `0-${'a'.repeat(76)}.mp4`],
  ])('%s of type "%s" is stored as %s', (name, type, stored) => {
    const key = mediaKey('usr_1', 'post_1', 0, name, { name, type });
    expect(key).toBe(`users/usr_1/post_1/${stored}`);
    expect(key).not.toContain('..');
  });

  test('unusable names and extensions fall back to defaults', () => {
    // The ending "toolongending" has 13 characters, over the 8 allowed for an extension, and an
    // empty type offers no other, so "bin" is left.
    expect([
      sanitizeFileName('???'),
      extensionFor({ name: 'clip', type: 'video/x-any' }),
      extensionFor({ name: 'a.toolongending', type: '' }),
    ]).toEqual(['media', 'mp4', 'bin']);
  });
});

describe('a single upload', () => {
  const upload = (data: FormData | Blob | string, who = ada) => api('POST /api/posts/upload', { token: who.token, body: data });
  // The spaces around the post id must be trimmed, or the key expected below would not match.
  const target = { postId: ' post_1 ' };

  test('is stored under its author and post, and is public', async () => {
    const { status, data } = await upload(form({ ...target, index: '10' }, 'Sunset.JPG', 'image/jpeg', 'sunset'));
    const key = `users/${ada.id}/post_1/10-sunset.jpg`;
    expect([status, data]).toEqual([200, { key, mediaUrl: `http://app.test/api/posts/media/${key}`, mediaType: 'image', index: 10 }]);
    expect(await open(data.mediaUrl)).toEqual({ status: 200, type: 'image/jpeg', text: 'sunset' });
  });

  // The served type is not simply the declared one. A .png declared as text/html is served as
  // image/png, and an SVG is accepted as an image but served as plain bytes. Parameters such as
  // codecs are kept for WebM.
  test.each([
    ['x.png', 'text/html', 'image/png'],
    ['x.png', 'image/png;,text/html', 'image/png'],
    ['x.svg', 'image/svg+xml', 'application/octet-stream'],
    ['x.heic', 'application/octet-stream', 'image/heic'],
    ['x.MOV', 'application/octet-stream', 'video/quicktime'],
    ['x.page', 'video/webm;codecs=vp9,opus', 'video/webm;codecs=vp9,opus'],
    ['x.rmvb', 'application/octet-stream', 'application/octet-stream'],
  ])('%s declared as %s is served as %s', async (name, declared, served) => {
    const { data } = await upload(form(target, name, declared));
    expect((await open(data.mediaUrl)).type).toBe(served);
  });

  test('is validated in a fixed order, and stores nothing when rejected', async () => {
    // Listed before the bad requests, so that the comparison at the end would reveal any object
    // left behind by them.
    const before = readdirSync(join(folder, 'objects'));
    // Several cases break two rules at once to show which is checked first. Index 11 with a text
    // file reports the identity, and a profile post with a text file reports the missing plan. The
    // 2,000,000-byte text file gets 415 rather than 413, although the limit for its kind is 0.
    const cases: [FormData | Blob | string, number, string][] = [
      [new Blob(['--x\r\ntruncated'], { type: 'multipart/form-data; boundary=x' }), 400, 'INVALID_UPLOAD'],
      ['no form', 400, 'INVALID_UPLOAD'],
      [form(target), 400, 'MEDIA_REQUIRED'],
      [form({ ...target, file: 'a text' }), 400, 'MEDIA_REQUIRED'],
      [form({}, 'a.png', 'image/png'), 400, 'INVALID_UPLOAD_ID'],
      [form({ postId: 'post_../x' }, 'a.png', 'image/png'), 400, 'INVALID_UPLOAD_ID'],
      [form({ ...target, index: '1.5' }, 'a.png', 'image/png'), 400, 'INVALID_UPLOAD_ID'],
      [form({ ...target, index: '11' }, 'a.txt', 'text/plain'), 400, 'INVALID_UPLOAD_ID'],
      [form({ postId: `post_${'x'.repeat(500)}` }, 'a.png', 'image/png'), 400, 'INVALID_UPLOAD_ID'],
      [form({ postId: 'post_profile_1' }, 'a.txt', 'text/plain'), 403, 'PREMIUM_PROFILE_ENTITLEMENT_REQUIRED'],
      [form(target, 'a.txt', 'text/plain', 2_000_000), 415, 'UNSUPPORTED_MEDIA_TYPE'],
      [form(target, 'a.png', 'image/png', 0), 413, 'MEDIA_TOO_LARGE'],
      [form(target, 'a.png', 'image/png', 50 * 1024 * 1024 + 1), 413, 'MEDIA_TOO_LARGE'],
    ];
    for (const [data, status, code] of cases) {
      const response = await upload(data);
      expect([response.status, response.error?.code]).toEqual([status, code]);
    }
    // An empty file gets the same message as one that is too large.
    expect((await upload(form(target, 'a.png', 'image/png', 0))).error?.message).toBe('Media exceeds the 50MB image limit.');
    expect((await api('POST /api/posts/upload')).status).toBe(401);
    expect(readdirSync(join(folder, 'objects'))).toEqual(before);
  });

  test('of profile media needs a paid or test creator plan, as does a multipart upload', async () => {
    const [obi, eve] = [await person('obi'), await person('eve')];
    const initiate = (who: TestPerson) =>
      api('POST /api/posts/upload/multipart/initiate', {
        token: who.token,
        body: { postId: 'post_profile_1', index: 0, filename: 'a.mp4', contentType: 'video/mp4', size: 9 },
      });
    expect((await initiate(obi)).error?.code).toBe('PREMIUM_PROFILE_ENTITLEMENT_REQUIRED');
    // This subscription starts 30 seconds from now, and the profile uploads below are still
    // expected to succeed.
    await grant(obi, 'kelumi_product_subscriptions', 'creator_tools', 'creator_badge', Date.now() + 30_000);
    await grant(eve, 'kelumi_test_entitlements', 'creator_tools', 'creator_pro');
    for (const who of [obi, eve]) {
      expect((await upload(form({ postId: 'post_profile_1' }, 'a.png', 'image/png'), who)).status).toBe(200);
      expect((await initiate(who)).status).toBe(200);
    }
  });
});

describe('an upload for a comment', () => {
  const send = (kind: string, data: FormData, who = ada) => api(`POST /api/posts/comment-${kind}/upload`, { token: who.token, body: data });
  const target = { postId: 'post_open' };

  // The columns are name, declared type, media type, key extension and served type. The first two
  // keys end in "bin", yet they are served with their image type, so the extension does not decide
  // it.
  test.each([
    ['comment-media', 'image/gif', 'gif', 'bin', 'image/gif'],
    ['face.jfif', 'image/jpeg', 'image', 'bin', 'image/jpeg'],
    ['a.heif', 'application/octet-stream', 'image', 'heif', 'image/heic'],
    ['CLIP.MP4', '', 'video', 'mp4', 'video/mp4'],
    ['clip.3gp', 'video/3gpp', 'video', '3gp', 'video/3gpp'],
  ])('%s of type "%s" is a %s ending in %s', async (name, type, mediaType, extension, served) => {
    const { status, data } = await send('media', form(target, name, type));
    expect([status, data.mediaType]).toEqual([201, mediaType]);
    // The key has 32 hex digits in place of a name, and a fixed folder instead of the post id.
    expect(data.key).toMatch(new RegExp(`^users/${ada.id}/comment-media/[0-9a-f]{32}\\.${extension}$`));
    expect((await open(data.mediaUrl)).type).toBe(served);
  });

  test('accepts voice notes only with a plan that includes them', async () => {
    // A function, so that each request gets a new form.
    const note = () => form(target, 'note', 'audio/ogg; codecs=opus');
    await grant(ada, 'kelumi_product_subscriptions', 'creator_tools', 'creator_badge');
    // A video is sent on purpose: the answer names the missing plan, so the plan is checked before
    // the file type. The same file is refused for its type at the end, once the plan is there.
    expect((await send('audio', form(target, 'a.mp4', 'video/mp4'))).error?.code).toBe('COMMENT_CREATOR_PRO_REQUIRED');
    // This plan has not started yet, and the voice note is still refused with 403.
    await grant(ada, 'kelumi_product_subscriptions', 'comment_creator', 'comment_creator_pro', Date.now() + 30_000);
    expect((await send('audio', note())).status).toBe(403);
    await grant(ada, 'kelumi_test_entitlements', 'creator_tools', 'creator_elite');
    const { status, data } = await send('audio', note());
    // The file name has no extension, so ".ogg" must come from the declared type.
    expect([status, data.mediaType, data.key.slice(-4)]).toEqual([201, 'audio', '.ogg']);
    expect((await open(data.mediaUrl)).type).toBe('audio/ogg; codecs=opus');
    expect((await send('audio', form(target, 'a.mp4', 'video/mp4'))).error?.code).toBe('UNSUPPORTED_MEDIA_TYPE');
  });

  // The SVG case keeps a .png name, so the declared type is what gets it refused. The empty voice
  // note gets the message for one that is too long, and 61 MiB is just over the video limit.
  test.each<[string, FormData, number, string]>([
    ['media', form(target), 400, 'No comment attachment was provided.'],
    ['audio', form(target), 400, 'No voice recording was provided.'],
    ['media', form({ postId: 'x'.repeat(181) }, 'a.png', 'image/png'), 400, 'Invalid post identity.'],
    ['media', form({ postId: 'post_gone' }, 'a.png', 'image/png'), 404, 'This post is not available for comments.'],
    ['audio', form({ postId: 'post_gone' }, 'a', 'audio/aac'), 404, 'This post is not available for voice comments.'],
    ['media', form(target, 'a.png', 'image/svg+xml'), 415, 'Comments support images, GIFs and videos only.'],
    ['media', form(target, 'a.png', 'image/png', 25 * 1024 * 1024 + 1), 413, 'Comment images and GIFs are limited to 25 MB.'],
    ['media', form(target, 'a.mp4', 'video/mp4', 61 * 1024 * 1024), 413, 'Comment videos are limited to 60 MB.'],
    ['audio', form(target, 'a', 'audio/aac', 0), 413, 'Voice notes are limited to 12 MB.'],
  ])('a bad %s upload is rejected (%#)', async (kind, data, status, message) => {
    // With this plan in place, a voice note can't be refused for a missing plan, and no case
    // depends on the test above having run.
    await grant(ada, 'kelumi_test_entitlements', 'creator_tools', 'creator_elite');
    const response = await send(kind, data);
    expect([response.status, response.error?.message]).toEqual([status, message]);
  });
});
