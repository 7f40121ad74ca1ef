// What a realtime room does on both runtimes. Each runtime supplies the sockets.

/** Returns those of the ids whose session has not ended. */
export type ListLiveSessions = (ids: string[]) => Promise<string[]>;

interface RoomSockets {
  /** The ids of the sessions that have a socket in the room. */
  sessions(): string[];
  /** Closes a session's sockets. */
  disconnect(sessionId: string): void;
  /** Sends a text frame to every socket in the room. */
  broadcast(frame: string): void;
  /** Accepts a WebSocket upgrade into the room of this name. */
  accept(name: string, sessionId: string): Response;
}

/** The close code of a socket whose session has ended: "policy violation". */
export const SESSION_ENDED = 1008;

/** The first frame on every socket. */
export const readyFrame = (name: string): string =>
  JSON.stringify({ type: 'connection:ready', conversationId: name, emittedAt: Date.now() });

/** Closes the sockets of sessions that have expired or were revoked. */
async function disconnectEnded(sockets: RoomSockets, listLive: ListLiveSessions): Promise<void> {
  const ids = [...new Set(sockets.sessions())];
  if (ids.length === 0) return;
  const live = await listLive(ids);
  for (const id of ids) if (!live.includes(id)) sockets.disconnect(id);
}

/**
 * Checks no other access rights: a room is reachable only through its binding, after the message routes have checked them.
 * "/check" closes the sockets of ended sessions at once. "/publish" does the same first, so that they never get another event.
 */
export async function handleRoomRequest(request: Request, sockets: RoomSockets, listLive: ListLiveSessions): Promise<Response> {
  const { pathname, searchParams } = new URL(request.url);
  if (request.method === 'POST' && (pathname === '/publish' || pathname === '/check')) {
    const frame = await request.text();
    await disconnectEnded(sockets, listLive);
    if (pathname === '/publish') sockets.broadcast(frame);
    return new Response(null, { status: 204 });
  }
  if (request.method === 'GET' && pathname === '/connect')
    return sockets.accept(searchParams.get('conversationId') ?? '', searchParams.get('sessionId') ?? '');
  return new Response(null, { status: 404 });
}
