// What a realtime room does on both runtimes. Each runtime supplies the sockets.

interface RoomSockets {
  /** Sends a text frame to every socket in the room. */
  broadcast(frame: string): void;
  /** Accepts a WebSocket upgrade into the room of this name. */
  accept(name: string): Response;
}

/** The first frame on every socket. */
export const readyFrame = (name: string): string =>
  JSON.stringify({ type: 'connection:ready', conversationId: name, emittedAt: Date.now() });

/** Checks no access rights: a room is reachable only through its binding, after the message routes have checked them. */
export async function handleRoomRequest(request: Request, sockets: RoomSockets): Promise<Response> {
  const { pathname, searchParams } = new URL(request.url);
  if (request.method === 'POST' && pathname === '/publish') {
    sockets.broadcast(await request.text());
    return new Response(null, { status: 204 });
  }
  if (request.method === 'GET' && pathname === '/connect') return sockets.accept(searchParams.get('conversationId') ?? '');
  return new Response(null, { status: 404 });
}
