import type { Room } from '../../server/bindings.ts';
import { handleRoomRequest, readyFrame } from '../roomProtocol.ts';

declare const WebSocketPair: new () => { 0: WebSocket; 1: WebSocket };

interface RoomState {
  acceptWebSocket(socket: WebSocket): void;
  getWebSockets(): WebSocket[];
}

/** One realtime room. The platform holds the sockets, so an idle room can be evicted from memory without disconnecting anyone. */
export class MessagingRoom implements Room {
  readonly #state: RoomState;

  constructor(state: RoomState) {
    this.#state = state;
  }

  fetch(request: Request): Promise<Response> {
    return handleRoomRequest(request, {
      broadcast: (frame) => {
        for (const socket of this.#state.getWebSockets()) {
          try {
            socket.send(frame);
          } catch {
            // The socket is closing. The others must still get the frame.
          }
        }
      },
      accept: (name) => {
        const { 0: client, 1: server } = new WebSocketPair();
        this.#state.acceptWebSocket(server);
        server.send(readyFrame(name));
        return new Response(null, { status: 101, webSocket: client } as ResponseInit);
      },
    });
  }

  /** Ignores incoming frames: events only flow from the room to its clients. */
  webSocketMessage(): void {}

  /** Completes the closing handshake. */
  webSocketClose(socket: WebSocket): void {
    socket.close();
  }
}
