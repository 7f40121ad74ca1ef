type Listener = () => void;

/** Those who hear of a change, in the order in which they came. A listener that fails stops neither the others nor the change. */
export function createListeners(log: string) {
  let listeners: Listener[] = [];
  return {
    tell(): void {
      for (const listener of listeners) {
        try {
          listener();
        } catch (error) {
          console.error(log, error);
        }
      }
    },
    /** Gives the function that ends it, however often the listener came. */
    subscribe(listener: Listener): () => void {
      listeners = [...listeners, listener];
      return () => {
        listeners = listeners.filter((other) => other !== listener);
      };
    },
  };
}
