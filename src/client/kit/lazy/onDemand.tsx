import { type ComponentType, lazy } from 'react';

/** The module of a screen did not come. */
export class NotLoaded extends Error {
  /** Lets the next showing ask for it anew. */
  readonly forget: () => void;

  constructor(cause: unknown, forget: () => void) {
    super('A screen could not be loaded.', { cause });
    this.forget = forget;
  }
}

/** As `lazy`, which by itself would remember one lost connection for as long as the page lives. */
export function onDemand<Props extends object>(load: () => Promise<{ default: ComponentType<Props> }>): ComponentType<Props> {
  const attempt = () => lazy(() => load().catch(fail));
  let Screen = attempt();
  function fail(cause: unknown): never {
    throw new NotLoaded(cause, () => {
      Screen = attempt();
    });
  }
  return (props) => <Screen {...props} />;
}
