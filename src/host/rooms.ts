import { randomUUID } from 'node:crypto';
import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { WebSocket, WebSocketServer } from 'ws';
import type { Room, RoomNamespace } from '../server/bindings.ts';
import { HEARTBEAT } from '../shared/wire/messages.ts';
import { handleRoomRequest, type ListLiveSessions, readyFrame, SESSION_ENDED } from '../worker/roomProtocol.ts';

const PING_INTERVAL_MS = 30_000;
/** A socket with this much unsent data is disconnected. Its client reconnects and reloads what it missed. */
const MAX_BUFFERED_BYTES = 1024 * 1024;
/** Marks a response as an accepted upgrade. It never leaves the host. */
const UPGRADE_HEADER = 'X-Room-Upgrade';

/** Where an accepted upgrade goes, and whose it is. */
interface Seat {
  room: string;
  sessionId: string;
}

/** In-process realtime rooms. A room exists while it has at least one socket. */
export class LocalRooms implements RoomNamespace {
  readonly #server = new WebSocketServer({ noServer: true, maxPayload: 16 * 1024 });
  readonly #listLiveSessions: ListLiveSessions;
  /** The sockets of each room, with their session's id. */
  readonly #members = new Map<string, Map<WebSocket, string>>();
  readonly #accepted = new Map<string, Seat>();
  readonly #alive = new WeakSet<WebSocket>();
  readonly #pings = setInterval(() => this.ping(), PING_INTERVAL_MS).unref();

  constructor(listLiveSessions: ListLiveSessions) {
    this.#listLiveSessions = listLiveSessions;
  }

  idFromName(name: string): string {
    return name;
  }

  get(id: unknown): Room {
    const name = String(id);
    return {
      fetch: (request) =>
        handleRoomRequest(
          request,
          {
            sessions: () => [...(this.#members.get(name)?.values() ?? [])],
            disconnect: (sessionId) => {
              for (const [client, owner] of this.#members.get(name) ?? []) if (owner === sessionId) client.close(SESSION_ENDED);
            },
            broadcast: (frame) => this.#publish(name, frame),
            accept: (_, sessionId) => {
              // Node's Response cannot have status 101, so it carries a token with which the host completes the upgrade.
              const upgrade = randomUUID();
              this.#accepted.set(upgrade, { room: name, sessionId });
              return new Response(null, { headers: { [UPGRADE_HEADER]: upgrade } });
            },
          },
          this.#listLiveSessions,
        ),
    };
  }

  /** Redeems the upgrade token in an API response for its seat, once. Returns undefined for any other response. */
  takeUpgrade(response: Response): Seat | undefined {
    const upgrade = response.headers.get(UPGRADE_HEADER) ?? '';
    const seat = this.#accepted.get(upgrade);
    this.#accepted.delete(upgrade);
    return seat;
  }

  /** Completes the upgrade and keeps the socket in the room until it closes. */
  join({ room, sessionId }: Seat, request: IncomingMessage, socket: Duplex, head: Buffer): void {
    this.#server.handleUpgrade(request, socket, head, (client) => {
      const members = this.#members.get(room) ?? new Map();
      this.#members.set(room, members.set(client, sessionId));
      this.#alive.add(client);
      client.on('pong', () => this.#alive.add(client));
      client.on('message', (data) => String(data) === HEARTBEAT[0] && this.#send(client, HEARTBEAT[1]));
      client.on('error', () => client.terminate());
      client.on('close', () => {
        members.delete(client);
        if (members.size === 0 && this.#members.get(room) === members) this.#members.delete(room);
      });
      client.send(readyFrame(room));
    });
  }

  /** Pings every socket, and terminates those that did not respond to the previous ping. */
  ping(): void {
    for (const client of this.#clients()) {
      if (!this.#alive.delete(client)) client.terminate();
      else client.ping();
    }
  }

  close(): void {
    clearInterval(this.#pings);
    for (const client of this.#clients()) client.close(1001);
  }

  #publish(name: string, event: string): void {
    for (const client of this.#members.get(name)?.keys() ?? []) this.#send(client, event);
  }

  #send(client: WebSocket, frame: string): void {
    if (client.bufferedAmount > MAX_BUFFERED_BYTES) client.terminate();
    else if (client.readyState === WebSocket.OPEN) client.send(frame);
  }

  #clients(): WebSocket[] {
    return [...this.#members.values()].flatMap((members) => [...members.keys()]);
  }
}
