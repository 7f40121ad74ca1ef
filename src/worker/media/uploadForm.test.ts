/*
 * Tests `readUploadForm` against a real `FileBucket` in a temporary folder. Handwritten bodies,
 * cut into chunks by `chunked`, cover parsing and malformed input, and a `FormData` body covers
 * storing a large file. The tests share the folder and judge clean-up by counting its files, so
 * each must leave it as it found it.
 */
import { mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, describe, expect, test, vi } from 'vitest';
import { FileBucket } from '../../host/objectStore.ts';
import { HttpError } from '../router.ts';
import { UnreadableForm } from './formParts.ts';
import { readUploadForm, type StorageTarget } from './uploadForm.ts';

const MIB = 1024 * 1024;

describe('an upload form', () => {
  const folder = mkdtempSync(join(tmpdir(), 'kelumi-form-'));
  const bucket = new FileBucket(folder);
  afterAll(() => rmSync(folder, { recursive: true }));

  const target: StorageTarget = { key: 'users/ada/post_1/0-a.mp4', options: { httpMetadata: { contentType: 'video/mp4' } } };
  // Two separate limits: `maxBytes` caps the whole body and rejects with `tooLarge`, while
  // `limitOf` caps the file alone.
  const rules = { bucket, maxBytes: 8 * MIB, tooLarge: new HttpError(413, 'TOO_LARGE', 'Too large.'), limitOf: () => 7 * MIB };
  const filesIn = (...names: string[]) => names.flatMap((name) => readdirSync(join(folder, name))).length;
  // Includes the `incoming` directory, so a file left behind there is noticed as well.
  const objects = () => filesIn('objects', 'incoming');

  /** A request whose body arrives in chunks of the given size. */
  function chunked(body: string | Uint8Array, chunkSize: number, headers: Record<string, string> = {}): Request {
    const bytes = typeof body === 'string' ? new TextEncoder().encode(body) : body;
    let at = 0;
    const stream = new ReadableStream({
      pull(controller) {
        const next = bytes.slice(at, at + chunkSize);
        at += chunkSize;
        if (next.length > 0) controller.enqueue(next);
        else controller.close();
      },
    });
    // A request whose body is a stream must set `duplex` to `half`, or the constructor throws.
    const init = {
      method: 'POST',
      body: stream,
      duplex: 'half',
      headers: { 'Content-Type': 'multipart/form-data; boundary=xx', ...headers },
    };
    return new Request('http://app.test/', init);
  }

  test('is parsed from chunks of any size, with bytes that look like its boundaries', async () => {
    const body = [
      'preamble\r\n--xx\r\nContent-Disposition: form-data; name="file"; filename="a %22b%22; name=c.png"\r\nContent-Type: Image/PNG\r\n',
      '\r\n\r\n--x\r\n--x\r\r\n-\r\n--xx\r\n',
      'content-disposition: form-data; name="postId"\r\n\r\npost_ọ\r\n--xx\r\n',
      'Content-Disposition: form-data; name="postId"\r\n\r\nsecond\r\n--xx--\r\nepilogue',
    ].join('');
    // Size 1 splits every boundary, line break and multi-byte character across chunks, while
    // 10,000 delivers the whole body at once.
    for (const chunkSize of [1, 2, 3, 7, 10_000]) {
      await using form = await readUploadForm(chunked(body, chunkSize), rules);
      // The form repeats `postId`, and the first value is the one kept.
      expect([...form.fields]).toEqual([['postId', 'post_ọ']]);
      // The 14 bytes include the line break at the start of the content and the near-boundaries
      // `--x`, but not the line break before the real `--xx`.
      expect(form.file).toMatchObject({ name: 'a "b"; name=c.png', type: 'image/png', size: 14 });
      expect(new TextDecoder().decode(form.file?.head)).toBe('\r\n--x\r\n--x\r\r\n-');
    }
  });

  test.each([
    ['whole', false],
    ['in blocks (on the edge platform)', true],
  ])('a large file is stored %s and leaves no temporary object', async (_, blocks) => {
    // `storeStream.ts` only asks whether this global exists, so an empty class is enough to select
    // the multipart path.
    if (blocks) vi.stubGlobal('FixedLengthStream', class {});
    // 65,536 bytes is the most that `getRandomValues` fills in one call. A hundred copies make
    // 6,553,600 bytes: below the 7 MiB file limit, but above the 5 MiB block size, so the
    // multipart path needs two parts.
    const bytes = crypto.getRandomValues(new Uint8Array(65_536));
    const data = new FormData();
    data.set('file', new File(Array(100).fill(bytes), 'a.mp4', { type: 'video/mp4' }));
    data.set('postId', 'post_1');
    // A function, because the body of a request can be read only once.
    const request = () => new Request('http://app.test/', { method: 'POST', body: data });

    for (const targetOf of [undefined, () => target]) {
      const before = objects();
      // `await using` disposes of the form when this block ends. The object therefore still counts
      // inside the block, and must be gone right after it, since `store` was never called.
      {
        await using refused = await readUploadForm(request(), { ...rules, targetOf });
        expect([refused.fields.get('postId'), refused.file?.size, objects()]).toEqual(['post_1', 100 * 65_536, before + 1]);
      }
      expect(objects()).toBe(before);
      {
        await using form = await readUploadForm(request(), { ...rules, targetOf });
        await form.file?.store(target);
      }
      expect(objects()).toBe(before + 1);
      const stored = await bucket.get(target.key);
      expect(Buffer.from(await new Response(stored?.body).arrayBuffer()).equals(Buffer.concat(Array(100).fill(bytes)))).toBe(true);
      // Restores the count for the next round, and for the last test, which expects an empty
      // folder.
      await bucket.delete(target.key);
    }
    vi.unstubAllGlobals();
  });

  test('stores nothing from an oversized file, an oversized body or a malformed form', async () => {
    const head = '--xx\r\nContent-Disposition: form-data; name="file"; filename="a.mp4"\r\n\r\n';
    const whole = (size: number) => `${head}${'a'.repeat(size)}\r\n--xx--`;
    // Exceeding only the file limit does not reject: the form is returned with a size above the
    // limit, for the caller to refuse. It is not disposed of here, yet the final count must be 0.
    const above = await readUploadForm(chunked(whole(3 * MIB), 65_536), { ...rules, limitOf: () => 2 * MIB });
    expect(above.file?.size).toBeGreaterThan(2 * MIB);

    const endless = chunked(whole(9 * MIB), 65_536);
    await expect(readUploadForm(endless, rules)).rejects.toBe(rules.tooLarge);
    // The declared length alone must cause the refusal, before any of the body is read.
    const declared = chunked('', 1, { 'Content-Length': String(9 * MIB) });
    await expect(readUploadForm(declared, rules)).rejects.toBe(rules.tooLarge);
    expect(declared.bodyUsed).toBe(false);

    const manyFields = Array.from({ length: 60 }, (_, index) => `--xx\r\nContent-Disposition: form-data; name="${index}"\r\n\r\n\r\n`);
    const repeated = (parameters: string) => `${`--xx\r\nContent-Disposition: form-data; ${parameters}\r\n\r\n\r\n`.repeat(60)}--xx--`;
    // Sixty entries exceed the maximum of 50 even when they share a name, and 20,000 header bytes
    // exceed 16,384. Cutting four characters off the 3 MiB form breaks its closing boundary, so
    // the error comes only after the whole file has been read.
    for (const body of [
      repeated('name="a"'),
      repeated('name="a"; filename="a"'),
      '',
      'no form',
      `${manyFields.join('')}--xx--`,
      head,
      whole(3 * MIB).slice(0, -4),
      `--xx\r\n${'a'.repeat(20_000)}`,
      // A file name that is not UTF-8.
      Buffer.from(whole(3).replace('a.mp4', '\xe9.mp4'), 'latin1'),
    ]) {
      await expect(readUploadForm(chunked(body, 65_536), rules)).rejects.toThrow(UnreadableForm);
    }
    expect(objects()).toBe(0);
  });
});
