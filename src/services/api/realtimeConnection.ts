import type { RealtimeEvent } from '#/shared/wire/messages.ts';
import { apiOrigin } from './apiClient.ts';

const REOPEN_AFTER_MS = 1500;
const RETRY_AFTER_MS = 3000;

export type OnEvent = (event: RealtimeEvent) => void;
/** True once the room is ready, false whenever that ends. */
export type OnConnection = (isReady: boolean) => void;

interface RealtimeOptions {
  /** Asks for a ticket; each socket needs a new one. */
  getTicket(): Promise<string>;
  onEvent: OnEvent;
  onConnection?: OnConnection;
  /** What else must hold besides a visible page. */
  mayConnect?(): boolean;
  /** A hidden page is reported only if it ends a ready connection. */
  pausesQuietly?: boolean;
}

function socketAddress(ticket: string): URL {
  const address = new URL('/api/messages/realtime', apiOrigin());
  address.protocol = address.protocol === 'https:' ? 'wss:' : 'ws:';
  address.searchParams.set('ticket', ticket);
  return address;
}

function readEvent(data: unknown): RealtimeEvent | null {
  try {
    const event = JSON.parse(String(data));
    return typeof event?.type === 'string' ? event : null;
  } catch {
    return null;
  }
}

/** Keeps a live socket open while the page is visible. Gives the function that ends it for good. */
export function keepConnected({ getTicket, onEvent, onConnection, mayConnect = () => true, pausesQuietly }: RealtimeOptions): () => void {
  let socket: WebSocket | null = null;
  /** Ends the listening to the present socket. */
  let listening: AbortController | null = null;
  let retry: ReturnType<typeof setTimeout> | undefined;
  let isReady = false;
  let isConnecting = false;
  let isDisposed = false;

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
      if (isWanted()) open(new WebSocket(socketAddress(ticket)));
    } catch {
      connectAfter(RETRY_AFTER_MS);
    } finally {
      isConnecting = false;
    }
  }

  function open(next: WebSocket): void {
    socket = next;
    listening = new AbortController();
    const { signal } = listening;
    const onMessage = ({ data }: MessageEvent) => {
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
    // Said also when it was never ready: whoever waits for it learns that it does not come now.
    if (!isReady) onConnection?.(false);
    release();
  }

  function onVisibility(): void {
    if (document.hidden) (pausesQuietly ? release : pause)();
    else if (!socket || socket.readyState >= WebSocket.CLOSING) connect();
  }

  document.addEventListener('visibilitychange', onVisibility);
  connect();
  return () => {
    isDisposed = true;
    document.removeEventListener('visibilitychange', onVisibility);
    pause();
  };
}
