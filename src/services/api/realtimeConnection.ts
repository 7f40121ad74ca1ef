import { HEARTBEAT, type RealtimeEvent } from '#/shared/wire/messages.ts';
import { apiOrigin } from './apiClient.ts';

const REOPEN_AFTER_MS = 1500;
const RETRY_AFTER_MS = 3000;
const HEARTBEAT_MS = 15_000;

export type OnEvent = (event: RealtimeEvent) => void;
/** Called with true when the room is ready, and with false when the connection is lost. */
export type OnConnection = (isReady: boolean) => void;

interface RealtimeOptions {
  /** Requests a ticket. Each socket needs a new one. */
  getTicket(): Promise<string>;
  onEvent: OnEvent;
  onConnection?: OnConnection;
  /** A further condition for connecting, besides a visible page. */
  mayConnect?(): boolean;
  /** When the page is hidden, calls `onConnection(false)` only if the connection was ready. */
  pausesQuietly?: boolean;
}

function socketUrl(ticket: string): URL {
  const url = new URL('/api/messages/realtime', apiOrigin());
  url.protocol = url.protocol === 'https:' ? 'wss:' : 'ws:';
  url.searchParams.set('ticket', ticket);
  return url;
}

function readEvent(data: unknown): RealtimeEvent | null {
  try {
    const event = JSON.parse(String(data));
    return typeof event?.type === 'string' ? event : null;
  } catch {
    return null;
  }
}

/** Keeps a WebSocket open while the page is visible, reconnecting as needed. Returns a function that closes it permanently. */
export function keepConnected({ getTicket, onEvent, onConnection, mayConnect = () => true, pausesQuietly }: RealtimeOptions): () => void {
  let socket: WebSocket | null = null;
  /** Removes the current socket's listeners. */
  let listening: AbortController | null = null;
  let retry: ReturnType<typeof setTimeout> | undefined;
  let isReady = false;
  let isConnecting = false;
  let isDisposed = false;
  /** Nothing has arrived since the last heartbeat. */
  let isSilent = false;

  const isWanted = () => !isDisposed && !document.hidden && mayConnect();

  function report(next: boolean): void {
    if (next === isReady) return;
    isReady = next;
    onConnection?.(next);
  }

  function release(): void {
    clearTimeout(retry);
    listening?.abort();
    socket?.close();
    socket = null;
    report(false);
  }

  function connectAfter(ms: number): void {
    release();
    if (isWanted()) retry = setTimeout(connect, ms);
  }

  async function connect(): Promise<void> {
    if (!isWanted() || isConnecting) return;
    isConnecting = true;
    release();
    try {
      const ticket = await getTicket();
      if (isWanted()) open(new WebSocket(socketUrl(ticket)));
    } catch {
      connectAfter(RETRY_AFTER_MS);
    } finally {
      isConnecting = false;
    }
  }

  /** A connection that dies silently, as when a phone changes masts, never closes by itself. */
  function testSocket(): void {
    if (socket && isSilent) connectAfter(0);
    else if (isReady) socket?.send(HEARTBEAT[0]);
    isSilent = true;
  }

  function open(next: WebSocket): void {
    socket = next;
    isSilent = false;
    listening = new AbortController();
    const { signal } = listening;
    const onMessage = ({ data }: MessageEvent) => {
      isSilent = false;
      const event = readEvent(data);
      if (!event) return;
      if (event.type === 'connection:ready') report(true);
      onEvent(event);
    };
    next.addEventListener('message', onMessage, { signal });
    next.addEventListener('error', () => report(false), { signal });
    next.addEventListener('close', () => connectAfter(REOPEN_AFTER_MS), { signal });
  }

  function pause(): void {
    // Also reported if it never became ready, so that callers stop waiting.
    if (!isReady) onConnection?.(false);
    release();
  }

  function onVisibility(): void {
    if (document.hidden) (pausesQuietly ? release : pause)();
    else if (!socket || socket.readyState >= WebSocket.CLOSING) connect();
  }

  document.addEventListener('visibilitychange', onVisibility);
  const heartbeat = setInterval(testSocket, HEARTBEAT_MS);
  connect();
  return () => {
    isDisposed = true;
    clearInterval(heartbeat);
    document.removeEventListener('visibilitychange', onVisibility);
    pause();
  };
}
