import type { IncomingMessage } from 'node:http';

/** How long a sender may pause, such as a phone in a tunnel. */
const MAX_PAUSE_MS = 60_000;
const MAX_BUFFERED_BYTES = 128 * 1024 * 1024;

/**
 * The memory of request bodies that are buffered whole. Once it is used up, the largest body that is still arriving is cut off, so
 * those who fill it cannot keep out the small requests of others, even from the same address.
 */
export class BodyMemory {
  readonly #limit: number;
  readonly #sizes = new Map<IncomingMessage, number>();
  #total = 0;

  constructor(limit = MAX_BUFFERED_BYTES) {
    this.#limit = limit;
  }

  /** Counts these bytes until the request is released. */
  hold(request: IncomingMessage, bytes: number): void {
    this.#sizes.set(request, (this.#sizes.get(request) ?? 0) + bytes);
    this.#total += bytes;
    if (this.#total <= this.#limit) return;
    const [largest] = [...this.#sizes].filter(([{ complete }]) => !complete).sort(([, a], [, b]) => b - a);
    if (!largest) return;
    largest[0].destroy();
    this.release(largest[0]);
  }

  release(request: IncomingMessage): void {
    this.#total -= this.#sizes.get(request) ?? 0;
    this.#sizes.delete(request);
  }
}

/**
 * A request's body as a web stream. A sender that stops midway is disconnected. `memory` counts the body, and is left out for
 * uploads, which the request handler streams to storage.
 */
export function readBody(request: IncomingMessage, memory?: BodyMemory) {
  const chunks = request.iterator({ destroyOnReturn: false });
  async function nextChunk(): Promise<IteratorResult<Uint8Array>> {
    const pause = setTimeout(() => request.destroy(), MAX_PAUSE_MS);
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
        memory?.hold(request, value.length);
        controller.enqueue(value);
      },
    },
    { highWaterMark: 0 },
  );
  return {
    stream,
    /** Frees the memory and discards the unread rest: many clients read the response only after sending everything. */
    async end(): Promise<void> {
      memory?.release(request);
      await chunks.return?.();
      request.resume();
    },
  };
}
