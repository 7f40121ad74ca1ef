import type { IncomingMessage } from 'node:http';
import { RejectedBody } from '../worker/requestBody.ts';

/** How long a sender may pause. An upload takes no memory while it waits for a phone to find its network again. */
const MAX_PAUSE_MS = { buffered: 15_000, upload: 60_000 };
const MAX_BUFFERED_BYTES = 128 * 1024 * 1024;

/**
 * The memory of all request bodies that are buffered whole. Once it is used up, only clients that hold more than an equal share
 * are refused, so one of them cannot take it from the others.
 */
export class BodyMemory {
  readonly #limit: number;
  readonly #held = new Map<string, number>();
  #total = 0;

  constructor(limit = MAX_BUFFERED_BYTES) {
    this.#limit = limit;
  }

  /** Counts these bytes until they are released. Throws a 503 if they are too many. */
  hold(client: string, bytes: number): void {
    const held = (this.#held.get(client) ?? 0) + bytes;
    this.#held.set(client, held);
    this.#total += bytes;
    if (this.#total > this.#limit && held > this.#limit / this.#held.size) throw new RejectedBody(503);
  }

  release(client: string, bytes: number): void {
    const held = (this.#held.get(client) ?? 0) - bytes;
    if (held > 0) this.#held.set(client, held);
    else this.#held.delete(client);
    this.#total -= bytes;
  }
}

interface BodyOptions {
  client: string;
  /** Counts the body, which the request handler buffers. Left out for uploads, which it streams to storage. */
  memory?: BodyMemory;
}

/** A request's body as a web stream. A sender that stops midway is disconnected. */
export function readBody(request: IncomingMessage, { client, memory }: BodyOptions) {
  const chunks = request.iterator({ destroyOnReturn: false });
  let size = 0;
  async function nextChunk(): Promise<IteratorResult<Uint8Array>> {
    const pause = setTimeout(() => request.destroy(), memory ? MAX_PAUSE_MS.buffered : MAX_PAUSE_MS.upload);
    try {
      return await chunks.next();
    } finally {
      clearTimeout(pause);
    }
  }
  const stream = new ReadableStream<Uint8Array>(
    {
      async pull(controller) {
        const { done, value } = await nextChunk();
        if (done) return controller.close();
        size += value.length;
        memory?.hold(client, value.length);
        controller.enqueue(value);
      },
    },
    { highWaterMark: 0 },
  );
  return {
    stream,
    /** Frees the memory and discards the unread rest: many clients read the response only after sending everything. */
    async end(): Promise<void> {
      memory?.release(client, size);
      size = 0;
      await chunks.return?.();
      request.resume();
    },
  };
}
