import { randomUUID } from 'node:crypto';
import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { WebSocket, WebSocketServer } from 'ws';
import type { Room, RoomNamespace } from '../server/bindings.ts';

const PING_INTERVAL_MS = 30_000;
/** A socket that leaves this much unread is cut off: its client reloads what it missed. */
const MAX_UNREAD_BYTES = 1024 * 1024;
/** Names the upgrade that an answer stands for. Only the host sees it. */
const UPGRADE_HEADER = 'X-Room-Upgrade';

/** Realtime rooms within this process. A room is there while somebody is in it. */
export class LocalRooms implements RoomNamespace {
  readonly #server = new WebSocketServer({ noServer: true, maxPayload: 16 * 1024 });
  readonly #members = new Map<string, Set<WebSocket>>();
  readonly #accepted = new Map<string, string>();
  readonly #answering = new WeakSet<WebSocket>();
  readonly #pings = setInterval(() => this.ping(), PING_INTERVAL_MS).unref();

  idFromName(name: string): string {
    return name;
  }

  get(id: unknown): Room {
    const name = String(id);
    return {
      fetch: async (request) => {
        const { pathname } = new URL(request.url);
        if (request.method === 'POST' && pathname === '/publish') {
          this.#publish(name, await request.text());
          return new Response(null, { status: 204 });
        }
        if (request.method === 'GET' && pathname === '/connect') {
          // A response object cannot say 101 here: the host completes the upgrade that this one names.
          const upgrade = randomUUID();
          this.#accepted.set(upgrade, name);
          return new Response(null, { headers: { [UPGRADE_HEADER]: upgrade } });
        }
        return new Response(null, { status: 404 });
      },
    };
  }

  /** The room that an answer of the API opens to its caller, once; undefined for every other answer. */
  takeUpgrade(response: Response): string | undefined {
    const upgrade = response.headers.get(UPGRADE_HEADER) ?? '';
    const name = this.#accepted.get(upgrade);
    this.#accepted.delete(upgrade);
    return name;
  }

  /** Completes the upgrade and keeps the socket in the room until it closes. */
  join(name: string, request: IncomingMessage, socket: Duplex, head: Buffer): void {
    this.#server.handleUpgrade(request, socket, head, (client) => {
      const members = this.#members.get(name) ?? new Set();
      this.#members.set(name, members.add(client));
      this.#answering.add(client);
      client.on('pong', () => this.#answering.add(client));
      client.on('error', () => client.terminate());
      client.on('close', () => {
        members.delete(client);
        if (members.size === 0 && this.#members.get(name) === members) this.#members.delete(name);
      });
      client.send(JSON.stringify({ type: 'connection:ready', conversationId: name, emittedAt: Date.now() }));
    });
  }

  /** Pings every socket; one that has not answered since the last time is gone. */
  ping(): void {
    for (const client of this.#clients()) {
      if (!this.#answering.delete(client)) client.terminate();
      else client.ping();
    }
  }

  close(): void {
    clearInterval(this.#pings);
    for (const client of this.#clients()) client.close(1001);
  }

  #publish(name: string, event: string): void {
    for (const client of this.#members.get(name) ?? []) {
      if (client.bufferedAmount > MAX_UNREAD_BYTES) client.terminate();
      else if (client.readyState === WebSocket.OPEN) client.send(event);
    }
  }

  #clients(): WebSocket[] {
    return [...this.#members.values()].flatMap((members) => [...members]);
  }
}
