/*
 * Tests message attachments from upload to download through the API. An upload returns a plain
 * URL, a message attaches it, and reading the thread yields a link with a ticket that the download
 * route accepts without a session. The tests cover the limits of those links, who may attach a
 * file where, and which status wins when an upload breaks several rules. They share one app, so a
 * test that changes the environment has to put it back.
 */
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { createMessagingApp, type MessagingApp, png } from '../../testing/messages.ts';

describe('message media', () => {
  let app: MessagingApp;
  beforeAll(async () => {
    app = await createMessagingApp();
  });
  afterAll(() => app.close());

  /** The URL without its origin, as the test client expects it. */
  const pathOf = (link: string) => link.replace('http://app.test', '');
  // Returns both forms of the address: `mediaUrl` from the upload has no ticket, while
  // `sent.mediaUrl` is Ada's own ticketed link.
  const sendPicture = async () => {
    const { mediaUrl, mediaType } = (await app.upload(app.ada, png())).data;
    return { mediaUrl, sent: await app.send(app.ada, { mediaUrl, mediaType, type: 'image' }) };
  };

  test('is served, also in ranges, through a ticketed link per participant and never without a ticket', async () => {
    const { api, raw, ada, obi, conversationId, read } = app;
    const { mediaUrl, sent } = await sendPicture();
    expect(mediaUrl).toMatch(
      new RegExp(`^http://app.test/api/messages/media/users/${ada.id}/messages/${conversationId}/[0-9a-f]{32}\\.png$`),
    );
    // A picture sent without text gets 'Image' as its text.
    expect(sent).toMatchObject({ text: 'Image', mediaType: 'image' });
    const [{ media_url: link }] = await read(obi, '?limit=1');
    expect(link).toContain(`${mediaUrl}?ticket=`);

    const whole = await raw(`GET ${pathOf(link)}`);
    expect([whole.status, (await whole.arrayBuffer()).byteLength]).toEqual([200, 64]);
    expect(Object.fromEntries(whole.headers)).toMatchObject({
      'content-type': 'image/png',
      'cache-control': 'private, no-store, max-age=0',
      'x-content-type-options': 'nosniff',
    });
    // A suffix range: the last 3 of 64 bytes are 61 to 63.
    const part = await raw(`GET ${pathOf(sent.mediaUrl)}`, { headers: { Range: 'bytes=-3' } });
    expect([part.status, part.headers.get('Content-Range'), (await part.text()).length]).toEqual([206, 'bytes 61-63/64', 3]);
    // Byte 64 is one past the end, since the last one is 63.
    const outside = await raw(`GET ${pathOf(link)}`, { headers: { Range: 'bytes=64-' } });
    expect([outside.status, await outside.text(), outside.headers.get('Cache-Control')]).toEqual([416, '', 'private, no-store']);

    expect((await api(`GET ${pathOf(mediaUrl)}`, ada)).error?.message).toBe('Invalid or expired message media link.');
    // Tickets and session tokens are not interchangeable: a session token does not open the file,
    // and below, a ticket does not open the API.
    expect((await api(`GET ${pathOf(mediaUrl)}?ticket=${ada.token}`)).status).toBe(401);
    const ticket = new URL(link).searchParams.get('ticket') ?? '';
    expect((await api('GET /api/messages/unread-count', { token: ticket })).status).toBe(401);
    // The key is parsed before the ticket is read, so an unsupported extension gives 400, not 401.
    expect((await api(`GET ${pathOf(link).replace('.png', '.exe')}`)).status).toBe(400);
    expect((await api(`GET ${pathOf(mediaUrl.replace('/messages/media/', '/posts/media/'))}`)).status).toBe(404);
  });

  test('keeps the size that the file name of a picture ends in', async () => {
    const file = new File([png()], 'roof_1080x1920.png', { type: 'image/png' });
    expect((await app.upload(app.ada, file)).data.mediaUrl).toMatch(/\/[0-9a-f]{32}_1080x1920\.png$/);
  });

  test('stays available under an old host name or path, until its message is deleted', async () => {
    const { api, db, ada, obi, thread, read } = app;
    const { mediaUrl, sent } = await sendPicture();
    // Rows may hold URLs from an earlier host or path. The thread must still give out a link under
    // the current one, and the download must still find the row.
    for (const stored of [
      mediaUrl.replace('http://app.test', 'https://old.example'),
      mediaUrl.replace('http://app.test/api/messages/', 'http://old.example:3000/api/posts/'),
    ]) {
      await db.change('UPDATE direct_messages SET media_url = ? WHERE id = ?', stored, sent.id);
      const [{ media_url: link }] = await read(obi, '?limit=1');
      expect(link).toContain(`${mediaUrl}?ticket=`);
      expect((await api(`GET ${pathOf(link)}`)).status).toBe(200);
    }
    await api(`DELETE ${thread}/${sent.id}`, ada);
    // The ticket itself has not expired. The link fails because no undeleted message refers to the
    // file any more.
    expect((await api(`GET ${pathOf(sent.mediaUrl)}`)).error?.message).toBe('Message media not found.');

    // A link copied from the thread can be sent again. Its ticket is not stored.
    const again = await app.send(ada, { mediaUrl: sent.mediaUrl, mediaType: 'image' });
    expect((await api(`GET ${pathOf(again.mediaUrl)}`)).status).toBe(200);
    // One hour and one second later, which is past the ticket's lifetime.
    const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 3_601_000);
    expect((await api(`GET ${pathOf(again.mediaUrl)}`)).status).toBe(401);
    clock.mockRestore();
  });

  test('can be attached only by its uploader, in the conversation it was uploaded to', async () => {
    const { api, ada, obi, eve, thread } = app;
    const { mediaUrl } = await sendPicture();
    const attach = async (url: string, from = ada, to = thread) => (await api(`POST ${to}`, { ...from, body: { mediaUrl: url } })).status;
    const { data } = await api(`POST /api/messages/conversations/${eve.id}`, ada);
    expect(await attach('me.png')).toBe(400);
    expect(await attach(`${mediaUrl}?${'x'.repeat(5_000)}`)).toBe(400);
    // Being a participant is not enough, as Obi did not upload the file.
    expect(await attach(mediaUrl, obi)).toBe(403);
    expect(await attach(mediaUrl, ada, `/api/messages/conversations/${data.id}/messages`)).toBe(403);
    // A new message must use the app's own host, unlike the stored URLs in the test above.
    expect(await attach(mediaUrl.replace('app.test', 'evil.example'))).toBe(403);
    // The key has the right owner and conversation, but no such file exists.
    expect(await attach(mediaUrl.replace(/\w+\.png/, 'gone.png'))).toBe(404);
    expect(await attach(mediaUrl.replace('/messages/media/', '/posts/media/'))).toBe(201);
  });

  // Two rows fix the order of the checks: the oversized PNG declared as audio gets 415 because the
  // signature is compared before the size. The voice notes sit on either side of the limit: 'ID3'
  // is 3 bytes, so adding 25 MiB minus 2 is one byte too many, and 25 MiB minus 3 is exactly the
  // limit. The accepted one also shows that parameters after the type are ignored.
  test.each([
    ['a PNG declared as JPEG', png(64, 'image/jpeg'), {}, 415],
    ['an image declared as a video', png(), { mediaType: 'video' }, 415],
    ['an HTML file', png(64, 'text/html'), {}, 415],
    ['an empty file', new File([], 'me.png', { type: 'image/png' }), {}, 400],
    ['an oversized file of the wrong format', png(25 * 1024 * 1024 + 1, 'audio/mpeg'), {}, 415],
    ['a voice note above 25 MiB', new File(['ID3', new Uint8Array(25 * 1024 * 1024 - 2)], 'a.mp3', { type: 'audio/mpeg' }), {}, 413],
    [
      'a voice note of 25 MiB',
      new File(['ID3', new Uint8Array(25 * 1024 * 1024 - 3)], 'a.mp3', { type: 'audio/mpeg;codecs=mp3' }),
      {},
      201,
    ],
  ])('validates the upload of %s', async (_, file, fields, status) => {
    expect((await app.upload(app.ada, file, fields)).status).toBe(status);
  });

  test('rejects a body that is not a form, and any upload when storage is not configured', async () => {
    const { api, ada, conversationId, env } = app;
    const line = `POST /api/messages/conversations/${conversationId}/media`;
    expect((await api(line, { ...ada, body: { file: 1 } })).error?.message).toBe('Choose a valid media file.');
    const { MEDIA_BUCKET } = env;
    // The upload route looks for the bucket before it reads the form, so even this body, which is
    // not a form, gets the storage error.
    delete env.MEDIA_BUCKET;
    expect((await api(line, { ...ada, body: {} })).error?.code).toBe('MEDIA_STORAGE_UNAVAILABLE');
    env.MEDIA_BUCKET = MEDIA_BUCKET;
  });
});
