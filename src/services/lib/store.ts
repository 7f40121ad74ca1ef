import { useStore as useZustand } from 'zustand/react';
import { useShallow } from 'zustand/react/shallow';
import { createStore as createZustand } from 'zustand/vanilla';

export interface Store<State extends object> {
  get(): State;
  /** Shallow-merges the given fields, or those that the function returns for the current state. */
  set(change: Partial<State> | ((state: State) => Partial<State>)): void;
  /** Restores the initial state. */
  reset(): void;
  subscribe(listener: (state: State, previous: State) => void): () => void;
}

/** A small store. Write its actions as plain exported functions in the same file. */
export function createStore<State extends object>(initial: State): Store<State> {
  const store = createZustand<State>(() => initial);
  return {
    get: store.getState,
    set: (change) => store.setState(change),
    reset: () => store.setState(initial, true),
    subscribe: store.subscribe,
  };
}

/** Re-renders only when the selected value changes. Arrays and objects are compared shallowly. */
export function useStore<State extends object, Picked>(store: Store<State>, select: (state: State) => Picked): Picked {
  return useZustand({ getState: store.get, getInitialState: store.get, subscribe: store.subscribe }, useShallow(select));
}
