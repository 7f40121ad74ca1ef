// What every panel of the settings drawer shares, whichever area it belongs to.
import { onAccountChange } from '#/services/accountScope.ts';
import { createStore, notify, type Store, type ToastKind } from '#/services/lib/index.ts';

export interface PanelProps {
  /** Returns to the menu. */
  onBack(): void;
  onCloseDrawer(): void;
}

/** A toast that replaces the drawer's previous one, so that browsing the menu does not pile them up. */
export const announce = (text: string, kind: ToastKind = 'success'): void => notify(text, kind, { subject: 'settings' });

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
