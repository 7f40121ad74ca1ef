import { HttpError } from './router.ts';

// Password and PIN hashes run on Node's pool of four threads, which file reads and token checks need too. Waiting hashes are
// grouped in lanes that take turns, so a flood of one client's passwords, or of one user's PINs, only fills its own lane.

const MAX_RUNNING = 2;
/** In one lane. Many people may share an address, and behind an unknown proxy all do. */
const MAX_WAITING = 64;
/** A new lane waits for one hash of every other, so with all of them for some seconds. */
const MAX_LANES = 512;

let isEnabled = false;
let running = 0;
/** The first lane is next in turn. Empty lanes are removed. */
const lanes = new Map<string, (() => void)[]>();

/**
 * Called by the standalone host only. The edge platform has no shared thread pool, and there a request must not wait for a
 * promise that another request resolves. Returns a function that disables the queue.
 */
export function enableHashQueue(): () => void {
  isEnabled = true;
  return () => {
    isEnabled = false;
  };
}

function waitForSlot(lane: string): Promise<void> {
  const waiting = lanes.get(lane) ?? [];
  if (waiting.length >= MAX_WAITING || (waiting.length === 0 && lanes.size >= MAX_LANES))
    throw new HttpError(429, 'SERVER_BUSY', 'Kelumi is busy right now. Please try again in a moment.');
  lanes.set(lane, waiting);
  return new Promise((resolve) => waiting.push(resolve));
}

/** Hands the slot directly to the next waiter, so that a new request cannot take it first. */
function releaseSlot(): void {
  const [next] = lanes;
  if (!next) {
    running--;
    return;
  }
  const [lane, waiting] = next;
  waiting.shift()?.();
  lanes.delete(lane);
  if (waiting.length > 0) lanes.set(lane, waiting);
}

/**
 * Runs a hash when a slot is free. The lane is a client's address for passwords, and a user's id for PINs. Throws a 429 when it is full,
 * so call it before counting an attempt.
 */
export async function queueHash<T>(lane: string, hash: () => Promise<T>): Promise<T> {
  if (!isEnabled) return hash();
  if (running < MAX_RUNNING) running++;
  else await waitForSlot(lane);
  try {
    return await hash();
  } finally {
    releaseSlot();
  }
}
