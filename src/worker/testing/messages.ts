/*
 * Extends the basic test app with file storage in a temporary folder and a conversation that is
 * ready to use. Its helpers send, read and upload as a given person through the real API. A test
 * has to call `close` at the end to delete the folder.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { FileBucket } from '../../host/objectStore.ts';
import type { RoomNamespace } from '../../server/bindings.ts';
import type { WorkerEnv } from '../env.ts';
import { createTestApp, type TestPerson } from './api.ts';

/** A test app with media storage and a conversation between Ada and Obi. Eve is not a participant. */
export async function createMessagingApp(settings: WorkerEnv = {}) {
  const folder = mkdtempSync(join(tmpdir(), 'kelumi-messages-'));
  const bucket = new FileBucket(folder);
  // Tests can replace the bucket through `settings`, but the returned `bucket` is still the one
  // made here.
  const app = createTestApp({ MEDIA_BUCKET: bucket, ...settings });
  const { api, person } = app;
  const [ada, obi, eve] = [await person('ada'), await person('obi'), await person('eve')];
  const { data } = await api(`POST /api/messages/conversations/${obi.id}`, ada);
  const thread = `/api/messages/conversations/${data.id}/messages`;

  // A string is short for a text message: "hi" is sent as `{ text: "hi" }`. The status and error
  // are dropped, so a test of a refusal should call `api` itself.
  const send = async (from: TestPerson, body: Record<string, unknown> | string) =>
    (await api(`POST ${thread}`, { ...from, body: typeof body === 'string' ? { text: body } : body })).data;
  const read = async (reader: TestPerson, query = '') => (await api(`GET ${thread}${query}`, reader)).data;
  // Unlike `send`, this returns the whole response, so tests can check why a file was refused.
  const upload = (from: TestPerson, file: File, fields: Record<string, string> = {}) => {
    const form = new FormData();
    form.set('file', file);
    for (const [name, value] of Object.entries(fields)) form.set(name, value);
    return api(`POST /api/messages/conversations/${data.id}/media`, { token: from.token, body: form });
  };
  const close = () => rmSync(folder, { recursive: true });
  return { ...app, ada, obi, eve, conversationId: data.id as string, thread, send, read, upload, bucket, close };
}

export type MessagingApp = Awaited<ReturnType<typeof createMessagingApp>>;

/** Fake rooms that record each published event as "<room> <type>". */
export function recordingRooms(): RoomNamespace & { published: string[] } {
  const published: string[] = [];
  return {
    published,
    // The name serves as the room's id, so the recorded entries start with a readable name.
    idFromName: (name) => name,
    get: (room) => ({
      async fetch(request) {
        published.push(`${room} ${(await request.json()).type}`);
        return new Response();
      },
    }),
  };
}

/**
 * The 8-byte PNG signature followed by zeros: a size of 64 adds 56 of them. A size below 8 throws,
 * and `type` may contradict the contents on purpose.
 */
export const png = (size = 64, type = 'image/png'): File =>
  new File([new Uint8Array([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]), new Uint8Array(size - 8)], 'me.png', { type });
