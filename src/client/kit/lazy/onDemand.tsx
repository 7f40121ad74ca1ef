import { type ComponentType, lazy, type ReactNode } from 'react';
import { notify } from '#/services/lib/index.ts';

export const LOAD_FAILURE = 'Could not open this. Check your connection and try again.';

/** Thrown during render when a component's chunk failed to load. */
export class NotLoaded extends Error {
  /** Makes the next render request the chunk again. */
  readonly forget: () => void;

  constructor(cause: unknown, forget: () => void) {
    super('A screen could not be loaded.', { cause });
    this.forget = forget;
  }
}

export interface OnDemand<Props> {
  (props: Props): ReactNode;
  /** Starts the download early and ignores a failure. */
  preload(): void;
  /** Runs `open` once the chunk has loaded. If it fails to load, shows a toast instead. */
  whenLoaded(open: () => void): Promise<void>;
}

/** A code-split component. Unlike `React.lazy`, it can be retried after a failed download. */
export function onDemand<Props extends object>(load: () => Promise<{ default: ComponentType<Props> }>): OnDemand<Props> {
  const attempt = () => lazy(() => load().catch(fail));
  let Screen = attempt();
  function fail(cause: unknown): never {
    throw new NotLoaded(cause, () => {
      Screen = attempt();
    });
  }
  return Object.assign((props: Props) => <Screen {...props} />, {
    preload: () => void load().catch(() => {}),
    whenLoaded: (open: () => void) => load().then(open, () => notify(LOAD_FAILURE, 'error')),
  });
}
