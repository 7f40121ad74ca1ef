import { type ComponentType, type ReactNode, use } from 'react';
import { notify } from '#/services/lib/index.ts';

export const LOAD_FAILURE = 'Could not open this. Check your connection and try again.';

/** How long a failed load stays cached: React needs the same rejected promise until it has rendered the error. */
const KEEP_FAILURE_MS = 1000;

/** Thrown during render when a component's chunk failed to load. */
export class ChunkLoadError extends Error {
  /** Makes the next render request the chunk again. */
  readonly reset: () => void;

  constructor(cause: unknown, reset: () => void) {
    super('A screen could not be loaded.', { cause });
    this.reset = reset;
  }
}

/** Called whenever any chunk has loaded. */
export const chunkListeners = new Set<() => void>();

export interface OnDemand<Props> {
  (props: Props): ReactNode;
  /** Starts the download early and ignores a failure. */
  preload(): void;
  /**
   * For a part of the page, which stays as it is meanwhile: runs `open` once the chunk has loaded, or shows a toast if it fails.
   * From then on the component needs no boundary.
   */
  whenLoaded(open: () => void): Promise<void>;
}

/**
 * A code-split component, to be rendered inside `LazyBoundary` or `LazyOverlay`. Unlike `React.lazy`, it can be retried
 * after a failed download, and it renders without suspending once it has been preloaded.
 */
export function onDemand<Props extends object>(load: () => Promise<{ default: ComponentType<Props> }>): OnDemand<Props> {
  let current: Promise<ComponentType<Props>> | undefined;
  let isLoaded = false;

  async function download() {
    const { default: value } = await load();
    isLoaded = true;
    // `use` reads these two fields, and returns the value without suspending. If it has suspended, it needs the same promise again.
    current = Object.assign(current ?? Promise.resolve(value), { status: 'fulfilled', value });
    for (const listener of chunkListeners) listener();
    return value;
  }

  function request() {
    const attempt: Promise<ComponentType<Props>> = download().catch((cause) => {
      const reset = () => {
        if (!isLoaded && current === attempt) current = undefined;
      };
      // No boundary sees the failure if the user has already left.
      setTimeout(reset, KEEP_FAILURE_MS);
      throw new ChunkLoadError(cause, reset);
    });
    current = attempt;
    return attempt;
  }

  const getChunk = () => current ?? request();
  return Object.assign((props: Props) => <Loaded getChunk={getChunk} props={props} />, {
    preload: () => void download().catch(() => {}),
    whenLoaded: (open: () => void) => download().then(open, () => notify(LOAD_FAILURE, 'error')),
  });
}

function Loaded<Props extends object>({ getChunk, props }: { getChunk(): Promise<ComponentType<Props>>; props: Props }) {
  'use no memo'; // `getChunk` returns a new promise after a failure, so the React Compiler must not cache its result.
  const Component = use(getChunk());
  return <Component {...props} />;
}
