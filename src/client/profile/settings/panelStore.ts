import { onAccountChange } from '#/services/accountScope.ts';
import { createStore, type Store } from '#/services/lib/index.ts';

const resets = new Set<() => void>();

/** State that outlives its panel, and is cleared when the drawer unmounts or the account changes. */
export function panelStore<State extends object>(initial: State): Store<State> {
  const store = createStore(initial);
  resets.add(store.reset);
  return store;
}

export function resetPanels(): void {
  for (const reset of resets) reset();
}

onAccountChange(resetPanels);
