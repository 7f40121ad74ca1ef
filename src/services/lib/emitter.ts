/**
 * Calls listeners in subscription order. A listener that throws is logged under `errorLabel` and does not affect the others.
 * With `allowDuplicates`, a listener subscribed twice is called twice; unsubscribing removes both.
 */
export function createEmitter<Args extends unknown[] = []>(errorLabel: string, { allowDuplicates = false } = {}) {
  type Listener = (...args: Args) => void;
  let listeners: Listener[] = [];
  const call = (listener: Listener, args: Args) => {
    try {
      listener(...args);
    } catch (error) {
      console.error(errorLabel, error);
    }
  };
  return {
    emit(...args: Args): void {
      for (const listener of listeners) call(listener, args);
    },
    /** With `replay`, also calls the listener at once with those arguments. Returns the unsubscribe function. */
    subscribe(listener: Listener, replay?: Args): () => void {
      if (allowDuplicates || !listeners.includes(listener)) listeners = [...listeners, listener];
      if (replay) call(listener, replay);
      return () => {
        listeners = listeners.filter((other) => other !== listener);
      };
    },
  };
}
