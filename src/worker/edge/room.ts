import type { DatabaseBinding, Room } from '../../server/bindings.ts';
import { KelumiDatabase } from '../../server/db.ts';
import { HEARTBEAT } from '../../shared/wire/messages.ts';
import { handleRoomRequest, readyFrame, SESSION_ENDED } from '../roomProtocol.ts';

declare const WebSocketPair: new () => { 0: WebSocket; 1: WebSocket };
declare const WebSocketRequestResponsePair: new (request: string, response: string) => object;

interface RoomState {
  /** The tags outlive an eviction from memory. */
  acceptWebSocket(socket: WebSocket, tags: string[]): void;
  getWebSockets(tag?: string): WebSocket[];
  getTags(socket: WebSocket): string[];
  /** The platform responds by itself, without waking the room. */
  setWebSocketAutoResponse(pair: object): void;
}

/** One realtime room. The platform holds the sockets, so an idle room can be evicted from memory without disconnecting anyone. */
export class MessagingRoom implements Room {
  readonly #state: RoomState;
  readonly #db: KelumiDatabase;

  constructor(state: RoomState, env: { DB: DatabaseBinding }) {
    this.#state = state;
    this.#db = new KelumiDatabase(env.DB);
    state.setWebSocketAutoResponse(new WebSocketRequestResponsePair(...HEARTBEAT));
  }

  fetch(request: Request): Promise<Response> {
    return handleRoomRequest(
      request,
      {
        sessions: () => this.#state.getWebSockets().flatMap((socket) => this.#state.getTags(socket)),
        disconnect: (sessionId) => {
          for (const socket of this.#state.getWebSockets(sessionId)) socket.close(SESSION_ENDED);
        },
        broadcast: (frame) => {
          for (const socket of this.#state.getWebSockets()) {
            try {
              socket.send(frame);
            } catch {
              // The socket is closing. The others must still get the frame.
            }
          }
        },
        accept: (name, sessionId) => {
          const { 0: client, 1: server } = new WebSocketPair();
          this.#state.acceptWebSocket(server, [sessionId]);
          server.send(readyFrame(name));
          return new Response(null, { status: 101, webSocket: client } as ResponseInit);
        },
      },
      (ids) => this.#db.listLiveSessionIds(ids),
    );
  }

  /** Ignores all other frames: events only flow from the room to its clients. */
  webSocketMessage(): void {}

  /** Completes the closing handshake. */
  webSocketClose(socket: WebSocket): void {
    socket.close();
  }
}
