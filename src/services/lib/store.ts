import { useStore as useZustand } from 'zustand/react';
import { useShallow } from 'zustand/react/shallow';
import { createStore as createZustand } from 'zustand/vanilla';

export interface Store<State extends object> {
  get(): State;
  /** Merges the given fields, or what the function makes of the present state. */
  set(change: Partial<State> | ((state: State) => Partial<State>)): void;
  /** Back to how the store began. */
  reset(): void;
  subscribe(listener: (state: State, previous: State) => void): () => void;
}

/** A small store. Its operations are plain exported functions that stand beside it. */
export function createStore<State extends object>(initial: State): Store<State> {
  const store = createZustand<State>(() => initial);
  return {
    get: store.getState,
    set: (change) => store.setState(change),
    reset: () => store.setState(initial, true),
    subscribe: store.subscribe,
  };
}

/** Draws anew only when what the selector picks has changed; lists and records are compared by their entries. */
export function useStore<State extends object, Picked>(store: Store<State>, select: (state: State) => Picked): Picked {
  return useZustand({ getState: store.get, getInitialState: store.get, subscribe: store.subscribe }, useShallow(select));
}
